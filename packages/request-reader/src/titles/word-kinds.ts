import { readFileSync } from 'node:fs'

import type { SaidWord, Sentence } from './sentence.ts'

/** So many words of a kind are few. */
const FEW = 3

type Kinds = Record<string, string>

const readKinds = (): [string, Set<string>][] =>
  Object.entries(
    JSON.parse(
      readFileSync(new URL('../../model/word-kinds.json', import.meta.url), 'utf8'),
    ) as Kinds,
  ).map(([kind, words]) => [kind, new Set(words.split(' '))])

let known: [string, Set<string>][] | undefined

function kindsOf({ bare }: SaidWord): number[] {
  known ??= readKinds()
  const word = bare.toLowerCase().replaceAll('’', "'")
  const stem = word.split("'")[0]!
  return known.map(([, words]) => Number(words.has(word) || words.has(stem)))
}

/** Of which kinds the words of a sentence are, and how many there are of each kind up to each word */
export type SentenceKinds = { words: number[][]; upTo: number[][] }

export function kindsIn({ words }: Sentence): SentenceKinds {
  const kinds = words.map(kindsOf)
  const upTo = [(known ??= readKinds()).map(() => 0)]
  for (const own of kinds) upTo.push(own.map((is, kind) => is + upTo.at(-1)![kind]!))
  return { words: kinds, upTo }
}

/** The word before a stretch, its first and its last one, the one behind it, and how many are in it */
export function toldOfKinds(
  { words, upTo }: SentenceKinds,
  sentence: Sentence,
  [first, behind]: [number, number],
): number[] {
  const none = upTo[0]!
  const isMarked = (at: number): boolean => sentence.words[at]?.isMarked ?? true
  const telling = known!.findIndex(([kind]) => kind === 'telling')
  return [
    ...(isMarked(first - 1) ? none : words[first - 1]!),
    ...words[first]!,
    ...words[behind - 1]!,
    ...(isMarked(behind - 1) || behind === words.length ? none : words[behind]!),
    ...upTo[behind]!.map((count, kind) => (count - upTo[first]![kind]!) / FEW),
    upTo.at(-1)![telling]! / FEW,
  ]
}
