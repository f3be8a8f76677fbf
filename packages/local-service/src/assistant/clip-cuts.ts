import { quoteOf } from '@kavrix/speech/sentences'

import { type ClipSentence, lengthOf, partsShowing } from '../choosing/index.ts'
import { wordsIn } from '../english/words.ts'
import { type ClipEdge, clipEdgesIn, countNamed, LONGEST_CLIP_MS } from '../requests/index.ts'
import type { PlannedClip } from '../runs/brief.ts'
import { presentOf } from './later-message/present.ts'
import { placesNamed } from './named-clips.ts'
import { filled, REPLIES } from './replies.ts'
import { changesPlan, type Facts, formOf, type Latest, type Wish } from './wish.ts'

/** Where a clip is to begin and end, and what is said in it that wasn't before */
export type ClipCut = { projectId: string; cut: NonNullable<PlannedClip['cut']>; added: string }

/** Fewer words in a row are said everywhere, unless only one sentence has them. */
const FEWEST_QUOTED = 3
const MOST_OF_QUOTE = 1 / 2

const plainWordsIn = (text: string): string[] =>
  wordsIn(text.toLowerCase()).map((word) => word.replace(/['’]/g, ''))

/** The most words of a quote that a sentence says in a row */
function quotedIn(quote: string[], sentence: string[]): number {
  let most = 0
  for (const from of quote.keys()) {
    for (const at of sentence.keys()) {
      let count = 0
      while (quote[from + count] !== undefined && quote[from + count] === sentence[at + count])
        count++
      most = Math.max(most, count)
    }
  }
  return most
}

/** The sentence that somebody quotes: "start at I didn't do that once" */
function placeQuoted(words: string, sentences: ClipSentence[]): number | undefined {
  const quote = plainWordsIn(words)
  const runs = sentences.map(({ text }) => quotedIn(quote, plainWordsIn(text)))
  const most = Math.max(...runs)
  const isOfOne = most > 1 && most === quote.length && runs.indexOf(most) === runs.lastIndexOf(most)
  const isQuoted = most >= FEWEST_QUOTED && most >= quote.length * MOST_OF_QUOTE
  return isQuoted || isOfOne ? runs.indexOf(most) : undefined
}

const between = (from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, to - from) }, (_, at) => from + at)

/** What is shown once a clip has one more of the edges that somebody wants; nothing where nobody says that. */
function shownWith(
  shown: number[],
  { at, words, sentences: count }: ClipEdge,
  all: ClipSentence[],
  find: (words: string) => number | undefined,
): number[] | undefined {
  const [first, last] = [shown[0]!, shown.at(-1)!]
  const openingOf = (place: number): number =>
    Math.max(
      0,
      all.findLastIndex(({ isOpening }, each) => isOpening && each <= place),
    )
  const closingOf = (place: number): number => {
    const next = all.findIndex(({ isOpening }, each) => isOpening && each > place)
    return (next === -1 ? all.length : next) - 1
  }
  // What was left out comes back as far as it lies between an edge and what is shown next to it.
  const next = (place: number): number => shown.find((each) => each >= place) ?? last + 1
  const before = (place: number): number => shown.findLast((each) => each <= place) ?? first - 1
  const reaching = (from: number, to: number): number[] => [
    ...between(from, next(from)),
    ...shown.filter((each) => each >= from && each <= to),
    ...between(before(to) + 1, to + 1),
  ]
  if (count) {
    if (count < 0) return at === 'start' ? shown.slice(-count) : shown.slice(0, count)
    return at === 'start'
      ? reaching(Math.max(0, first - count), last)
      : reaching(first, Math.min(all.length - 1, last + count))
  }
  const place = words === undefined ? undefined : find(words)
  if (words !== undefined && place === undefined) return undefined
  switch (at) {
    case 'start':
      return reaching(place ?? openingOf(first), last)
    case 'end':
      return reaching(first, place ?? closingOf(last))
    case 'only':
      return shown.filter((each) => each >= openingOf(place!) && each <= closingOf(place!))
    case 'within':
      if (place! < first || place! > last)
        return reaching(Math.min(first, place!), Math.max(last, place!))
      return [...new Set([...shown, place!])].toSorted((one, other) => one - other)
  }
}

/** The clip that a message speaks of, without a name the one that was spoken of last, and others that it may mean */
function clipsMeant(
  there: Wish,
  { said }: Latest,
  edges: ClipEdge[],
  facts: Facts,
): { own?: string; others: string[] } {
  const { projectIds } = there.results!
  const clips = presentOf(there, facts)
  // "The sentence where she says yes" is no clip.
  const isSaidThere = (text: string): boolean =>
    edges.some(({ words }) => words && (text.includes(words) || words.includes(text)))
  const names = said.passages.filter(({ mark, text }) => mark === 'results' && !isSaidThere(text))
  const named = [...new Set(names.flatMap(({ text }) => placesNamed(text, clips)))]
  const [place, ...further] =
    names.length > 0
      ? named
      : ([clips.spokenOf ?? [], clips.newest, [...projectIds.keys()]].find(
          ({ length }) => length === 1,
        ) ?? [])
  const own = further.length === 0 ? projectIds[place ?? NaN] : undefined
  return { own, others: names.length > 0 ? [] : projectIds.filter((id) => id !== own) }
}

function cutOf(
  projectId: string,
  edges: ClipEdge[],
  isSpokenOf: boolean,
  facts: Facts,
): ClipCut | undefined {
  const { sentences, likeliest } = facts.spokenNear(projectId) ?? { sentences: [] }
  const before = [...sentences.keys()].filter((at) => sentences[at]!.isShown)
  if (before.length === 0) return undefined
  const find = (words: string): number | undefined => {
    const quoted = placeQuoted(words, sentences)
    if (isSpokenOf) return quoted ?? likeliest!(words)
    // Whatever is said in another story belongs to another clip.
    return quoted !== undefined && before.includes(quoted) ? quoted : undefined
  }
  const after = edges.reduce(
    (shown, edge) => shownWith(shown, edge, sentences, find) ?? shown,
    before,
  )
  const parts = partsShowing(sentences, after)
  const lengthMs = parts.reduce((sum, part) => sum + lengthOf(part), 0)
  const isSame = after.length === before.length && after.every((at) => before.includes(at))
  if (after.length === 0 || isSame || lengthMs > LONGEST_CLIP_MS) return undefined
  const [from, to] = [after[0]!, after.at(-1)!].map((at) => quoteOf(sentences[at]!.text))
  const told = filled(REPLIES.those[after.length > 1 ? 'cut' : 'cutToOne'], { from, to })
  const added = after.filter((at) => !before.includes(at)).map((at) => sentences[at]!.text)
  return { projectId, cut: { parts, told }, added: added.join(' ') }
}

/**
 * What a message makes of where a finished clip begins and ends, by the sentences that are said in it or
 * near it; nothing where it wants anything else, or nobody says there what it names.
 */
export function clipCutIn(there: Wish, latest: Latest, facts: Facts): ClipCut | undefined {
  const { acts, passages } = latest.said
  const clipCount = there.results?.projectIds.length ?? 0
  // "I want both parts in one clip"
  const isNew = passages.some(
    ({ mark, text }) =>
      mark === 'further' || (mark === 'count' && (countNamed(text) ?? Infinity) > clipCount),
  )
  const isWanted = changesPlan(acts) || acts.includes('tool')
  if (!there.results || formOf(there) !== 'clips' || isNew || !isWanted) return undefined
  const edges = clipEdgesIn(latest.said)
  const isNamed = edges.some(({ words }) => words)
  // "One more, until she falls in", but "it's missing the last sentence, add that"
  if (edges.length === 0 || (acts.includes('more') && isNamed)) return undefined
  const { own, others } = clipsMeant(there, latest, edges, facts)
  const cut = own ? cutOf(own, edges, true, facts) : undefined
  if (cut || !isNamed) return cut
  // Words that only one other clip says mean that one.
  const found = others.flatMap((id) => cutOf(id, edges, false, facts) ?? [])
  return found.length === 1 ? found[0] : undefined
}
