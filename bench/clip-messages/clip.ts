import type { Aspect } from '@kavrix/service-records'

import { lengthOf, type Stretch } from '../../packages/local-service/src/choosing/index.ts'
import type { Film, Line } from './film.ts'
import { ASPECTS } from './notation.ts'

/** What a clip shows of its film */
export type Clip = {
  projectId?: string
  aspect: Aspect
  lengthMs: number
  lines: number[]
  /** Whose lines most of them are; nothing where nobody knows what it will show */
  story?: number
  /** It shows hardly anything else. */
  isOfOneStory: boolean
  /** It shows all of that. */
  isWhole: boolean
  /** It was cut since it was made. */
  isCutLater?: boolean
}

const SHARE_OF_ONE_STORY = 0.55
const CUT_MARGIN_MS = 80

const isShown = ({ words }: Line, parts: Stretch[]): boolean => {
  const shown = words.filter(({ start, end }) =>
    parts.some(
      ({ startMs, endMs }) => start >= startMs - CUT_MARGIN_MS && end <= endMs + CUT_MARGIN_MS,
    ),
  )
  return shown.length > words.length / 2
}

export function clipShowing(parts: Stretch[], film: Film, aspect: Aspect): Clip {
  const lines = film.lines.filter((line) => isShown(line, parts))
  const stories = [...Map.groupBy(lines, ({ story }) => story)]
  const [story, own = []] = stories.toSorted(([, a], [, b]) => b.length - a.length)[0] ?? []
  return {
    aspect,
    lengthMs: parts.reduce((sum, part) => sum + lengthOf(part), 0),
    lines: lines.map(({ number }) => number),
    story,
    isOfOneStory: own.length >= lines.length * SHARE_OF_ONE_STORY,
    isWhole: own.length === film.lines.filter((line) => line.story === story).length,
  }
}

/** "31-33,35" */
function rangesOf(lines: number[]): string {
  const firsts = lines.filter((line) => !lines.includes(line - 1))
  const lasts = lines.filter((line) => !lines.includes(line + 1))
  return firsts
    .map((first, at) => (first === lasts[at] ? first : `${first}-${lasts[at]}`))
    .join(',')
}

/** In the notation of the marked conversations */
export function clipTold({ story, aspect, lines }: Clip, film: Film): string {
  if (story === undefined) return '?'
  const shape = Object.keys(ASPECTS).find((each) => ASPECTS[each] === aspect)
  const whole = film.lines.filter((line) => line.story === story)
  const isWhole =
    whole.length === lines.length && whole.every(({ number }) => lines.includes(number))
  return `${story}${shape}${isWhole ? '' : `:${rangesOf(lines)}`}`
}
