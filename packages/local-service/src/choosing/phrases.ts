import { listed } from './english.ts'

const FEWEST_WORDS = 4
const LONGEST_PHRASE = 56
const LONGEST_SENTENCE = 60

const FILLERS = listed('and but so well now then oh yes no okay honestly actually because')
/** What begins with these needs the clause that it belongs to. */
const DEPENDENT = listed(
  `who which that whose whom if when while since although though unless until before after once or than as
  where to of in on at for from with without by not`,
)
/** Before these a clause has come to its end. */
const TURNS = listed('because if when while although though unless until since where whenever')
const QUESTIONS = listed('what how why who where when do does did is are can could will would let')
const LINKS = listed('and or but so')
const SUBJECTS = listed(
  'i we you they he she it this that there these those my our your his her their everybody nobody people then the most',
)
/** Before these it often has, but "to look at" and "said that" have not. */
const DETAILS = listed(
  'in on at for from with without during under after before between through which that to as',
)
/** They want something behind them. */
const LEADING_ON = listed(
  `a an the my our your his her its their this these those some any every each no and or but so if as than of to in
  on at for from with without by into onto is are was were be been being am do does did has have had can could will
  would should may might must not very more most all both i we he she they who which that what how why where when
  said says say told tell think thinks thought know knows knew asked ask asks me him us them looked look looking put
  went go goes going come comes came got get gets try tries tried want wants wanted need needs needed just really
  next mean means meant because when while whenever although unless until since
  two three four five six seven eight nine ten twenty thirty forty fifty hundred thousand`,
)

const plain = (word = ''): string => word.toLowerCase().replace(/[^\p{L}\p{N}'’]/gu, '')

const opensClause = (word: string | undefined): boolean =>
  SUBJECTS.has(plain(word)) || QUESTIONS.has(plain(word)) || TURNS.has(plain(word))

/** Whoever stops after this word has not finished. */
export const leadsOn = (word: string): boolean => LEADING_ON.has(plain(word))

const isMarked = (word: string): boolean => /[,;:.!?…]$/.test(word)

/** Whether what is said up to this word reads as a whole. */
function closesPhrase(words: string[], first: number, last: number): boolean {
  const [word, next, second] = words.slice(last, last + 3)
  if (!next || /[;:.!?…]$/.test(word!)) return true
  const isListing = words.slice(first, last).some(isMarked)
  if (isMarked(word!)) {
    // "On soil, seeds and pots": a comma alone may be in the middle of a list.
    const isLinked = LINKS.has(plain(next)) && (!isListing || opensClause(second))
    return isLinked || opensClause(next) || DEPENDENT.has(plain(next))
  }
  if (leadsOn(word!)) return false
  const isNewClause = LINKS.has(plain(next)) && SUBJECTS.has(plain(second))
  const isLong = words.join(' ').length > LONGEST_SENTENCE && plain(words[last - 1]) !== 'to'
  const isAddition = plain(next) === 'and' && !isListing
  const isDetail = isAddition || DETAILS.has(plain(next))
  return isNewClause || TURNS.has(plain(next)) || (isLong && isDetail)
}

/** Where something begins that leans on nothing before it. */
function beginningsOf(words: string[]): number[] {
  const beginnings: number[] = []
  for (const from of words.keys()) {
    if (from > 0 && !isMarked(words[from - 1]!)) continue
    let first = from
    while (FILLERS.has(plain(words[first]))) first++
    const isClause = from === 0 || opensClause(words[first]) || DEPENDENT.has(plain(words[0]))
    if (words[first] && isClause && !DEPENDENT.has(plain(words[first]))) beginnings.push(first)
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
    const isSeam = DETAILS.has(next) || next === 'and' || next === 'or'
    return last >= FEWEST_WORDS && isSeam && !leadsOn(words[last]!)
  }
  const opening = openings.findLast(isSound) ?? openings.at(-1) ?? sentence.slice(0, LONGEST_PHRASE)
  return `${opening.replace(/[,;:]$/, '')}…`
}
