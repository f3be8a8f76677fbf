/*
 * Composes square backgrounds that loop after 240 frames, which is eight seconds at the shared
 * frame rate. Each entry is a function, so its shapes are computed when it is called. It lists its
 * layers from the bottom and passes them to `over`, which lays a ground colour beneath them and
 * wraps everything into one animation.
 */
import {
  animationOf,
  box,
  disc,
  fill,
  haze,
  type Layer,
  type Pair,
  polygon,
  shapeLayer,
  stroke,
  textLayer,
} from './lottie.ts'

/** A square, so that it covers a display of any shape. */
const SIDE = 1080
const MIDDLE: Pair = [SIDE / 2, SIDE / 2]
/** Every movement ends where it began. */
const FRAMES = 240

const count = (length: number) => Array.from({ length }, (_, index) => index)
/**
 * Stops at a different value than it starts with, so the loop is seamless only if both look the
 * same, as after a whole wavelength.
 */
const across = <Value>(from: Value, to: Value) => ({ 0: from, [FRAMES]: to })
const andBack = <Value>(from: Value, to: Value) => ({ 0: from, [FRAMES / 2]: to, [FRAMES]: from })

function over(ground: string, layers: Layer[]) {
  const base = shapeLayer('Ground', [box([SIDE, SIDE]), fill(ground)], { at: MIDDLE })
  return animationOf([SIDE, SIDE], FRAMES, [base, ...layers])
}

/**
 * The haze has half the disc's width as its radius, so it reaches nothing exactly at the rim and
 * no edge shows.
 */
function lights(ground: string, moves: [colour: string, from: Pair, to: Pair][]) {
  const layers = moves.map(([colour, from, to], index) =>
    shapeLayer(`Light ${index + 1}`, [disc(1400), haze(colour, 700)], {
      at: andBack(from, to),
      ease: 'sway',
    }),
  )
  return over(ground, layers)
}

function waveOf(colour: string, index: number): Layer {
  const length = 720 - index * 90
  // The 201 points lie 10 apart and reach 2000. Shifted left by the longest wavelength, 720, the
  // crest still ends at 1280, beyond the display's 1080.
  const crest = count(201).map((step): Pair => {
    const x = step * 10
    return [x, Math.round(Math.sin((x / length) * 2 * Math.PI + index * 2) * 400) / 10]
  })
  const y = 220 + index * 220
  const ends: [Pair, Pair] = [
    [0, y],
    [-length, y],
  ]
  // Even waves run left and odd ones right, each by one of its own wavelengths.
  const at = index % 2 === 0 ? across(...ends) : across(ends[1], ends[0])
  const shapes = [polygon([...crest, [2000, SIDE], [0, SIDE]]), fill(colour)]
  return shapeLayer(`Wave ${index + 1}`, shapes, { at, ease: 'steady' })
}

/**
 * A wedge 12 degrees wide, starting every 24 degrees. Its tips lie 900 from the middle, farther
 * than the corners of the square at about 764, so the outer ends stay out of sight even while
 * turning.
 */
function rayOf(index: number) {
  const tipOf = (degrees: number): Pair => {
    const angle = (degrees * Math.PI) / 180
    return [Math.round(Math.cos(angle) * 900), Math.round(Math.sin(angle) * 900)]
  }
  return polygon([[0, 0], tipOf(index * 24), tipOf(index * 24 + 12)])
}

/**
 * The sign of `drift` decides the first direction: 24 moves the word from 516 to 564 and back, -24
 * the other way round.
 */
function wordOf(name: string, text: string, y: number, colour: string, drift: number): Layer {
  const at = andBack<Pair>([MIDDLE[0] - drift, y], [MIDDLE[0] + drift, y])
  return textLayer(
    name,
    text,
    { family: 'Anton', weight: 400, size: 150, colour },
    { at, ease: 'sway' },
  )
}

export const MOTION_BACKGROUNDS = {
  'evening-drift': () =>
    lights('#150f3f', [
      ['#5b3df5', [200, 200], [850, 350]],
      ['#e84393', [850, 900], [250, 750]],
      ['#ff9a5a', [150, 1250], [900, 1300]],
    ]),

  'peach-haze': () =>
    lights('#fff1e6', [
      ['#ffb199', [850, 150], [300, 300]],
      ['#c9b6ff', [200, 900], [800, 950]],
      ['#ffe29a', [1100, 700], [0, 550]],
    ]),

  tide: () => over('#d7f3f4', ['#8fdde7', '#3fb5d3', '#1577b0', '#0b3f78'].map(waveOf)),

  // Fifteen rays at steps of 24 degrees fill the circle. A turn of 48 is two steps, so the last
  // frame matches the first.
  sunburst: () =>
    over('#ff9f1c', [
      shapeLayer('Rays', [...count(15).map(rayOf), fill('#ffbf47')], {
        at: MIDDLE,
        turn: across(0, 48),
        ease: 'steady',
      }),
      shapeLayer('Light', [disc(1100), haze('#fff3c4', 550)], { at: MIDDLE }),
    ]),

  blueprint: () => {
    // The lines lie 90 apart and the grid moves by 180, two whole steps, so it falls back onto
    // itself. The bars are centred on zero and three sides long, so they still span the square
    // after the shift.
    const lines = count(14).flatMap((index) => [
      box([2, SIDE * 3], 0, [index * 90, 0]),
      box([SIDE * 3, 2], 0, [0, index * 90]),
    ])
    return over('#081226', [
      shapeLayer('Light', [disc(1400), haze('#14407d', 700)], { at: MIDDLE }),
      shapeLayer('Grid', [...lines, fill('#5aa9ff')], {
        at: across<Pair>([0, 0], [-180, -180]),
        opacity: 35,
        ease: 'steady',
      }),
    ])
  },

  'on-air': () =>
    over('#17131f', [
      shapeLayer(
        'Rings',
        [...count(5).map((index) => disc(320 + index * 240)), stroke('#ff3d6e', 3)],
        {
          at: MIDDLE,
          scale: andBack<Pair>([100, 100], [112, 112]),
          opacity: 40,
          ease: 'sway',
        },
      ),
      wordOf('Top line', 'NEW', 240, '#ffffff', 24),
      wordOf('Bottom line', 'EPISODE', 970, '#ff3d6e', -24),
    ]),
}
