import {
  clockOf,
  countNamed,
  type GivenPart,
  type MarkedPassage,
  type OwnClip,
  placesLineOf,
  placesNamed as partsNamed,
  type PlanLine,
  type Reading,
  topicOfPlace,
  topicPhraseOf,
} from '../../requests/index.ts'
import { isAnyone, placesAbout, placesNamed } from '../message/named-clips.ts'
import type { PresentPlan } from '../message/present.ts'
import { namesDropping } from './clip-count.ts'
import { namesJoining } from './joining-words.ts'
import { shareLineOf } from './topic-shares.ts'

/** A plan whose clips are these, one by one, in the place of those that it had */
export function linesOfClips(clips: OwnClip[], before: OwnClip[]): PlanLine[] {
  const [places, gone] = [clips, before].map((all) =>
    all.flatMap(({ place, sequels = [] }) => (place ? [place, ...sequels] : [])),
  )
  if (clips.every(({ place }) => place))
    return [
      ['About', 'anything'],
      ['From', placesLineOf(places!)],
    ]
  const phrases = clips.flatMap(
    ({ place, phrase }) => (place && topicOfPlace(place)) ?? phrase ?? [],
  )
  const name = phrases.length < clips.length ? 'Some about' : 'Clips about'
  return [
    ['About', 'anything'],
    ...gone!.map(({ phrase }): PlanLine => ['Ending', phrase]),
    ...[...Map.groupBy(phrases, (phrase) => phrase)].map(([phrase, all]) =>
      shareLineOf(name, { phrase, count: all.length }),
    ),
  ]
}

function withGiven(clips: OwnClip[], given: GivenPart[]): OwnClip[] {
  return clips.map((clip, at) => {
    const part = given.find(({ place }) => place === at)
    if (!part) return clip
    const { film, name } = clip.place ?? {}
    const told = `${clockOf(part.startMs)} to ${clockOf(part.endMs)}`
    const [place] = partsNamed(film ? `${told} of ${film}` : told, false)
    return { place: place && name ? { ...place, name } : place }
  })
}

const ONLY = /\b(?:only|just|keep|nothing but)\b/i
/** "I need 1 and 3", but not "the first is fine" */
const CHOOSING = /\b(?:need|want|take|use|choose)\b/i
const OUT = /\b(?:not|no|without|forget|skip|except|minus)\b|n['’]t\b/i
const NAMING = new Set<MarkedPassage['mark']>(['results', 'kept', 'unwanted', 'leftOut', 'from'])

/**
 * Those that a plan has after a message which names some: "only the first", "not the second one", "the last
 * one about the goose". Nothing where it says anything else.
 */
function clipsNamedIn({ text, passages, looks, ofSome }: Reading, plan: PresentPlan) {
  const { own } = plan
  const isCalled = ({ mark, text: words }: MarkedPassage): boolean =>
    mark === 'wanted' && ONLY.test(text) && placesAbout(words, plan).length > 0
  const named = passages.filter(
    (each) => isCalled(each) || (each.mark !== 'wanted' && !isAnyone(each.text)),
  )
  const places =
    passages.length > 0
      ? named.map((each) =>
          NAMING.has(each.mark) || isCalled(each) ? placesNamed(each.text, plan) : [],
        )
      : [placesAbout(text, plan)]
  const isOfLook = ofSome ?? looks.aspect ?? looks.length ?? looks.level
  if (places.length === 0 || places.some(({ length }) => length === 0) || isOfLook) return undefined
  const [wanted, other] = passages.filter(
    (each) => each.mark === 'wanted' && !isCalled(each) && !isAnyone(each.text),
  )
  const [place, further] = places.flat()
  if (wanted) {
    const phrase = topicPhraseOf(wanted.text)
    return (other ?? further) ? undefined : own.with(place!, { phrase })
  }
  // Whoever was asked which ones are to go only names them.
  const isChosen = CHOOSING.test(text) && named.every(({ mark }) => mark === 'kept')
  const isStaying = ONLY.test(text) || isChosen
  const isAsked = own.length > (plan.present.count ?? 0) && !isStaying
  const isOut = OUT.test(text) || namesDropping(text) || isAsked
  const left = own.filter((_, at) => places.flat().includes(at) !== isOut)
  return (isOut || isStaying) && left.length > 0 ? left : undefined
}

/** The number that a message tells of parts, and nothing else: "one clip" and "all together" have all of them in it. */
function countIn({ text, passages }: Reading, { own }: PresentPlan): number | undefined {
  if (passages.length === 0) return namesJoining(text) ? 1 : undefined
  const isCounted =
    own.every(({ place }) => place) && passages.every(({ mark }) => mark === 'count')
  return isCounted ? countNamed(passages.at(-1)!.text, own.length) : undefined
}

/** What becomes of a plan whose clips each show something of their own, where a message speaks of single ones. */
export function ownClipsAfter(said: Reading, plan: PresentPlan) {
  const { own } = plan
  if (said.given) {
    const clips = withGiven(own, said.given)
    return { lines: linesOfClips(clips, own), count: clips.length }
  }
  if (own.length < 2 || !own.every(({ place, phrase }) => place ?? phrase)) return undefined
  const count = countIn(said, plan)
  if (count && count > own.length) {
    const others = Array.from({ length: count - own.length }, (): OwnClip => ({}))
    return { lines: linesOfClips([...own, ...others], own), count }
  }
  if (count) return { lines: [], count }
  const left = clipsNamedIn(said, plan)
  return left && { lines: linesOfClips(left, own), count: left.length }
}
