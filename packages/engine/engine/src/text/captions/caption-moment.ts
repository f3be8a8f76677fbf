import type { CaptionWord, Tick } from '@kavrix/editor-document'

import { type CaptionBlock, holds, type TickSpan } from './caption-blocks.ts'

/** In ticks of the timeline. */
export type Clock = { elapsed: Tick; duration: Tick }

/** The words or the lines of the block on screen, and which of them is being spoken. */
export type SpokenElements = {
  spans: TickSpan[]
  /** -1 in a pause. */
  active: number
  /** Of the active element; in a pause it runs with the timeline and has no duration. */
  clock: Clock
}

export type CaptionMoment = {
  block: CaptionBlock
  contentTicks: Tick
  sinceSpanStart: Tick
  blockClock: Clock
  word: SpokenElements
  line: SpokenElements
}

export function captionMomentOf(
  block: CaptionBlock,
  time: { contentTicks: Tick; sinceSpanStart: Tick; timelineTicks: Tick; speed: number },
): CaptionMoment {
  const { contentTicks, sinceSpanStart, timelineTicks, speed } = time
  const clockOf = ({ startTicks, endTicks }: TickSpan): Clock => ({
    elapsed: (contentTicks - startTicks) / speed,
    duration: (endTicks - startTicks) / speed,
  })
  const spokenOf = (spans: TickSpan[]): SpokenElements => {
    const active = spans.findLastIndex((span) => holds(span, contentTicks))
    const clock = active < 0 ? { elapsed: timelineTicks, duration: 0 } : clockOf(spans[active]!)
    return { spans, active, clock }
  }
  const words: CaptionWord[] = block.lines.flatMap((line) => line.words)
  return {
    block,
    contentTicks,
    sinceSpanStart,
    blockClock: clockOf(block),
    word: spokenOf(words),
    line: spokenOf(block.lines),
  }
}

/** The elements that wear the active style. At the tick where two touch, the earlier has ended. */
export function styledIndexesOf(
  { spans, active }: SpokenElements,
  contentTicks: Tick,
  keepsStyle = false,
): number[] {
  return spans.flatMap(({ endTicks }, index) =>
    index === active || (keepsStyle && endTicks <= contentTicks) ? [index] : [],
  )
}
