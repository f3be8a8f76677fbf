/*
 * Lists the colours of a text that the toolbar can change, each with its present value and an edit
 * that writes a new one. Palette colours are resolved for display, while an edit stores the colour
 * that was picked. A swatch appears only for a part that the text has, and the order of the `add`
 * calls is the order on screen.
 */
import type { Composition, TextClip } from '@kavrix/editor-document'

import { textBoxSettings } from '../../../inspector/index.ts'
import type { ToolbarSwatch } from '../../lettering/index.ts'
import {
  setGradientStop,
  setTextStyleEdit,
  textBackgroundsWithBox,
  textFill,
  textStyleValue,
  type TextStyleValues,
  themeColour,
} from '../text-style.ts'

export function textSwatchesOf(project: Composition, text: TextClip): ToolbarSwatch[] {
  const swatches: ToolbarSwatch[] = []
  const add = (
    label: ToolbarSwatch['label'],
    value: string,
    styleOf: (color: string) => TextStyleValues,
  ) => swatches.push({ label, value, edit: (color) => setTextStyleEdit(text, styleOf(color)) })

  const fill = textFill(project, text)
  if (fill.kind === 'gradient') {
    add('text_gradient_from', fill.from, (color) => ({ fill: setGradientStop(text, 0, color) }))
    add('text_gradient_to', fill.to, (color) => ({ fill: setGradientStop(text, 1, color) }))
  } else {
    // A mixed fill has no single colour to show; picking one writes a solid fill.
    add('text_color', fill.kind === 'solid' ? fill.color : 'transparent', (fill) => ({ fill }))
  }
  const { box, color: boxColour } = textBoxSettings(project, text)
  if (boxColour !== undefined) {
    add('background_color', boxColour, (fill) => ({
      backgrounds: textBackgroundsWithBox(text, { ...box, fill }),
    }))
  }
  const stroke = textStyleValue(text, 'stroke').value
  // A stroke of width 1 or less gets no swatch, nor does one that differs between runs, since its
  // value is undefined.
  if (stroke && stroke.width > 1) {
    const colour = themeColour(project, stroke.color)
    // The stroke is written whole, so the spread is what keeps its width when the colour changes.
    add('stroke_color', colour, (color) => ({ stroke: { ...stroke, color } }))
  }
  const shadow = textStyleValue(text, 'shadow').value
  if (shadow) {
    const colour = themeColour(project, shadow.color)
    add('shadow_color', colour, (color) => ({ shadow: { ...shadow, color } }))
  }
  return swatches
}
