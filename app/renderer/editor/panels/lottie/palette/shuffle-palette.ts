/*
 * Deals a palette's colours out to its slots in a new random order. It works on a copy and leaves
 * the given palette untouched.
 */
import type { Palette } from '@kavrix/editor-document'

const paletteShuffleAttempts = 5

/** The same colours in other slots, unless chance insists on the old order. */
export function shufflePalette(palette: Palette, random = Math.random): Palette {
  const colours = Object.values(palette.slots)
  for (let attempt = 0; attempt < paletteShuffleAttempts; attempt++) {
    const mixed = [...colours]
    // Fisher–Yates from the end; random must return a value from 0 up to but not including 1. At
    // index 2, a value of 0.5 gives floor(1.5) = 1, so places 2 and 1 are swapped.
    for (let index = mixed.length - 1; index > 0; index--) {
      const other = Math.floor(random() * (index + 1))
      ;[mixed[index], mixed[other]] = [mixed[other]!, mixed[index]!]
    }
    // Compares colours, not positions. A palette of one repeated colour fails all five attempts
    // and is returned as it came.
    if (mixed.every((colour, index) => colour === colours[index])) continue
    const slots = Object.keys(palette.slots).map((slot, index) => [slot, mixed[index]!])
    // The spread keeps presetId, by which the preset's card still recognises the palette.
    return { ...palette, slots: Object.fromEntries(slots) }
  }
  return palette
}
