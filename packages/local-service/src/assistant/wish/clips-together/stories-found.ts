import type { Part } from '../../../choosing/index.ts'
import { countNamed, firstOrderOf, likeOf, namesHeld } from '../../../requests/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import { GUESSED, LIKELY } from '../../../runs/film/likeness.ts'
import { isJoined } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'
import { isOfSeveral } from '../named-clips/clips-about.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { orderTold } from '../sequence/order-told.ts'
import { type Joinable, storiesCalled, toldOfName } from './joinable-clips.ts'
import { doShowSame } from './put-together.ts'
import type { StoryName } from './stories-ordered.ts'

type Known = Pick<Joinable, 'joins' | 'names'>

/** Of stories that tell as much of a name, the one that says it is meant. */
const WORTH_OF_WORDS = 0.1

/** "The oven bit" tells of the oven. */
const PIECE = / (?:bits?|scenes?|stuff|story|part)$/i

/** How much each story tells of a name; where nobody knows what it means, one that says all of it surely does */
function worthsOf(name: string, stories: Part[], facts: Facts): number[] {
  const bare = name.replace(PIECE, '')
  const told = toldOfName(bare, stories, facts)
  const stems = tellingIn(bare)
  return stories.map((story, at) => {
    const said = new Set(tellingIn(facts.saidWithin(story)))
    const isSaid = stems.length > 0 && stems.every((stem) => said.has(stem))
    const worth = told.length > 0 ? WORTH_OF_WORDS : LIKELY.first
    return (told[at] ?? 0) + (isSaid ? worth : 0)
  })
}

export const isShownIn = ({ parts }: JoinedClip, story: Part): boolean =>
  !isJoined(parts) && doShowSame(parts, [story])

/** A clip that shows a story, or else the story itself */
const joinOf = (story: Part, { joins }: Known, facts: Facts): JoinedClip =>
  joins.find((each) => isShownIn(each, story)) ?? {
    title: facts.titleWithin(story),
    parts: [story],
    sought: 1,
  }

/** The only story that is called so */
function storyCalled(name: string, stories: Part[], facts: Facts): Part | undefined {
  const stems = tellingIn(name.replace(PIECE, ''))
  if (stems.length === 0) return undefined
  const [story, other] = stories.filter((each) => {
    const title = tellingIn(facts.titleWithin(each))
    return stems.every((stem) => title.includes(stem))
  })
  return other ? undefined : story
}

/** The story that is called by a name, or else tells the most of it; nothing where none surely does */
export function storyNamed(name: string, facts: Facts): Part | undefined {
  const stories = facts.storiesTold()
  const called = storyCalled(name, stories, facts)
  if (called) return called
  const worths = worthsOf(name, stories, facts)
  const most = Math.max(...worths)
  return most >= LIKELY.first ? stories[worths.indexOf(most)] : undefined
}

/** "The october clip", "number 2", but not "the october story" */
const CALLED = /\b(?:clips?|ones?|videos?|number|first|second|third|last)\b|\d/i

/** What a name means: a clip that there is, or a story that none shows */
export function joinNamed({ text }: StoryName, known: Known, facts: Facts): JoinedClip | undefined {
  const [place, other] = placesNamed(text, known.names)
  const clip = other === undefined && place !== undefined ? known.joins[place] : undefined
  if (clip && CALLED.test(text)) return clip
  const story = storyNamed(text, facts)
  return story ? joinOf(story, known, facts) : clip
}

/** Whether they show the same, or are still to be found by the same name */
export const isSame = (one: JoinedClip, other: JoinedClip): boolean =>
  one === other ||
  (one.parts.length === 0
    ? one.title === other.title
    : one.parts.some((part) => isShownIn(other, part)))

/** Each clip or story once */
export const eachOnce = (joins: JoinedClip[]): JoinedClip[] =>
  joins.filter((join, at) => joins.findIndex((each) => isSame(join, each)) === at)

/** A story among several takes about so long. */
const PART_MS = 12_000
const MINUTE = 60_000
const within = (least: number, count: number, most: number): number =>
  Math.min(most, Math.max(least, Math.round(count)))

/** How many stories a text counts: "the three best jokes" */
const countTold = (text: string): number =>
  Math.max(
    1,
    ...firstOrderOf(text).said.passages.flatMap(({ mark, text: words }) =>
      mark === 'count' ? (countNamed(words) ?? []) : [],
    ),
  )

/** How many stories somebody wants who names none, or only their kind */
function countIn(text: string, { videoMs }: Facts): number {
  const told = countTold(text)
  if (told > 1) return told
  const { length } = firstOrderOf(text)
  return length ? within(2, length.bestMs / PART_MS, 8) : within(3, videoMs / MINUTE, 5)
}

/** "Her travel tips": nobody who gives a tip calls it one, so what comes closest to either is meant. */
function storiesOfKind(name: string, text: string, facts: Facts): Part[] {
  const stories = facts.storiesTold()
  const kind = namesHeld(name) ? (name.split(' ').at(-1) ?? name) : name
  const [ofName, ofKind] = [name, kind].map((each) => worthsOf(each, stories, facts))
  const worths = stories.map((_, at) => ofName![at]! + ofKind![at]!)
  const likely = Math.max(LIKELY.first, Math.max(...worths) * GUESSED * GUESSED)
  const least = countTold(text) > 1 ? LIKELY.further : likely
  return [...stories.keys()]
    .filter((at) => worths[at]! >= least)
    .toSorted((one, other) => worths[other]! - worths[one]!)
    .slice(0, countIn(text, facts))
    .toSorted((one, other) => one - other)
    .map((at) => stories[at]!)
}

/** One that has still to be looked for by its name */
export const unknownStory = ({ text }: StoryName): JoinedClip => ({
  title: text,
  parts: [],
  sought: 1,
})

/** What a clip shows that is put together of all these, or of the strongest stories where nothing is named */
export function joinsNamed(
  text: string,
  names: StoryName[],
  known: Known,
  facts: Facts,
): JoinedClip[] {
  const [first, ...others] = names
  const count = countIn(text, facts)
  // "Three love stories or touching moments"
  const areKinds = others.length > 0 && names.every((name) => isOfSeveral(name.text))
  if (areKinds && countTold(text) >= names.length)
    return names.map(({ text: title }, at) => ({
      title,
      parts: [],
      sought: Math.floor((count + names.length - 1 - at) / names.length),
    }))
  if (others.length > 0) {
    const joins = names.map((name) => joinNamed(name, known, facts) ?? unknownStory(name))
    const usual = eachOnce(joins).map((join) => joins.indexOf(join))
    const called = storiesCalled(
      joins,
      facts,
      names.map((name) => name.text),
    )
    // "One clip out of the storm and the dog" leaves out none of these.
    const said = text.replaceAll(/\bout(?= of\b)/gi, '   ')
    const places = orderTold(said, { names: called, usual }) ?? usual
    return places.map((at) => joins[at]!)
  }
  if (!first) return [{ title: '', parts: [], sought: count }]
  if (likeOf(first.text)) return [{ title: first.text, parts: [], sought: count }]
  const isKind = isOfSeveral(first.text) || namesHeld(first.text) || countTold(text) > 1
  if (!isKind) return []
  const stories = storiesOfKind(first.text, text, facts)
  if (stories.length > 1) return stories.map((story) => joinOf(story, known, facts))
  // A single one is a clip like any other, unless somebody has counted several.
  const isOpen = facts.storiesTold().length === 0 || countTold(text) > 1
  return isOpen ? [{ title: first.text, parts: [], sought: count }] : []
}
