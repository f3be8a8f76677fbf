import { box, disc, group, line, placed, repeated, shape, swing } from './shapes.ts'

/** Sizes are the heights of lines on a picture 1080 wide; colours are "#rrggbb". */
export type Type = {
  size: number
  fill: string
  isUpperCase?: boolean
  outline?: { colour: string; width: number }
  /** A label behind each line, in place of an outline. */
  label?: string
  shadow?: number
  /** In degrees, against the clock. */
  tilt?: number
}

export type EditStyle = {
  /** A font package, the weight of its file, and the name inside that file. */
  font: readonly [string, number, string]
  /** Documents name a font by its family and measure it by its em, not by its lines. */
  face: { family: string; linePerEm: number }
  headline: Type
  captions: Type & {
    words: number
    height: number
    spokenFill?: string
    entrance?: 'fade' | 'pop'
    /** The catalogue's caption style that these are. */
    presetId?: string
  }
  /** Filters of ffmpeg over the picture. */
  grade?: string
  /** Drawn over an upright picture of 1080 by 1920. */
  ornament?: (time: number) => string
}

const SPARKLE = 'M0-60Q8-8 60 0Q8 8 0 60Q-8 8-60 0Q-8-8 0-60Z'
const CONFETTI = [
  [130, 640],
  [950, 720],
  [110, 1130],
  [970, 1210],
  [880, 130],
  [190, 1790],
] as const
const DARK_EDGE = { colour: '#14101c', width: 7 }

const daisy = (x: number, y: number, scale: number, time: number): string =>
  placed(
    x,
    y,
    scale,
    repeated(8, (petal) =>
      group(`rotate(${petal * 45 + 8 * swing(time)})`, box([-15, -70, 30, 60], '#fffaf2', 15)),
    ),
    disc(0, 0, 22, '#f6c453'),
  )

export const EDIT_STYLES = {
  /** What the documents of clips look like. */
  clip: {
    font: ['archivo-black', 400, 'Archivo Black Regular'],
    face: { family: 'Archivo Black', linePerEm: 1.347 },
    headline: { size: 116, fill: '#ffffff', outline: { ...DARK_EDGE, width: 9 } },
    captions: {
      size: 98,
      fill: '#ffffff',
      outline: DARK_EDGE,
      words: 3,
      height: 0.85,
      spokenFill: '#ffd60a',
      presetId: '1',
    },
  },
  minimal: {
    font: ['inter', 600, 'Inter SemiBold'],
    face: { family: 'Inter', linePerEm: 1.43 },
    headline: { size: 84, fill: '#ffffff', shadow: 3 },
    captions: { size: 84, fill: '#ffffff', shadow: 3, words: 4, height: 0.78, entrance: 'fade' },
  },
  bold: {
    font: ['anton', 400, 'Anton Regular'],
    face: { family: 'Anton', linePerEm: 1.733 },
    headline: { size: 170, fill: '#ffffff', label: '#f0263c', isUpperCase: true, tilt: 3 },
    captions: {
      size: 270,
      fill: '#ffffff',
      outline: { ...DARK_EDGE, width: 12 },
      shadow: 8,
      isUpperCase: true,
      words: 2,
      height: 0.76,
      spokenFill: '#ffe11a',
      entrance: 'pop',
    },
    grade: 'eq=contrast=1.12:saturation=1.2',
  },
  info: {
    font: ['barlow', 700, 'Barlow Bold'],
    face: { family: 'Barlow', linePerEm: 1.361 },
    headline: { size: 100, fill: '#ffffff', label: '#1f5eff' },
    captions: {
      size: 92,
      fill: '#0f1f3d',
      label: '#ffffff',
      words: 3,
      height: 0.8,
      spokenFill: '#1f5eff',
    },
    ornament: (time) =>
      box([60, 1120, 260, 250], '#ffffff', 24) +
      repeated(4, (bar) => {
        const height = 54 + bar * 40 + 10 * swing(time, 1, bar)
        return box([92 + bar * 52, 1340 - height, 38, height], bar === 3 ? '#1f5eff' : '#b9ccff', 8)
      }),
  },
  elegant: {
    font: ['cormorant-garamond', 600, 'Cormorant Garamond SemiBold'],
    face: { family: 'Cormorant Garamond', linePerEm: 1.38 },
    headline: { size: 132, fill: '#fff4dc', shadow: 2 },
    captions: { size: 100, fill: '#fff4dc', words: 5, height: 0.915, entrance: 'fade' },
    grade: 'eq=saturation=0.55:gamma=0.9:gamma_r=1.06:gamma_b=0.94',
    ornament: () =>
      box([0, 0, 1080, 150], '#120e0c') +
      box([0, 1600, 1080, 320], '#120e0c') +
      line('M440 1660H640', '#d9b877', 3),
  },
  fun: {
    font: ['luckiest-guy', 400, 'Luckiest Guy Regular'],
    face: { family: 'Luckiest Guy', linePerEm: 1.226 },
    headline: {
      size: 150,
      fill: '#ffe11a',
      outline: { colour: '#2a1060', width: 14 },
      shadow: 10,
      tilt: 5,
    },
    captions: {
      size: 170,
      fill: '#ffffff',
      outline: { colour: '#2a1060', width: 14 },
      shadow: 10,
      tilt: -4,
      words: 2,
      height: 0.78,
      spokenFill: '#57f2c1',
      entrance: 'pop',
    },
    grade: 'eq=saturation=1.25',
    ornament: (time) =>
      CONFETTI.map(([x, y], index) =>
        placed(
          x,
          y,
          1 + 0.35 * swing(time, 4, index * 2),
          shape(SPARKLE, ['#ffe11a', '#57f2c1', '#ffffff'][index % 3]!),
        ),
      ).join(''),
  },
  aesthetic: {
    font: ['caveat-brush', 400, 'Caveat Brush'],
    face: { family: 'Caveat Brush', linePerEm: 1.26 },
    headline: { size: 140, fill: '#8a4b58', label: '#fff6ea', tilt: 2 },
    captions: {
      size: 124,
      fill: '#7a4350',
      label: '#ffe0e0',
      tilt: -2,
      words: 3,
      height: 0.78,
      entrance: 'fade',
    },
    grade: 'eq=contrast=0.88:brightness=0.05:saturation=0.85',
    ornament: (time) =>
      line('M0 0H1080V1920H0Z', '#fff6ea', 72) +
      daisy(130, 1740, 1.3, time) +
      daisy(270, 1820, 0.8, time) +
      daisy(960, 620, 1, time),
  },
} satisfies Record<string, EditStyle>

export type EditStyleId = keyof typeof EDIT_STYLES
