import {
  isDependent,
  isDetail,
  isFiller,
  isLink,
  isSubject,
  isTurn,
  leadsOn,
  opensClause,
  plain,
} from './clause-words.ts'

const FEWEST_WORDS = 4
const LONGEST_PHRASE = 56
const LONGEST_SENTENCE = 60

const isMarked = (word: string): boolean => /[,;:.!?…]$/.test(word)
/** "And he said, …": what he said is still to come. */
const SAYING = /^(?:said|says|asked|asks|wrote),$/i

/** Whether what is said up to this word reads as a whole. */
function closesPhrase(words: string[], first: number, last: number): boolean {
  const [word, next, second] = words.slice(last, last + 3)
  if (!next || /[;:.!?…]$/.test(word!)) return true
  const isListing = words.slice(first, last).some(isMarked)
  if (isMarked(word!)) {
    if (SAYING.test(word!)) return false
    // "On soil, seeds and pots": a comma alone may be in the middle of a list.
    const isLinked = isLink(next) && (!isListing || opensClause(second))
    return isLinked || opensClause(next) || isDependent(next)
  }
  if (leadsOn(word)) return false
  const isNewClause = isLink(next) && isSubject(second)
  const isLong = words.join(' ').length > LONGEST_SENTENCE && plain(words[last - 1]) !== 'to'
  const isAddition = plain(next) === 'and' && !isListing
  const isAside = isAddition || isDetail(next)
  return isNewClause || isTurn(next) || (isLong && isAside)
}

/** Where something begins that leans on nothing before it. */
function beginningsOf(words: string[]): number[] {
  const beginnings: number[] = []
  for (const from of words.keys()) {
    if (from > 0 && !isMarked(words[from - 1]!)) continue
    let first = from
    while (isFiller(words[first])) first++
    const isClause = from === 0 || opensClause(words[first]) || isDependent(words[0])
    if (words[first] && isClause && !isDependent(words[first])) beginnings.push(first)
  }
  return beginnings
}

/** What of a sentence reads as a whole and is short enough for a picture. */
export function phrasesIn(sentence: string): string[] {
  const words = sentence.split(' ')
  const parts = beginningsOf(words).flatMap((first) => {
    const phrases: string[] = []
    for (let last = first; last < words.length; last++) {
      const phrase = words.slice(first, last + 1).join(' ')
      if (phrase.length > LONGEST_PHRASE) break
      if (last - first + 1 >= FEWEST_WORDS && closesPhrase(words, first, last)) phrases.push(phrase)
    }
    return phrases
  })
  return sentence.length <= LONGEST_SENTENCE ? [...parts, sentence] : parts
}

/** The beginning of a sentence of which no part reads as a whole. */
export function openingOf(sentence: string): string {
  const words = sentence.split(' ')
  const openings = words
    .map((_, last) => words.slice(0, last + 1).join(' '))
    .filter((opening) => opening.length <= LONGEST_PHRASE)
  const isSound = (_: string, last: number): boolean => {
    const next = plain(words[last + 1])
    const isSeam = isDetail(next) || next === 'and' || next === 'or'
    return last >= FEWEST_WORDS && isSeam && !leadsOn(words[last])
  }
  const opening = openings.findLast(isSound) ?? openings.at(-1) ?? sentence.slice(0, LONGEST_PHRASE)
  return `${opening.replace(/[,;:]$/, '')}…`
}
