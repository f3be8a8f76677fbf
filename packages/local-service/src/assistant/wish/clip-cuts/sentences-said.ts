import { tellingStemsIn } from '../../../english/words.ts'
import {
  type CutPiece,
  cutPiecesIn,
  isLength,
  type MarkedPassage,
  namesPartOfClip,
  type Reading,
  readingOf,
  tellsWhatStays,
} from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { ALL } from '../clips-spoken-of/clips-meant.ts'
import { EXCEPT } from '../clips-spoken-of/clips-spoken-of.ts'
import { presentOf, type PresentPlan } from '../clips-spoken-of/present.ts'
import { partsSaidIn } from '../clips-wanted/named/parts-said.ts'
import { withShapesNamed } from '../clips-wanted/named/shapes-named.ts'
import { ASPECTS } from '../clips-wanted/there/planned-clips.ts'
import { plannedBy } from '../clips-wanted/there/planned.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import type { NamedClips } from './clip-cuts.ts'
import { clipsCalledOf, namesIn } from './clips-called.ts'
import { withCountedOf } from './counted-of.ts'
import { isSaidIn } from './story-reached.ts'

export type SentencesSaid = {
  /** All of a message, with nothing but names in what speaks of no sentence */
  parts: string[]
  /** Those of them that speak of some */
  orders: string[]
  names: NamedClips
  /** What is to go */
  refused: { start: number; end: number }[]
}

/** "The dog needs to be in the first one", "leave the dog out of the first one" */
const IN_CLIP =
  /\b(?:be|go|come|stay|belong)s? (?:back )?in(?:to)? (?:the|my|our|that|it|there)\b|\b(?:out of|from) (?:the|my|our|that) [^.,;!?]*?\b(?:one|clip|video|version)\b/i

/** "Up to 20 seconds" is no place where a clip ends. */
const withoutLengths = ({ text, passages }: Reading): string =>
  passages
    .filter(isLength)
    .reduce(
      (left, { start, text: { length } }) =>
        left.slice(0, start) + ' '.repeat(length) + left.slice(start + length),
      text,
    )

/** Whether an order speaks of what is said in a clip, and of no length but to tell what is to stay in that */
const isOfSentences = (said: Reading): boolean => {
  const { text, subjects, passages, looks } = said
  return (
    tellsWhatStays(withoutLengths(said)) ||
    ((subjects.includes('cut') ||
      passages.some(({ mark }) => mark === 'leftOut') ||
      // "The one with the part about the dog" is a clip.
      (passages.some(({ mark }) => mark === 'wanted' || mark === 'unwanted') &&
        (namesPartOfClip(text) || IN_CLIP.test(text)))) &&
      !looks.length &&
      !passages.some(isLength) &&
      passages.length > 0)
  )
}

/** "The vertical ones", where all are */
const SEVERAL = /\b(?:the|my|our|these|those) (?:[\p{L}\d]+ )?(?:ones|clips|videos)\b/iu

const AND = /^\W*(?:and|n|plus)?\W*$/i

/** With those that are called by their shape, and "each of the four clips" */
function namesOfClipsIn(said: Reading, earlier: Wish, next: Wish, facts: Facts): NamedClips {
  const there = thereIn(earlier) ?? earlier
  const touched = earlier.isDone ? [] : clipsThat(earlier, 'changed')
  const made = plannedBy(next).flatMap(({ clip, id, shape }) =>
    clip.becomes === 'changed' ? { projectId: id, aspect: ASPECTS[shape] } : [],
  )
  const clips = presentOf(there, facts)
  const called = { ...clipsCalledOf(there, facts), touched, made }
  const passages = withShapesNamed(said.text, said.passages, clips)
  const named = withRows(said.text, namesIn({ ...said, passages }, called, facts))
  const names = withCountedOf(said.text, named, called, facts)
  const all = names.length > 0 ? null : (ALL.exec(said.text) ?? SEVERAL.exec(said.text))
  if (!all) return names
  return [{ start: all.index, end: all.index + all[0].length, projectIds: called.ids }]
}

/** Clips that are named in a row, "the dog and the cat", are meant together. */
const withRows = (text: string, names: NamedClips): NamedClips =>
  names.reduce<NamedClips>((all, name) => {
    const last = all.at(-1)
    if (!last || !AND.test(text.slice(last.end, name.start))) return [...all, name]
    const projectIds = [...new Set([...last.projectIds, ...name.projectIds])]
    const aspect = last.aspect === name.aspect ? last.aspect : undefined
    return [...all.slice(0, -1), { ...last, end: name.end, projectIds, aspect }]
  }, [])

