import { countNamed } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { clipsNumbered } from './clips-described.ts'
import { SINGLE } from './clips-grouped.ts'

const COUNT = String.raw`(?<count>two|three|four|five|six|\d+)`
/** "The two single ones", "both originals", but neither "the two single canal clips" nor "the two singles about the goat" */
const COUNTED = new RegExp(
  String.raw`\b(?:(?:the|those|these|my|our|all) ${COUNT}|both(?: the| of the)?) (?:${SINGLE.source}(?:ones|clips|videos|versions)|(?:originals|singles|solos|individuals))\b(?! (?:of|about|with|from)\b)`,
  'giu',
)

/**
 * "The two single ones can go", of four: those of which a clip was put together. They are called by their numbers, as far
 * as they are so many.
 */
export const withSinglesNumbered = (
  text: string,
  { titles, together = [], within = [] }: NamedClips,
): string => {
  // Where these are all single ones, nobody can mean others.
  if (within.length + together.length === titles.length) return text
  return text.replaceAll(COUNTED, (words, ...all) => {
    const { count = 'two' } = all.at(-1) as Record<string, string | undefined>
    return within.length === countNamed(count) ? clipsNumbered(within) : words
  })
}

const LITTLE =
  /(?<=\b(?:the|all|those|these|my) )(?:little|small|short|shorter) ones\b(?! (?:of|about|with|from)\b)/giu

/** Beside one that is put together, "the little ones" are the single ones. */
export const withLittleOnesTold = (text: string): string => text.replaceAll(LITTLE, 'single ones')
