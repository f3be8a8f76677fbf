import type { MarkedPassage, Reading } from '../../../../requests/index.ts'
import { isOfClip } from '../../marked.ts'

const COUNTED =
  /\b(?:the )?(?:same|first|last) (?:[2-9]|two|three|four|five|six)\b(?: (?:ones|clips|videos)\b)?(?! (?:sec|min|change|thing|line|word|sentence|format|shape|size))/gi
/** "The same two": they are clips that are there, whether or not anything marks them. */
const SAME = /\bsame\b/i

/** What a message names, with the number of "the first two", of which "the first" alone may be marked */
export function withCounted(passages: MarkedPassage[], { text }: Reading): MarkedPassage[] {
  return [...text.matchAll(COUNTED)]
    .reduce((all, { 0: words, index: start }) => {
      const doMeet = (each: MarkedPassage): boolean =>
        each.start < start + words.length && start < each.start + each.text.length
      const own = all.find((each) => doMeet(each) && isOfClip(each))
      if (own ? own.text.length >= words.length : !SAME.test(words)) return all
      const whole = own ?? { mark: 'results', likelihood: 1, contrary: 0 }
      return [...all.filter((each) => !doMeet(each)), { ...whole, text: words, start }]
    }, passages)
    .toSorted((one, other) => one.start - other.start)
}
