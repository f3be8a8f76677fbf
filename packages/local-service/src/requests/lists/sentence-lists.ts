import { wordsWithTagsIn } from '../../english/grammar.ts'
import { FILM_WORD } from '../../film-names/film-words.ts'
import type { Line } from './lines.ts'
import { type NamedSpan, type PartList, partsOf } from './parts.ts'
import { EDGE_SIGNS } from './tables.ts'

/** Between the parts of one sentence */
const JOINT =
  /^[\s,;|/&+)(]*(?:(?:and|plus|with|then|und|y|et|e)\b[\s(]*)?(?:(?:\p{L}+ )?#?\d{1,2}[.):]\s*)?(?:(?:from|at|von|ab|de|desde|da|dal|dalle)\s)?$/iu

const MOST_WORDS = 6
/** "A clip of 1:04 to 1:24 and one of 3:10 to 3:40" */
const COUNTING = /\b(?:an?|one|another) (?:(?:clip|short|reel|tiktok|one) )?(?:from|of|at|with)\b/i
/** They tell of each part by itself what becomes of it. */
const ORDERING =
  /\b(?:show|keep|use|take|cut|skip|leave|add|drop|delete|remove|put|make|not|but|then)\b/i
const BEING = /\b(?:there )?(?:is|are|was|were)\b/gi

/** ", the oven, " is an item of its own. */
const APART = /^\s*(?:\([^)]*\)\s*)?(?:[,;&/]|and\b).*\p{L}.*(?:[,;&/]|\band)\s*$/iu

/** "The intro (0:00-0:48) and the outro (38:10-end)": with no more than a name between them, parts are one list. */
function isName(between: string): boolean {
  const name = between.replaceAll(BEING, '')
  return (
    /,|&|\/|\band\b/.test(name) &&
    !APART.test(name) &&
    !COUNTING.test(name) &&
    !/[.!?]/.test(name) &&
    !ORDERING.test(name) &&
    (name.match(/\p{L}+/gu) ?? []).length <= MOST_WORDS &&
    !wordsWithTagsIn(name).some((word) => word.is('Verb'))
  )
}

/** "0:00 Intro, 1:04 The wasps, 3:10 The dog" */
function chaptersOfLine({ spans, text, start, end }: Line): PartList[] {
  const areChapters =
    spans.length > 2 &&
    spans.every(({ isPoint, from }, at) =>
      at === 0 ? isPoint && from.ms === 0 : isPoint && from.ms > spans[at - 1]!.from.ms,
    )
  if (!areChapters) return []
  const named = spans.map((span, at) => {
    const next = spans[at + 1]?.start ?? end
    return { ...span, name: text.slice(span.end - start, next - start).replaceAll(EDGE_SIGNS, '') }
  })
  return [{ start: spans[0]!.start, end, parts: partsOf(named) }]
}

const FILM_BEFORE = new RegExp(String.raw`${FILM_WORD.source}["\s:,()–-]*$`)
const FILM_BEHIND = new RegExp(String.raw`^[\s,(]*(?:of |from |in )?${FILM_WORD.source}\)?`)

/** The lists of a line that stands by itself: parts with nothing between them but commas or "and" */
export function listsOfLine(line: Line): PartList[] {
  const chapters = chaptersOfLine(line)
  if (chapters.length > 0) return chapters
  const { spans, text, start } = line
  const runs: NamedSpan[][] = []
  for (const span of spans) {
    const last = runs.at(-1)?.at(-1)
    const between = last && text.slice(last.end - start, span.start - start)
    if (between !== undefined && (JOINT.test(between) || isName(between))) runs.at(-1)!.push(span)
    else runs.push([span])
  }
  return runs
    .filter((run) => run.length > 1 || !run[0]!.isPoint)
    .map((run) => {
      const [from, to] = [run[0]!.start, run.at(-1)!.end]
      const before = FILM_BEFORE.exec(text.slice(0, from - start))?.[0] ?? ''
      const behind = FILM_BEHIND.exec(text.slice(to - start))?.[0] ?? ''
      return { start: from - before.length, end: to + behind.length, parts: partsOf(run) }
    })
}
