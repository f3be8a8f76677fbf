/*
 * Turns the stroke passes among a clip's saved effects into the single outline that the document
 * can hold. Passes that draw nothing are dropped first, then the last one left supplies width,
 * colour and style. What gets lost on the way, further strokes or colour precision, is reported
 * but never stops the conversion.
 */
import type { ClipStroke } from '@kavrix/editor-document'

import type { ReportIssue } from '../issues/index.ts'
import { isRecord, listOf, numberOr, type SavedRecord } from '../saved-values.ts'
import { savedUniformsOf } from './uniforms.ts'

export const STROKE_EFFECT_ID = 'clip_stroke'

const WIDTH_PER_THICKNESS = 1.5
const CHANNEL_TOLERANCE = 1e-6

/**
 * `index` is the place in the clip's full effect list, so that reported paths stay right after
 * filtering.
 */
type SavedStroke = { index: number; properties: Map<string, unknown> }

function findClipStrokes(clip: SavedRecord): SavedStroke[] {
  return listOf(clip.effects).flatMap((effect, index) => {
    if (!isRecord(effect) || effect.effectId !== STROKE_EFFECT_ID) return []
    const properties = savedUniformsOf(effect)
    // A missing style or thickness counts as 0, so such a pass does not draw.
    const draws =
      numberOr(properties.get('uStyle'), 0) >= 0.5 && numberOr(properties.get('uThickness'), 0) > 0
    return draws ? [{ index, properties }] : []
  })
}

/** The outline of a clip: the last stroke pass that draws, which is the outermost. */
export function convertClipStroke(
  clip: SavedRecord,
  report: ReportIssue,
  path: string,
): ClipStroke | undefined {
  const strokes = findClipStrokes(clip)
  const kept = strokes.at(-1)
  if (!kept) return undefined
  if (strokes.length > 1) {
    // The path names the first stroke that draws, not the one that is kept.
    report({
      code: 'multiple-clip-strokes',
      path: `${path}.effects[${strokes[0]!.index}]`,
      message: `${strokes.length} clip_stroke passes draw in main; native keeps the outermost`,
      details: { clipId: clip.id, strokes: strokes.length },
    })
  }
  const colour = listOf(kept.properties.get('uColor'))
  // A missing channel counts as 0. A channel of 0.5 gives 127.5, which is reported below and
  // written as 80, the hex of 128.
  const channels = [0, 1, 2].map((index) => numberOr(colour[index], 0) * 255)
  if (channels.some((channel) => Math.abs(channel - Math.round(channel)) > CHANNEL_TOLERANCE)) {
    report({
      code: 'stroke-color-quantized',
      path: `${path}.effects[${kept.index}]`,
      message: 'Stroke colour quantised to 8 bits',
      details: { clipId: clip.id },
    })
  }
  return {
    width: numberOr(kept.properties.get('uThickness'), 0) * WIDTH_PER_THICKNESS,
    paint: `#${channels.map(hexPairOf).join('')}`,
    style: strokeStyleOf(numberOr(kept.properties.get('uStyle'), 0)),
  }
}

function hexPairOf(channel: number): string {
  return Math.round(Math.min(255, Math.max(0, channel)))
    .toString(16)
    .padStart(2, '0')
}

/**
 * The limits lie halfway between whole numbers: 1 is solid, 2 long_dash, 3 dash, and anything from
 * 3.5 up is dot.
 */
function strokeStyleOf(style: number): ClipStroke['style'] {
  if (style < 1.5) return 'solid'
  if (style < 2.5) return 'long_dash'
  return style < 3.5 ? 'dash' : 'dot'
}
