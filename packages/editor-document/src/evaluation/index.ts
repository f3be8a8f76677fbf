export {
  type CentreBox,
  type CornerBox,
  groupLocalBounds,
  rotatedBoxesBounds,
  visibleSourceRect,
} from './boxes.ts'
export { contentTicksAt, isOnFrameGrid, wrapContentTicks } from './content-time.ts'
export { compositionDurationTicks, compositionFrameCount } from './duration.ts'
export { findClip, type ItemHit, itemsAtTick, type LocatedItem, locateItem } from './find-items.ts'
export { hookTextDefaultY, isSameSourceClip, mainRowOf } from './headline-height.ts'
export { childrenEndTicks, itemDurationTicks } from './item-duration.ts'
export { type RowMoment, rowMomentsAt } from './row-moments.ts'
export { countUpTo, type TimeIndex, timeIndexOf } from './time-index.ts'
export { type ItemSpan, walkItems } from './walk-items.ts'
