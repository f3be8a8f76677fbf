/*
 * Draws a palette as a row of equally wide colour bars, with a faint border laid over them.
 */
import type { Palette } from '@kavrix/editor-document'

import { cn } from '../../../design-system/index.ts'

type PaletteStripProps = { palette: Palette | undefined; className: string }

/** Slots are whole-number keys, so they list in ascending order. */
export function PaletteStrip({ palette, className }: PaletteStripProps) {
  // Without a palette there are no bars, but the bordered box stays. With seven slots each bar
  // takes a seventh of the width.
  return (
    <span className={cn('relative flex overflow-hidden', className)}>
      {Object.entries(palette?.slots ?? {}).map(([slot, colour]) => (
        <span key={slot} className="flex-1" style={{ backgroundColor: colour }} />
      ))}
      <span className="absolute inset-0 rounded-[inherit] border border-on-surface/15" />
    </span>
  )
}
