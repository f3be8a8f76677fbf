/** The layers of a dialog that opens above other modals. */
export const RAISED_OVERLAY_LAYER = 1401
export const RAISED_CONTENT_LAYER = 1402

export type SheetLayers = { overlay: number; content: number }

/** The layers of a sheet above `nested` others; the first sheet keeps the standard ones. */
export function nestedSheetLayers(nested: boolean | number): SheetLayers | undefined {
  const level = Number(nested)
  if (level <= 0) return undefined
  return { overlay: 1400 + 30 * level, content: 1410 + 30 * level }
}
