import {
  type Composition,
  isSolidColor,
  type Paint,
  resolvePaletteColor,
} from '@kavrix/editor-document'

/** The one colour that stands for a paint; for a gradient that is its first. */
export function captionColourOr(
  paint: Paint | undefined,
  project: Composition,
  fallback: string,
): string {
  if (paint === undefined) return fallback
  const colour = isSolidColor(paint) ? paint : paint.stops[0]!.color
  return resolvePaletteColor(colour, project.palette?.slots)
}
