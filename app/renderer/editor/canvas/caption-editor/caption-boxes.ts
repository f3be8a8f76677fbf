/*
 * Works out which caption words of each clip are on screen at a given time and where their box
 * lies in project pixels. The engine's own line breaking and measurements are used, so that the
 * box fits what is drawn. The block it finds is then traced back to the stored word list, because
 * an edit needs positions in that list and the words as stored.
 */
import {
  type CaptionStyle,
  type CaptionWord,
  type Composition,
  resolveClipCaptions,
  type ResolvedCaptions,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'
import {
  breakCaptionIntoLines,
  cachedTextLayout,
  type CaptionBlock,
  type CaptionMeasure,
  findActiveCaptionBlock,
} from '@kavrix/engine/captions'

import { captionedVideoClips, captionMeasurements, contentTimeAt } from '../../captions/index.ts'
import { type RotatedBox, turned } from '../geometry/index.ts'

/** The words of one clip that are on screen. */
export type CaptionCanvasBox = {
  clip: VideoClip
  /**
   * Index of the block's first word in the clip's full list of resolved words; with `count` it
   * marks the run that retyping replaces.
   */
  first: number
  count: number
  /** The words as they are stored, in the lines in which they are drawn. */
  text: string
  box: RotatedBox
}

/**
 * One lasting object, so that each call names the same owner to the layout cache.
 */
const LAYOUT_OWNER = {}

/** The renderer keeps its index of a word list by that list's identity, so the list must last. */
const wordsInSpan = new WeakMap<VideoClip, { all: CaptionWord[]; shown: CaptionWord[] }>()

function shownWordsOf(clip: VideoClip, { words, fromTicks, toTicks }: ResolvedCaptions) {
  const known = wordsInSpan.get(clip)
  if (known?.all === words) return known.shown
  // A word belongs to the span by its start alone: with a span of 100 to 200, one starting at 100
  // is in and one starting at 200 is out, while one from 190 to 210 stays.
  const shown = words.filter(({ startTicks }) => fromTicks <= startTicks && startTicks < toTicks)
  wordsInSpan.set(clip, { all: words, shown })
  return shown
}

export function captionCanvasBoxes(project: Composition, ticks: Tick): CaptionCanvasBox[] {
  const { captions } = project
  if (!captions) return []
  return captionedVideoClips(project).flatMap(({ clip, row }) => {
    // The end is exclusive, so where one clip follows another directly, the shared tick belongs to
    // the later one.
    const isOnScreen = clip.startTicks <= ticks && ticks < clip.startTicks + clip.durationTicks
    return (isOnScreen && !row.hidden && captionBoxOf(project, captions, clip, ticks)) || []
  })
}

function captionBoxOf(
  project: Composition,
  captions: CaptionStyle,
  clip: VideoClip,
  ticks: Tick,
): CaptionCanvasBox | undefined {
  const resolved = resolveClipCaptions(captions, clip)
  // Timeline ticks are turned into the clip's content time, which is what word times and the span
  // are compared with.
  const time = contentTimeAt(clip, ticks)
  if (resolved.hidden || time < resolved.fromTicks || time >= resolved.toTicks) return undefined
  const { layout, style } = resolved.settings
  const measure = captionMeasurements(clip, project)
  // Padding runs top, right, bottom, left, so 1 and 3 are the sides. A width of 1920 at 0.8 with
  // 20 on each side leaves 1496 for the words.
  const maxWidth = project.display.width * layout.maxWidth - measure.padding[1] - measure.padding[3]
  const block = findActiveCaptionBlock(
    shownWordsOf(clip, resolved),
    time,
    layout,
    (words, breaks) => {
      // Line breaking is repeated only when something in this key changes. `breaks` is spread into
      // an array so that its entries are written out in the JSON.
      const key = [
        'caption-blocks',
        words,
        [...breaks],
        layout,
        maxWidth,
        style,
        project.palette?.slots,
      ]
      return cachedTextLayout(LAYOUT_OWNER, JSON.stringify(key), () =>
        breakCaptionIntoLines(
          words,
          layout,
          maxWidth,
          measure.measureLine,
          style.textTransform,
          breaks,
        ),
      )
    },
  )
  const lead = block?.lines[0]?.words[0]
  // Matched by both times, since the index in the shown words can differ from the one in the full
  // list. Without a block nothing matches, and the result is -1.
  const first = resolved.words.findIndex(
    ({ startTicks, endTicks }) => startTicks === lead?.startTicks && endTicks === lead.endTicks,
  )
  if (!block || first < 0) return undefined
  // Runs on across the lines: from 4, with lines of two and three words, it ends at 9, which makes
  // the count 5.
  let next = first
  const lines = block.lines.map(({ words }) =>
    words.map(() => resolved.words[next++]?.text).join(' '),
  )
  const box = blockBoxOf(project, resolved, measure, block)
  return { clip, first, count: next - first, text: lines.join('\n'), box }
}

function blockBoxOf(
  { display }: Composition,
  { settings: { placement } }: ResolvedCaptions,
  {
    padding: [top, right, bottom, left],
    placementOffset,
    linePitch,
    lineBoxHeight,
  }: CaptionMeasure,
  { lines, textWidth }: CaptionBlock,
): RotatedBox {
  const { scaleX = 1, scaleY = 1, rotation = 0 } = placement
  // The offset is scaled before it is turned, as it belongs to the unturned box.
  const offset = turned({ x: placementOffset.x * scaleX, y: placementOffset.y * scaleY }, rotation)
  return {
    x: placement.x * display.width + offset.x,
    y: placement.y * display.height + offset.y,
    width: (textWidth + right + left) * scaleX,
    height: ((lines.length - 1) * linePitch + lineBoxHeight + top + bottom) * scaleY,
    rotation,
  }
}
