/*
 * Turns the box of a text clip into the figures and the colour that settings controls can show; it
 * only reads the clip and the project.
 */
import {
  type Composition,
  isSolidColor,
  resolvePaletteColor,
  textBoxLook,
  type TextClip,
} from '@kavrix/editor-document'

const DEFAULT_FONT_SIZE = 26

/** A text's box in whole pixels; it is stored in multiples of the font size. */
export function textBoxSettings(project: Composition, { text: { style } }: TextClip) {
  const box = textBoxLook(style)
  const fontSize = style?.fontSize ?? DEFAULT_FONT_SIZE
  // A padding of 0.25 at the default size is 6.5 and rounds to 7; a missing measure counts as 0.
  const pixelsOf = (ems = 0) => Math.round(ems * fontSize)
  const fill = box?.fill
  // `color` stays undefined for a missing fill or one that is not a solid colour. `layered` is
  // true as soon as one background has a look other than a box.
  return {
    box,
    fontSize,
    color:
      fill && isSolidColor(fill) ? resolvePaletteColor(fill, project.palette?.slots) : undefined,
    paddingY: pixelsOf(box?.padding?.[0]),
    paddingX: pixelsOf(box?.padding?.[1]),
    radius: pixelsOf(box?.radius),
    layered: style?.backgrounds?.some(({ look }) => look.kind !== 'box') ?? false,
  }
}
