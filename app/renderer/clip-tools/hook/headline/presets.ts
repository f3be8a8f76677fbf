import {
  fittedHeadline,
  textBoxLook,
  type TextClip,
  type TextDefinition,
  type TextRun,
  type TextStyle,
  withWholeLines,
} from '@kavrix/editor-document'

export const hookPresetIds = ['box', 'viral', 'highlight', 'editorial'] as const
export type HookPresetId = (typeof hookPresetIds)[number]

/** "original" is the look that the assistant designed for the clip. */
export type HookTextLook = { kind: 'preset'; style: HookPresetId } | { kind: 'original' }
export type AgentHookText = { clip: TextClip; displayWidth: number }

export const hookPresetFonts = ['Montserrat', 'Komika Axis', 'Cormorant Garamond']
export const hookHighlightColour = '#FFE14D'

const DESIGN_WIDTH = 1080
const MIN_HIGHLIGHT_LENGTH = 4

type Preset = { isUpperCase?: boolean; rotation?: number; style: TextStyle }

const shadowOf = (opacity: number, distance: number, blur: number) => ({
  color: '#000000',
  angle: Math.PI / 2,
  strength: 1,
  opacity,
  distance,
  blur,
})

const boxOf = (
  fill: string,
  opacity: number,
  radius: number,
  padding: [number, number, number, number],
): TextStyle['backgrounds'] => [
  { around: 'block', look: { kind: 'box', fill, opacity, radius, padding } },
]

const hookTextPresets: Record<HookPresetId, Preset> = {
  box: {
    style: {
      fontFamily: 'Montserrat',
      fontWeight: '800',
      fontSize: 64,
      fill: '#111111',
      lineHeight: 1.12,
      wrap: { width: 820 },
      backgrounds: boxOf('#FFFFFF', 1, 0.3, [0.3, 0.55, 0.3, 0.55]),
    },
  },
  viral: {
    isUpperCase: true,
    rotation: -0.06,
    style: {
      fontFamily: 'Komika Axis',
      fontWeight: '400',
      fontSize: 92,
      fill: '#FFD60A',
      stroke: { color: '#000000', width: 24 },
      shadow: shadowOf(1, 10, 0),
      lineHeight: 1.05,
      wrap: { width: 880 },
    },
  },
  highlight: {
    style: {
      fontFamily: 'Montserrat',
      fontWeight: '900',
      fontSize: 76,
      fill: '#FFFFFF',
      stroke: { color: '#000000', width: 18 },
      lineHeight: 1.08,
      wrap: { width: 880 },
    },
  },
  editorial: {
    style: {
      fontFamily: 'Cormorant Garamond',
      fontWeight: '700',
      fontStyle: 'italic',
      fontSize: 104,
      fill: '#FFFFFF',
      shadow: shadowOf(0.35, 2, 14),
      lineHeight: 0.96,
      wrap: { width: 780 },
      backgrounds: boxOf('#000000', 0.42, 0.35, [0.28, 0.5, 0.34, 0.5]),
    },
  },
}

type Size = { width: number; height: number }

function scaleTextStyle(style: TextStyle, factor: number): TextStyle {
  const { fontSize, wrap, stroke, shadow } = style
  return {
    ...style,
    ...(fontSize !== undefined && { fontSize: fontSize * factor }),
    ...(wrap && { wrap: { width: wrap.width * factor } }),
    ...(stroke && { stroke: { ...stroke, width: stroke.width * factor } }),
    ...(shadow && {
      shadow: { ...shadow, distance: shadow.distance * factor, blur: shadow.blur * factor },
    }),
  }
}

function longestWordRange(text: string): { start: number; end: number } | null {
  const [longest] = [...text.matchAll(/[\p{L}\p{N}]+/gu)].sort((a, b) => b[0].length - a[0].length)
  if (!longest || longest[0].length < MIN_HIGHLIGHT_LENGTH) return null
  return { start: longest.index, end: longest.index + longest[0].length }
}

/** The renderer draws a stroke or a shadow only where a run asks for it. */
function runsOf(value: string, { stroke, shadow }: TextStyle, isHighlighted: boolean): TextRun[] {
  const style = { ...(stroke && { stroke }), ...(shadow && { shadow }) }
  const { start, end } = (isHighlighted && longestWordRange(value)) || { start: 0, end: 0 }
  return [
    { start: 0, end: start, style },
    { start, end, style: { ...style, fill: hookHighlightColour } },
    { start: end, end: value.length, style },
  ].filter((run) => run.end > run.start)
}

export function hookPresetText(preset: HookPresetId, text: string, display: Size): TextDefinition {
  const { isUpperCase, style: designed } = hookTextPresets[preset]
  const value = isUpperCase ? text.toLocaleUpperCase() : text
  const centred: TextStyle = { ...designed, align: 'center', verticalAnchor: 'center' }
  const style = scaleTextStyle(centred, display.width / DESIGN_WIDTH)
  const runs = runsOf(value, style, preset === 'highlight')
  return withWholeLines(fittedHeadline({ value, style, runs }, display))
}

export function hookPresetOfStyle({ style }: TextDefinition): HookPresetId | null {
  if (style.fontFamily === 'Komika Axis') return 'viral'
  if (style.fontFamily === 'Cormorant Garamond') return 'editorial'
  if (style.fontFamily !== 'Montserrat') return null
  if (textBoxLook(style)?.fill === '#FFFFFF') return 'box'
  return style.fontWeight === '900' && !style.backgrounds ? 'highlight' : null
}

export function hookTextFor(
  look: HookTextLook,
  original: AgentHookText | null,
  value: string,
  display: Size,
): TextDefinition {
  if (look.kind === 'preset') return hookPresetText(look.style, value, display)
  if (!original) return hookPresetText('box', value, display)
  const earlier = original.clip.text
  const style = scaleTextStyle(earlier.style, display.width / original.displayWidth)
  const text = { value, style, runs: runsOf(value, style, false) }
  return fittedHeadline(text, display, { ...earlier, style })
}

export function hookRotationFor(look: HookTextLook, original: AgentHookText | null): number {
  const turned = look.kind === 'preset' ? hookTextPresets[look.style] : original?.clip.transform
  return turned?.rotation ?? 0
}
