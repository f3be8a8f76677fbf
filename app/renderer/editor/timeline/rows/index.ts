export {
  captionedLayerIds,
  contentEndSeconds,
  type DisplayedRow,
  type RowSlot,
  rowSlotHeight,
  rowSlotKey,
  timelineRowHeight,
  timelineRows,
  timelineRowSlots,
} from './row-order.ts'
export { dropRowPlacement, insertionTimeInRow, type RowHit } from './row-placement.ts'
