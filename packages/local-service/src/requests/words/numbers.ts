import { NUMBER_WORDS, NUMBERS, TENS } from '../../english/numbers-said.ts'

const ONES = NUMBER_WORDS.slice(1, 10).join('|')
const IN_WORDS = new RegExp(
  String.raw`\b(?:(${TENS.join('|')})[ -]?(${ONES})|${[...NUMBERS.keys()].join('|')})\b`,
  'g',
)

/** "A couple more", "the last pair", but not "the old couple" and "a couple who sing" */
const PAIR = String.raw`\b(?:an? )?(?:couple|pair) of\b|\ban? (?:couple|pair)\b(?! (?:who|whose|that|called)\b)|(?<=\b(?:another|next|last|first|other) )(?:couple|pair)\b|\b(?:couple|pair)(?= (?:more|clips|videos|vids|others)\b)`

const AMOUNTS: [RegExp, string][] = [
  [/\bhalf (?:a )?dozen\b/g, '6'],
  [/\b(?:an? )?(?:even )?dozen\b/g, '12'],
  [new RegExp(PAIR, 'g'), '2'],
  [/\b(?:an? )?few\b/g, '3'],
  [/\b(?:an? )?handful(?: of)?\b/g, '5'],
  [/\b(?:an? )?hundred\b/g, '100'],
]

/** "Twenty-five to thirty" with its numbers in digits, in small letters. */
export const inDigits = (text: string): string =>
  AMOUNTS.reduce(
    (said, [words, digits]) => said.replace(words, digits),
    text.toLowerCase().replaceAll('’', "'"),
  ).replaceAll(IN_WORDS, (word, tens?: string, ones?: string) =>
    String(tens && ones ? NUMBERS.get(tens)! + NUMBERS.get(ones)! : NUMBERS.get(word)),
  )

export const numbersIn = (text: string): number[] =>
  (inDigits(text).match(/\d+(?:\.\d+)?/g) ?? []).map(Number)

export const ORDINALS =
  'first second third fourth fifth sixth seventh eighth ninth tenth eleventh twelfth'.split(' ')
