import { isLength, type MarkedPassage, numbersIn, type Reading } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import { ITS_PLACE } from '../clips-wanted/named/sure-changes.ts'
import { placesAbout, placesCalled } from '../named-clips/clips-about.ts'
import { SINGLE } from '../named-clips/clips-grouped.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { wantsOthers } from '../wish.ts'
import { withListed } from './clips-listed.ts'
import { ALL, REST } from './clips-meant.ts'
import type { PresentPlan } from './present.ts'

const WORD = /(?<=(\b(?:the|that) )?)\b[\p{L}'’-]+/giu
export const POINTING = /^(?:it|(?:that|this)(?: one| clip)?)$/i

const clipAt = (place: number, start: number): MarkedPassage => {
  const text = filled(REPLIES.which.name, { number: place + 1 })
  return { mark: 'results', text, start, likelihood: 1, contrary: 0 }
}

/** The clips of which a text names something that no other one tells, the last one named last */
function placesMentioned(text: string, plan: PresentPlan): number[] {
  return [...text.matchAll(WORD)].flatMap(([name, article]) => {
    // "Haha, Lena!" is a name, where a clip is called by it.
    const places = article ? placesAbout(name, plan) : placesCalled(name, plan)
    return places.length === 1 ? places : []
  })
}

/** "They mustn't hear of the ghost, so swap that one": what was named before is what it points at. */
function pointedAt(said: Reading, each: MarkedPassage, plan: PresentPlan): MarkedPassage[] {
  if (each.mark !== 'results' || !POINTING.test(each.text)) return [each]
  // "I need one for the end. That one can be longer"
  const isOfNew = said.passages.some(({ mark, start }) => mark === 'further' && start < each.start)
  if (isOfNew) return []
  const place = placesMentioned(said.text.slice(0, each.start), plan).at(-1)
  return [place === undefined ? each : clipAt(place, each.start)]
}

const SINGLE_ONES = new RegExp(
  // "The single dog one" is a name of its own.
  String.raw`\bthe (?:${SINGLE.source}(?:ones|clips|videos|versions)|(?:originals|singles|individuals))\b`,
  'i',
)

const BEFORE_COUNT = /\b(?:the|these|those|all|both)(?: the)? $/i
const BEHIND_COUNT = /^ of (?:them|these|those)\b/i

/** "Make those two shorter" counts clips, and "two" alone would be the second one. */
function withCountWhole(each: MarkedPassage, text: string): MarkedPassage {
  const isCount = /^\p{L}+$/u.test(each.text) && numbersIn(each.text).length > 0
  if (each.mark !== 'results' || !isCount) return each
  const [before = ''] = BEFORE_COUNT.exec(text.slice(0, each.start)) ?? []
  const [behind = ''] = BEHIND_COUNT.exec(text.slice(each.start + each.text.length)) ?? []
  return { ...each, start: each.start - before.length, text: before + each.text + behind }
}

const THAT_ONE = /\b(?:that|this) one\b/i

/** "They want to show the emus, so that one would have to be wide": it is a clip, though nothing marks it. */
function withPointing(said: Reading): Reading {
  const { text, passages, looks } = said
  const [words] = THAT_ONE.exec(text) ?? []
  const isOfLook = (looks.aspect ?? looks.length) !== undefined || passages.some(isLength)
  if (!words || !isOfLook || !passages.every(isLength)) return said
  const start = text.search(THAT_ONE)
  const pointing = { mark: 'results', text: words, start, likelihood: 1, contrary: 0 } as const
  return {
    ...said,
    passages: [...passages, pointing].toSorted((one, other) => one.start - other.start),
  }
}

/** "I don't need the single ones any more", beside one that was put together of them */
function withSingle(said: Reading, { together = [] }: PresentPlan): Reading {
  const [text] = SINGLE_ONES.exec(said.text) ?? []
  if (!text || together.length === 0) return said
  const start = said.text.search(SINGLE_ONES)
  const name = { mark: 'results', text, start, likelihood: 1, contrary: 0 } as const
  const others = said.passages.filter(
    (each) => each.start >= start + text.length || each.start + each.text.length <= start,
  )
  const passages = [...others, name].toSorted((one, other) => one.start - other.start)
  return { ...said, passages }
}

/** "The story of the man in the pub", where that is what a sentence speaks of */
const SUBJECT =
  /\b(?:the|that) [^.!?;,]+?(?= (?:is|was|has|does|can|could|may|might|should|must|needs?|seems?|drags?|isn|wasn|doesn|won|can|could)\b)/gi

/** "The goat isn't for us. Could you put the van in its place?": what was spoken of before goes for that. */
function withPlaceTaken(said: Reading, plan: PresentPlan): Reading {
  const { text, passages, acts } = said
  const end = text.search(ITS_PLACE)
  const isNew = acts.includes('more') || acts.includes('others')
  if (end < 0 || !isNew || passages.some(({ mark }) => mark === 'results')) return said
  const going = [...text.slice(0, end).matchAll(SUBJECT)].flatMap(({ 0: words, index }) => {
    const places = placesNamed(words, plan)
    return places.length === 1 ? clipAt(places[0]!, index) : []
  })
  return going.length === 0
    ? said
    : { ...said, acts: ['others'], passages: [...going.slice(-1), ...passages] }
}

/** With the clips that a message names by what is told in them, though nothing marks these */
export function withMentioned(read: Reading, plan: PresentPlan): Reading {
  if (plan.present.state !== 'made' || plan.titles.length < 2) return read
  const counted = read.passages.map((each) => withCountWhole(each, read.text))
  const pointing = withPointing(withSingle({ ...read, passages: counted }, plan))
  const said = withPlaceTaken(withListed(pointing, plan, clipAt), plan)
  const passages = said.passages.flatMap((each) => pointedAt(said, each, plan))
  const isFound = passages.some((each, at) => each !== said.passages[at])
  const inDoubt = isFound ? undefined : said.inDoubt
  const isOfRest = ALL.test(said.text) || REST.test(said.text)
  const isKeeping =
    passages.some(({ mark }) => mark === 'kept') && !passages.some(({ mark }) => mark === 'results')
  if (!isKeeping || isOfRest || !wantsOthers(said)) return { ...said, passages, inDoubt }
  // "The sock stays. It's the ghost that has to go"
  const left = passages.reduce(
    (text, { start, text: { length } }) =>
      text.slice(0, start) + ' '.repeat(length) + text.slice(start + length),
    said.text,
  )
  const going = placesMentioned(left, plan).map((at) => clipAt(at, 0))
  return { ...said, passages: [...passages, ...going.slice(-1)] }
}
