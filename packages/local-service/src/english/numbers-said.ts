/** Each at the place of its number. */
export const NUMBER_WORDS =
  'zero one two three four five six seven eight nine ten eleven twelve'.split(' ')
const TEENS = 'thirteen fourteen fifteen sixteen seventeen eighteen nineteen'.split(' ')
export const TENS = 'twenty thirty forty fifty sixty seventy eighty ninety'.split(' ')
/** What each word for a number stands for */
export const NUMBERS = new Map([
  ...NUMBER_WORDS.map((word, value): [string, number] => [word, value]),
  ...TEENS.map((word, at): [string, number] => [word, 13 + at]),
  ...TENS.map((word, at): [string, number] => [word, 20 + at * 10]),
])
/** What people say of a score */
const VALUES = new Map([...NUMBERS, ['nil', 0], ['nought', 0]])
const SIZES = new Map([
  ['hundred', 100],
  ['thousand', 1_000],
  ['million', 1_000_000],
])

const isTens = (value: number): boolean => value >= 20 && value < 100 && value % 10 === 0

/** What a number becomes by the next word: "forty" by "one", "nineteen" by "eighty"; nothing where another one begins */
function joined(sum: number, next: number, size?: number): number | undefined {
  const last = sum % 1_000
  if (size === 100) return last > 0 && last < 100 ? sum - last + last * 100 : undefined
  if (size) return sum < size ? sum * size : undefined
  if (isTens(sum % 100) && next > 0 && next < 10) return sum + next
  if (sum % 100 === 0 && sum > 0 && next > 0) return sum + next
  // Years are said in two halves.
  return sum > 10 && sum < 21 && next >= 10 ? sum * 100 + next : undefined
}

const written = (value: number): string => NUMBER_WORDS.slice(0, 10)[value] ?? String(value)

/** Words with their numbers as people write them, however these are said: "four hundred and twelve" is "412", and "3" is "three". */
export function withNumbersWritten(words: string[]): string[] {
  const said: string[] = []
  let sum: number | undefined
  const end = (): void => {
    if (sum !== undefined) said.push(written(sum))
    sum = undefined
  }
  for (const [at, word] of words.entries()) {
    const value = VALUES.get(word)
    const size = SIZES.get(word)
    const isJoint = word === 'and' && sum !== undefined && sum >= 100 && sum % 100 === 0
    if (isJoint && VALUES.has(words[at + 1] ?? '')) continue
    const next: number | undefined =
      sum === undefined ? (value ?? size) : joined(sum, value ?? 0, size)
    if (value === undefined && size === undefined) {
      end()
      said.push(/^\d$/.test(word) ? written(Number(word)) : word)
    } else if (next !== undefined) sum = next
    else {
      end()
      sum = value ?? size
    }
  }
  end()
  return said
}

/** Of 1997, people mostly say "ninety-seven". */
export const isSameNumber = (one: string, other: string): boolean =>
  one === other || (/^(?:1[1-9]|20)\d\d$/.test(one) && /^\d\d$/.test(other) && one.endsWith(other))
