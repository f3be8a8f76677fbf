/*
 * Finds the video clips whose captions show at one time and plans a text draw for each of them.
 * planCaptionItems walks the layers that are not hidden, going down into groups, and notes each
 * clip's caption, palette and timing. planCaptions then adds background textures and the text
 * source whose fonts must be ready. Times change base on the way: items start in timeline or group
 * time, while caption spans are in the content time of their clip.
 */
import {
  allLayers,
  captionSpanOf,
  type Composition,
  contentTicksAt,
  itemDurationTicks,
  type PaletteSlots,
  resolveClipCaptions,
  rowMomentsAt,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'

import { captionFontFamilies } from '../../text/fonts/index.ts'
import type { PlannedCaption } from './frame-plan.ts'
import { speedOf, timelineTicksOf } from './plan-clip.ts'
import { type PlanningContext, sourceKey } from './planning-context.ts'
import { captionStylesOf, collectBackgroundTextures } from './text-input.ts'

type CaptionItem = Omit<PlannedCaption, 'textures' | 'source'>

/** The clips whose captions show at a time; captions may outlast their clip. */
function planCaptionItems(project: Composition, timeTicks: Tick): CaptionItem[] {
  const { captions } = project
  if (!captions) return []
  const shown: CaptionItem[] = []
  // `origin` is the timeline time at which the list's own time is zero, and the palette of the
  // nearest group that has one wins.
  const visit = (items: readonly TimelineItem[], origin: Tick, palette?: PaletteSlots): void => {
    for (const item of items) {
      const start = origin + item.startTicks
      if (item.kind === 'group' && !item.hidden) {
        // A group cuts off its children's captions at its own end, although a clip in a row does
        // not.
        if (timeTicks < start || timeTicks >= start + itemDurationTicks(item)) continue
        // A group at 5 s with a contentIn of 1 s gives origin 4 s, so its child at 2 s starts at 6
        // s.
        visit(item.children, start - item.contentInTicks, item.palette?.slots ?? palette)
      }
      if (item.kind !== 'video' || item.hidden || !item.captioned) continue
      const contentTicks = contentTicksAt(item, timeTicks - start)
      const { hidden, fromTicks, toTicks } = captionSpanOf(captions, item)
      // The clip's own end is not tested here, only the caption span, whose end is exclusive.
      if (hidden || contentTicks < fromTicks || contentTicks >= toTicks) continue
      shown.push({
        clip: item,
        caption: resolveClipCaptions(captions, item),
        palette,
        contentTicks,
        speed: speedOf(item),
        captionStart: timelineTicksOf(item, start, fromTicks),
      })
    }
  }
  for (const layer of allLayers(project)) {
    if (layer.hidden) continue
    const items = rowMomentsAt(layer, timeTicks).map(({ item }) => item)
    visit(items, 0, project.palette?.slots)
  }
  return shown
}

export const planCaptions = ({
  project,
  timeTicks,
  media,
  missing,
}: PlanningContext): PlannedCaption[] =>
  planCaptionItems(project, timeTicks).map((item) => {
    const styles = captionStylesOf(item.caption.settings)
    const key = sourceKey(item.clip.id, 'captions')
    return {
      ...item,
      textures: collectBackgroundTextures(media, styles, missing, 'captions'),
      source: { kind: 'text', key, families: captionFontFamilies(item.caption) },
    }
  })
