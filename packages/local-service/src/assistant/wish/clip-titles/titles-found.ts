import type { Part } from '../../../choosing/index.ts'
import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { type GivenName, inDigits, isMood, numbersIn } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** What a title is to tell: "something with the bees", but not "something funny" */
const TOLD = /\b(?:with|about|after|mentioning)\b(?! (?:\d+|\p{L}+) words?\b)(?<topic>.+)$/isu
/** Also "the titles are a bit long" */
const SHORTER = /\b(?:short|long(?!er)|wordy\b)/i
const WORDS = /\b(?<count>\d+|\p{L}+) words?\b/iu

/** In so few words, "our class hamster" is a title, but "a king" and "thirty children sat" are none. */
const FEW_WORDS = 4

function isName(line: string): boolean {
  const words = wordsWithTagsIn(line)
  const isThing = words.at(-1)?.is('Noun') === true && !words.some(({ is }) => is('Verb'))
  return isThing && !/^an? /i.test(line)
}

/** Whether a title is as short as somebody wants it */
function isShortAs(like: string, title: string): (line: string) => boolean {
  const [most = Infinity] = numbersIn(inDigits(WORDS.exec(like)?.groups!.count ?? ''))
  const longest = SHORTER.test(like) ? title.length - 1 : Infinity
  if (longest === Infinity && most === Infinity) return () => true
  return (line) =>
    line.length <= longest &&
    line.split(/\s+/).length <= most &&
    tellingIn(line).length > 1 &&
    // "My sister ran" the ferry.
    !wordsWithTagsIn(line).at(-1)!.is('Verb') &&
    (most > FEW_WORDS || isName(line))
}

/**
 * What a clip of these parts may be called that is to have another title, the best first: lines that somebody says in it,
 * and that tell what is wanted of them
 */
export function titlesFound(
  { parts, title }: { parts: Part[]; title: string },
  { like = '' }: Pick<GivenName, 'like'>,
  { titlesWithin }: Pick<Facts, 'titlesWithin'>,
): string[] {
  const topic = TOLD.exec(like)?.groups!.topic ?? ''
  const stems = isMood(topic) ? [] : tellingIn(topic)
  const isShort = isShortAs(like, title)
  const fits = (line: string): boolean => {
    const told = tellingIn(line)
    return (stems.length === 0 || stems.some((stem) => told.includes(stem))) && line !== title
  }
  const lines = [...new Set(parts.flatMap((part) => titlesWithin(part, isShort)))]
  const found = lines.filter((line) => fits(line) && isShort(line))
  if (!SHORTER.test(like) && !WORDS.test(like)) return found
  // Whoever only wants it shorter knows the clip by what it is called.
  const known = tellingIn(title)
  const isAlike = (line: string): boolean => tellingIn(line).some((stem) => known.includes(stem))
  return found.toSorted((one, other) => Number(isAlike(other)) - Number(isAlike(one)))
}
