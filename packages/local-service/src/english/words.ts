/** Longer endings first: one is taken off at a time. */
const ENDINGS =
  'ations ation ating ments ated ates ment ings ate ing ers ies ied ily er ed es ly s e y'.split(
    ' ',
  )
const SHORTEST_STEM = 3
/** What is longer is no word, and has too many endings to take off. */
const LONGEST_WORD = 60

function shortened(plain: string): string {
  const ending = ENDINGS.find((each) => {
    const stem = plain.slice(0, -each.length)
    const isEnding = plain.endsWith(each) && !(each === 's' && stem.endsWith('s'))
    return isEnding && stem.length >= SHORTEST_STEM && /[aeiouy]/.test(stem)
  })
  // "Running" doubles the last letter of "run".
  return plain.slice(0, plain.length - (ending?.length ?? 0)).replace(/([^aeiou])\1$/, '$1')
}

/** What English forms of one word have in common: "price", "prices" and "pricing" give the same. */
export function stemOf(word: string): string {
  const plain = word.slice(0, LONGEST_WORD).toLowerCase().replaceAll('’', "'").replace(/'s?$/, '')
  const stem = shortened(plain)
  // "Watering" gives "water", which itself looks like a longer form.
  return stem === plain ? stem : stemOf(stem)
}

export const wordsIn = (text: string): string[] =>
  text.match(/[\p{L}\p{N}]+(?:['’][\p{L}]+)?/gu) ?? []

export const listed = (words: string): Set<string> => new Set(words.split(/\s+/))

/** Each at the place of its number. */
export const NUMBER_WORDS =
  'zero one two three four five six seven eight nine ten eleven twelve'.split(' ')

const SMALL =
  listed(`a an the this that these those my your our their his her its some any each every
  i me you we us they them he she it who which what how why of in on at to for from with without by and
  or but not is are was were be been being am do does did has have had can could will would should may
  might just so if as than then there here into onto over under between through during against up down
  out off again still even both all more most very too`)

/** Such words hold others together, and say little themselves. */
export const isSmallWord = (word: string): boolean => SMALL.has(word)

/** Of the words that say something */
export const tellingStemsIn = (text: string): string[] =>
  wordsIn(text)
    .filter((word) => !isSmallWord(word.toLowerCase()))
    .map(stemOf)
