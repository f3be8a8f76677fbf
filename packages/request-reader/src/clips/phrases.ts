import { stemOf } from '../messages/echoes.ts'
import { MARKS } from '../messages/meanings.ts'

/** Words that speak of one thing */
export type Phrase = { first: number; behind: number; text: string }

/** Between two things that somebody tells */
const PARTING = new Set(['and', 'but', 'or', 'then'])

/** Words that follow one another with the same key, where they tell anything */
function runsOf(words: string[], keys: (number | undefined)[]): Phrase[] {
  const phrases: Phrase[] = []
  for (let [first, at] = [0, 1]; at <= words.length; at++) {
    if (at < words.length && keys[at] === keys[first]) continue
    const own = words.slice(first, at)
    if (keys[first] !== undefined && own.some(stemOf))
      phrases.push({ first, behind: at, text: own.join(' ').toLowerCase() })
    first = at
  }
  return phrases
}

export type Phrases = {
  /** Words that the reader takes for one thing, and all between two signs */
  marked: Phrase[]
  clauses: Phrase[]
}

export function phrasesIn(words: string[], likelihoods: number[][]): Phrases {
  const marks = likelihoods.map((each) => each.indexOf(Math.max(...each)))
  let clause = 0
  const clauses = words.map((word) => {
    const isParting = PARTING.has(word.toLowerCase()) || !/[\p{L}\p{N}]/u.test(word)
    if (isParting) clause++
    return isParting ? undefined : clause
  })
  const NONE = MARKS.indexOf('none')
  return {
    marked: runsOf(
      words,
      marks.map((mark) => (mark === NONE ? undefined : mark)),
    ),
    clauses: runsOf(words, clauses),
  }
}
