import {
  type CutMaterial,
  deepEqual,
  type EditorDocument,
  isVisualClip,
  itemDurationTicks,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'

import { cutMaterialOf, mapRows } from './rows.ts'

type CutEnd = CutMaterial['ends'][number]

export const endOf = (items: readonly TimelineItem[]): Tick =>
  Math.max(0, ...items.map((item) => item.startTicks + itemDurationTicks(item)))

const itemEndOf = (item: TimelineItem): CutEnd['was'] => ({
  durationTicks: item.durationTicks,
  transitionOut: isVisualClip(item) ? item.transitionOut : undefined,
})

/** What a cut did to the ends of a row's items, given as they were and as they are. */
export function cutEndsOf(
  whole: readonly TimelineItem[],
  items: readonly TimelineItem[],
  isPassed: (item: TimelineItem) => boolean,
): CutEnd[] {
  return items.flatMap((item, index) => {
    const [was, is] = [itemEndOf(whole[index]!), itemEndOf(item)]
    if (deepEqual(was, is) && !isPassed(item)) return []
    const { id, startTicks } = item
    return [{ id, startTicks, next: items[index + 1]?.id, was, is, isPassed: isPassed(item) }]
  })
}

/** The items as no cut had ended them, unless a person has changed those ends since. */
export function withOwnEnds(document: EditorDocument): EditorDocument {
  const ends = new Map(cutMaterialOf(document).ends.map((end) => [end.id, end]))
  return mapRows(document, (row) => {
    const clips = [...row.clips]
    for (const [index, item] of row.clips.entries()) {
      const end = ends.get(item.id)
      if (end) restoreEnd(clips, index, end)
    }
    return { ...row, clips }
  })
}

function restoreEnd(clips: TimelineItem[], index: number, { startTicks, next, was, is }: CutEnd) {
  const item = clips[index]!
  const isSameTransition = deepEqual(itemEndOf(item).transitionOut, is.transitionOut)
  if (was.transitionOut && isSameTransition && clips[index + 1]?.id === next) {
    clips[index] = { ...item, transitionOut: was.transitionOut } as TimelineItem
  }
  if (is.durationTicks === undefined || was.durationTicks === is.durationTicks) return
  // An item may have been moved since, or begin later.
  const isEndUntouched =
    item.durationTicks === is.durationTicks || endOf([item]) === startTicks + is.durationTicks
  if (!isEndUntouched) return
  // A group without a duration lasts as long as its children.
  const missing = was.durationTicks && was.durationTicks - is.durationTicks
  const durationTicks = missing && itemDurationTicks(item) + missing
  clips[index] = { ...clips[index], durationTicks } as TimelineItem
}
