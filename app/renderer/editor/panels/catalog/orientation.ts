/*
 * Translates between display size, orientation and the catalogue's three formats. Proportions are
 * reduced to a direction: 1280 by 1024 counts as horizontal and gives '16:9'. Unknown formats read
 * as no orientation, like '1:1'.
 */
import type { Composition } from '@kavrix/editor-document'

/** A square has none. */
export type Orientation = 'HORIZONTAL' | 'VERTICAL' | null

export function projectOrientationOf({ display: { width, height } }: Composition): Orientation {
  if (width === height) return null
  return width > height ? 'HORIZONTAL' : 'VERTICAL'
}

export function catalogFormatOf(orientation: Orientation): string {
  if (!orientation) return '1:1'
  return orientation === 'HORIZONTAL' ? '16:9' : '9:16'
}

export function orientationOfFormat(format: string | null | undefined): Orientation {
  if (format === '16:9') return 'HORIZONTAL'
  return format === '9:16' ? 'VERTICAL' : null
}
