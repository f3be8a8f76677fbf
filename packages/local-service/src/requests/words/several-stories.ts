import type { Act } from '@kavrix/request-reader'

/** What shows the best of many stories, whatever it is called */
const COMPILED =
  /\b(?:an?|the|one|my|our|little|short|nice) (?:\p{L}+ )?(?:best[- ]ofs?|compilation|montage|supercut|mash-?up|highlights? (?:video|reel|clip|film))\b/iu
const ONE =
  /\b(?:one|1|an?|a single|the same) (?:[\p{L}\d-]+ ){0,3}(?:video|clip|film|reel|short)\b(?! (?:of|for|from|about|per) (?:each|every)\b| each\b)/iu
const STORIES = '(?:stories|moments|bits|parts|scenes|snippets|highlights)'
/** "Bits from both films", "with short bits", but not "without the boring bits" */
const SPREAD =
  /\b(?:pieces|moments) (?:of|from) (?:everything|everyone|all|both|many|each|several|every)\b|(?:^|[,;:] |\b(?:with|of|from) )(?:(?!the|all)\p{L}+ )?(?:bits|snippets)\b/iu
export const wantsOfMany = (text: string): boolean => SPREAD.test(text)

/** "The best of the bee lady", "several of her stories", but not "the best of the three jokes" */
const SEVERAL = new RegExp(
  [
    String.raw`\b(?:with|from|of|showing|:|,) the best of (?!(?:the|these|those|my|our) (?:two|three|four|five|\d+)\b)`,
    String.raw`\b(?:several|many|different|various|multiple|a few|a couple of|lots of) (?:of (?:the|her|his|their|my|our) )?(?:\p{L}+ )?${STORIES}`,
    String.raw`\b(?:the|her|his|their|my|our|all) (?:best|strongest|\p{L}+iest|most \p{L}+) ${STORIES}\b(?! (?:of|about|with|where|when)\b)`,
  ].join('|'),
  'iu',
)

const TEASER = /\b(?:an?|the|one|my|our|little|short) (?:\p{L}+ )?(?:teaser|trailer)\b/iu
const FORMS = new Set<Act>(['summary', 'edit'])
/** What a single video of several stories is not */
const OTHERWISE = new Set<Act>(['others', 'clips', 'teaser'])
const ORDERING = new Set<Act>(['order', 'more', 'others', 'change', 'teaser'])

/**
 * "A trailer with bits from both films", "one clip with the best of her": a video of several stories is a summary, whatever
 * it is called.
 */
export function withSeveralStories(text: string, acts: Act[]): Act[] {
  const isOrder = acts.some((act) => ORDERING.has(act))
  if (!isOrder || acts.some((act) => FORMS.has(act))) return acts
  const isSpread = COMPILED.test(text) || wantsOfMany(text)
  const isOne = TEASER.test(text)
    ? isSpread
    : COMPILED.test(text) || ((isSpread || SEVERAL.test(text)) && ONE.test(text))
  if (!isOne) return acts
  const isFurther = acts.includes('others') && !acts.includes('more')
  const left = acts.filter((act) => !OTHERWISE.has(act))
  return [...left, ...(isFurther ? (['more'] as const) : []), 'summary']
}