/** "Make it square, and nobody needs the heater" is one order, of which half speaks of a sentence. */
const clausesOf = ({ text }: Reading, { present }: PresentPlan): Reading[] =>
  text.split(/(?<=, )(?=(?:and|but)\b)/).map((clause) => readingOf(clause, present))

/** Whether an order takes out one of these clips, which tells what it wants gone, and no sentence of any other */
const takesOut = ({ text, passages }: Reading, gone: string[], facts: Facts): boolean =>
  !namesPartOfClip(text) &&
  passages.some(
    ({ mark, text: words }) =>
      mark === 'unwanted' && gone.some((id) => isSaidIn(facts.spokenNear(id) ?? [], { words })),
  )

/** "Pigeon out", where all that it names goes */
const isOnlyOfGone = ({ text, passages }: Reading, gone: string[], facts: Facts): boolean => {
  const names = passages.filter((each) => !isLength(each))
  const isGone = ({ text: words }: MarkedPassage): boolean =>
    gone.some((id) => isSaidIn(facts.spokenNear(id) ?? [], { words }))
  return (
    !namesPartOfClip(text) &&
    names.length > 0 &&
    names.every((each) => each.mark === 'results' && isGone(each))
  )
}

/**
 * "The ring one also wide, both without the sign", "the sign has to go from the wide one": whether something is to go
 * that is said in the clip that was named last, or in one that a plan changes
 */
function takesOutSaid(
  { text }: Reading,
  pieces: CutPiece[],
  names: NamedClips,
  { called, changed, gone }: Record<'called' | 'changed' | 'gone', string[]>,
  facts: Facts,
): boolean {
  const isName = (stems: string[]): boolean =>
    called.some((each) => stems.every((stem) => tellingStemsIn(each).includes(stem)))
  return pieces.some((piece) => {
    const name = names.findLast(({ start }) => start < piece.end)
    const stems = tellingStemsIn(piece.words)
    // "All of them shorter, but not the goat"
    const isExcepted = EXCEPT.test(text.slice(0, text.indexOf(piece.words)))
    const isOut =
      piece.wants === 'out' && !piece.isNew && stems.length > 0 && !isName(stems) && !isExcepted
    const ids = name?.projectIds ?? (IN_CLIP.test(text) ? changed : [])
    const isSaid = (id: string): boolean =>
      !gone.includes(id) && isSaidIn(facts.spokenNear(id) ?? [], piece)
    return isOut && ids.some(isSaid)
  })
}

/**
 * What a message says of sentences, each where it stands in it, and nothing else but the names of clips. What takes
 * out clips says nothing of any sentence.
 */
export function sentencesSaidIn(
  said: Reading,
  earlier: Wish,
  next: Wish,
  facts: Facts,
): SentencesSaid {
  const { text, passages } = said
  const there = thereIn(earlier) ?? earlier
  const names = namesOfClipsIn(said, earlier, next, facts)
  const out = earlier.isDone ? [] : clipsThat(earlier, 'replaced')
  const gone = clipsThat(next, 'replaced').filter((id) => !out.includes(id))
  const unnamed = gone.filter((id) => names.every(({ projectIds }) => !projectIds.includes(id)))
  const clips = presentOf(there, facts)
  const changed = earlier.isDone ? [] : clipsThat(earlier, 'changed')
  const known = { called: [...clips.titles, ...(clips.topics ?? [])], changed, gone }
  const pieces = cutPiecesIn(text, [], names)
  const isNamed = (at: number): boolean => names.some(({ start, end }) => at >= start && at < end)
  const orders: string[] = []
  const refused: { start: number; end: number }[] = []
  let end = 0
  const left = partsSaidIn(said, passages, clips)
    .flatMap(({ read }) => (read.looks.aspect ? clausesOf(read, clips) : read))
    .map((read) => {
      const start = end
      // A part is read without the space around it.
      end = text.indexOf(read.text, start) + read.text.length
      const part = text.slice(start, end)
      const own = pieces.filter((piece) => piece.start >= start && piece.start < end)
      const isSaid = isOfSentences(read) || takesOutSaid(read, own, names, known, facts)
      const isOfClips = isOnlyOfGone(read, gone, facts) || takesOut(read, unnamed, facts)
      if (isSaid && !isOfClips) {
        orders.push(part)
        for (const { mark, start: at, text: words } of read.passages)
          if (mark === 'unwanted')
            refused.push({
              start: end - read.text.length + at,
              end: end - read.text.length + at + words.length,
            })
        return part
      }
      // What comes next is a sentence of its own.
      return part
        .replaceAll(/[^]/g, (letter, at: number) => (isNamed(start + at) ? letter : ' '))
        .replace(/ {2}$/, '; ')
    })
  return { parts: left, orders, names, refused }
}
