import {
  allLayers,
  type EditorDocument,
  mainRowOf,
  type TimelineItem,
} from '@kavrix/editor-document'
import { BROLL_ID_PREFIX, PARKED_BROLL_ROW_ID } from '@kavrix/editor-document/kept-ranges'

/** Texts, pictures, music: all that is shown or heard over the film */
export const itemsOver = (document: EditorDocument): TimelineItem[] =>
  allLayers(document.project)
    .filter((row) => row.id !== mainRowOf(document)?.id && row.id !== PARKED_BROLL_ROW_ID)
    .flatMap(({ clips }) => clips)

/** What is shown by a picture or clip that cuts away from the film */
export function cutawayIn(item: TimelineItem): string | undefined {
  if (!item.id.startsWith(BROLL_ID_PREFIX)) return undefined
  if (item.kind === 'image') return item.image.assetId
  if (item.kind === 'gif') return item.gif.assetId
  return item.kind === 'video' ? item.video.assetId : undefined
}

/** A cutaway has another id each time that the assistant places it. */
export const isLike =
  (item: TimelineItem) =>
  (other: TimelineItem): boolean =>
    other.id === item.id || (cutawayIn(item) !== undefined && cutawayIn(item) === cutawayIn(other))
