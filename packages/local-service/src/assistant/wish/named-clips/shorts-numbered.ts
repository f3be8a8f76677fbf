import { ORDINALS } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { clipsNumbered } from './clips-described.ts'

const KIND = '(?:short|reel|tik ?tok)'
/** But not "the shorts ones" */
const ALONE = String.raw`(?! (?:ones?|clips?|videos?|versions?)\b)`
/** "The first short without its end", but not "the first short sentence" */
const BEHIND = String.raw`(?=\W*$|[.,;:!?]| (?:without|with|in|also|too|as|should|needs?|to|and|but|is|can|has|for|please|pls|ends?|starts?)\b)`
/** "All the shorts", "the second reel", but not "the one with the shorts" */
const SHORTS = new RegExp(
  String.raw`(?<!\b(?:with|about|in|of|wearing) )\b(?:(?:(?:all|both|each)(?: of)? )?(?:the|my|our|these|those) ${KIND}s\b${ALONE}|the (?<place>${ORDINALS.join('|')}|last) ${KIND}\b${BEHIND})`,
  'giu',
)

/** Beside wide clips, "the shorts" are all others: they are called by their numbers. */
export function withShortsNumbered(text: string, { titles, shapes = [] }: NamedClips): string {
  const shorts = [...titles.keys()].filter((at) => shapes[at] !== '16:9')
  if (shorts.length === titles.length) return text
  return text.replace(SHORTS, (words: string, ...all) => {
    const { place } = all.at(-1) as { place?: string }
    const at = place && (/last/i.test(place) ? -1 : ORDINALS.indexOf(place.toLowerCase()))
    const meant = typeof at === 'number' ? shorts.slice(at).slice(0, 1) : shorts
    return clipsNumbered(meant) || words
  })
}
