import { AMOUNT, NUMBER_WORDS } from '../../english/words.ts'

const TEENS = 'thirteen fourteen fifteen sixteen seventeen eighteen nineteen'.split(' ')
const TENS = 'twenty thirty forty fifty sixty seventy eighty ninety'.split(' ')
const VALUES = new Map([
  ...NUMBER_WORDS.map((word, value): [string, number] => [word, value]),
  ...TEENS.map((word, at): [string, number] => [word, 13 + at]),
  ...TENS.map((word, at): [string, number] => [word, 20 + at * 10]),
])

const ONES = NUMBER_WORDS.slice(1, 10).join('|')
const IN_WORDS = new RegExp(
  String.raw`\b(?:(${TENS.join('|')})[ -]?(${ONES})|${[...VALUES.keys()].join('|')})\b`,
  'g',
)

/** "Thirty", "forty-five" */
export const IN_LETTERS = String.raw`(?:${TENS.join('|')})(?:[ -](?:${ONES}))?|${[...VALUES.keys()].join('|')}`

export const AMOUNT_OR_NONE = `(?:zero|${AMOUNT})`

const AMOUNTS: [RegExp, string][] = [
  [/\bhalf (?:a )?dozen\b/g, '6'],
  [/\b(?:an? )?(?:even )?dozen\b/g, '12'],
  [/\b(?:an? )?(?:couple|pair)(?: of)?\b/g, '2'],
  [/\b(?:an? )?few\b/g, '3'],
  [/\b(?:an? )?hundred\b/g, '100'],
]

/** "Twenty-five to thirty" with its numbers in digits, in small letters. */
export const inDigits = (text: string): string =>
  AMOUNTS.reduce(
    (said, [words, digits]) => said.replace(words, digits),
    text.toLowerCase().replaceAll('’', "'"),
  ).replaceAll(IN_WORDS, (word, tens?: string, ones?: string) =>
    String(tens && ones ? VALUES.get(tens)! + VALUES.get(ones)! : VALUES.get(word)),
  )

export const numbersIn = (text: string): number[] =>
  (inDigits(text).match(/\d+(?:\.\d+)?/g) ?? []).map(Number)

export const ORDINALS =
  'first second third fourth fifth sixth seventh eighth ninth tenth eleventh twelfth'.split(' ')
