/*
 * Derives changed projects for the text being edited. One has the letters made transparent, so
 * that the preview does not draw them a second time under the editable element. The other has bold
 * or italic switched for a range or, without one, for the text.
 */
import {
  type Composition,
  replaceClip,
  setTextStyle,
  textClipById,
  type TextRunStyle,
} from '@kavrix/editor-document'

import type { TextRange } from './text-editing-selection.ts'

const TRANSPARENT = '#00000000'

/**
 * Replaces only the inks that a style sets, so a run without a fill still inherits one. Widths and
 * offsets stay as they are.
 */
function withoutInk<Style extends Omit<TextRunStyle, 'backgrounds'>>(style: Style): Style {
  const { fill, stroke, shadow, glow } = style
  return {
    ...style,
    ...(fill !== undefined && { fill: TRANSPARENT }),
    ...(stroke && { stroke: { ...stroke, color: TRANSPARENT } }),
    ...(shadow && { shadow: { ...shadow, color: TRANSPARENT } }),
    ...(glow && { glow: { ...glow, color: TRANSPARENT } }),
  }
}

/** Leaves a text's backgrounds to the preview while the editable element shows its letters. */
export function transparentText(project: Composition, clipId: string): Composition {
  const clip = textClipById(project, clipId)
  // `withoutInk` leaves an unset fill unset, so the block gets a transparent one in any case.
  const style = { ...withoutInk(clip.text.style), fill: TRANSPARENT }
  const runs = clip.text.runs.map((run) => ({ ...run, style: withoutInk(run.style) }))
  return replaceClip(project, clipId, { ...clip, text: { ...clip.text, style, runs } })
}

export type Emphasis = 'bold' | 'italic'

/** Takes the emphasis off when all of the range has it, and otherwise puts it on. */
export function toggleEmphasis(
  project: Composition,
  clipId: string,
  emphasis: Emphasis,
  range: TextRange | undefined,
): Composition {
  const { style: block, runs } = textClipById(project, clipId).text
  const field = emphasis === 'bold' ? 'fontWeight' : 'fontStyle'
  // Ends are exclusive: a run from 0 to 4 only touches a range from 4 to 6 and is not counted.
  const affected = runs.filter(
    ({ start, end }) => !range || (start < range.end && range.start < end),
  )
  const styles = affected.length > 0 ? affected.map(({ style }) => style) : [block]
  // A run without a value of its own takes the block's. One bold and one normal run make this
  // false, so both turn bold.
  const isOn = styles.every((style) => (style[field] ?? block[field]) === emphasis)
  return setTextStyle(project, clipId, { style: { [field]: isOn ? 'normal' : emphasis }, range })
}
