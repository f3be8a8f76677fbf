import type { Outcome, StoryAfter } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import {
  countedBeside,
  isLength,
  namesShapesApart,
  namesWhole,
  type Reading,
  SHAPE,
  shapeIn,
  shapeOfPlace,
  shapesOfEachIn,
} from '../../../../requests/index.ts'
import { ALL, REST } from '../../clips-spoken-of/clips-meant.ts'
import { EXCEPT } from '../../clips-spoken-of/clips-spoken-of.ts'
import type { Facts } from '../../facts.ts'
import { placesOfSome } from '../../measures/own-looks.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import { placesAbout, placesInTurn } from '../../named-clips/clips-about.ts'
import { placesMentioned } from '../../named-clips/clips-mentioned.ts'
import { placesNamed } from '../../named-clips/named-clips.ts'
import type { Wish } from '../../wish.ts'
import { BESIDE } from '../named/sure-changes.ts'
import { type Entry, hasFurtherShapes, newInShapes } from '../there/planned-clips.ts'
import { isTold, toldMsOf } from '../there/planned.ts'
import type { Story } from '../there/stories-known.ts'
import { lastingAfter } from './changes-wanted.ts'
import { versionsIn } from './look-of-plan.ts'
import { shapesListed } from './shapes-listed.ts'
import { toldInLength } from './told-in-length.ts'

/** Whether somebody says how long clips are to be, or that they are to be longer or shorter */
const tellsLength = ({ looks, passages, ofSome = [] }: Reading): boolean =>
  looks.length !== undefined || passages.some(isLength) || ofSome.some(tellsLength)

/** "Use the whole story", "no, all of it" */
const wantsAll = ({ text }: Reading): boolean =>
  namesWhole(text) || /\b(?:everything|all of it)\b/i.test(text)

const isOfEachOwn = (text: string): boolean => namesShapesApart(text) && !BESIDE.test(text)

/** "The dog in landscape, and the blackout in portrait": a list gives each story a shape of its own. */
const isOneOfEach = ({ stories, added }: Outcome, said: Reading[]): boolean =>
  stories.filter(({ shapes }) => shapes.length > 0).length + added > 1 &&
  said.some(({ text, ofSome = [] }) => ofSome.length > 1 || isOfEachOwn(text))

/**
 * Which stories are to be shown, each in the shapes and the length that it is planned in: what a message says of
 * these, its words tell.
 */
export const asLooking = (after: Outcome, stories: Story[], said: Reading[]): Outcome => ({
  ...after,
  stories: after.stories.map((story, at): StoryAfter => {
    const { planned, isPlannedCut } = stories[at]!.known
    const ofOne = planned.length > 0 ? planned : story.shapes.slice(0, 1)
    const isInSeveral = hasFurtherShapes(story, stories[at]!) && !isOneOfEach(after, said)
    const shapes = isInSeveral ? story.shapes : ofOne
    const isSame = story.extent === 'same' && !said.some(wantsAll)
    const isSaid = isSame || (story.extent !== 'cut' && said.some(tellsLength))
    const extent = isPlannedCut ? 'planned' : 'same'
    return {
      shapes: story.shapes.length > 0 ? shapes : [],
      extent: isSaid ? extent : story.extent,
    }
  }),
})

/** A clip that is to be there, once for each shape that somebody wants of it */
type Versions = Entry[]

const namesOf = (clips: Versions[], facts: Facts): NamedClips => {
  const told = clips.map(([first]) => first!.told)
  return {
    titles: told.map((each) => each?.title ?? ''),
    topics: told.map((each) => each?.topics?.join(', ') ?? ''),
    said: () => told.map((each) => (each && isTold(each) ? facts.saidWithin(each) : '')),
  }
}

/** What a message says of some clips, by their places */
type Part = { read: Reading; places: number[]; isBeside: boolean }

/** All up to the end of a sentence */
const SENTENCE = /^[^.!?]*/
const CLAUSES = /[.!?;:,()]+\s+|\s+(?:and|but|while)\s+/i
/** "The blue honey one", where a clause goes on "in square" */
const NAMED_BEFORE = new RegExp(
  String.raw`^(?:(?:and|but|only|just|one|about|of|with) )*(?:the|my|our|his|her|their) .*?(?= (?:as|in|is|be|should|can|also|to|for|${SHAPE})\b)`,
  'i',
)
/** But not "make it a wide one" */
const FURTHER =
  /^(?!.*\b(?:it|them|they|these|those|all|both|each|every\w*)\b).*\b(?:an?|one|another|extra|second) (?:[\w:]+ ){1,2}(?:one|version|copy)\b/i

function partsOf(
  read: Reading,
  clips: NamedClips,
  /** Whether a clip was planned before */
  isKnown: (place: number) => boolean,
): Part[] {
  const isBeside = (text: string): boolean => BESIDE.test(SENTENCE.exec(text)![0])
  const parts: Part[] = []
  const only = clips.titles.length === 1 ? [0] : []
  const taken = (): number[] => parts.flatMap(({ places }) => places)
  for (const each of read.ofSome ?? []) {
    // "One wide clip of the dog" is that one.
    const about = placesAbout(each.text, clips).filter((at) => !taken().includes(at))
    const own = about.length === 1 ? about : placesOfSome(each.passages[0]!, clips, taken())
    // "The swim, one square and one wide" is one story.
    const isAgain = own.length === 0 && only.some((at) => taken().includes(at))
    parts.push({
      read: each,
      places: isAgain ? only : own,
      isBeside: isAgain || isBeside(each.text),
    })
  }
  for (const clause of read.text.split(CLAUSES)) {
    const [name = ''] = NAMED_BEFORE.exec(clause) ?? []
    const rest = clause.slice(name.length)
    const aspect = ALL.test(clause) ? undefined : (shapeIn(rest) ?? shapeOfPlace(rest))
    const places = placesInTurn(name, clips).filter((at) => !taken().includes(at))
    const said = { ...read, text: clause, looks: { ...read.looks, aspect }, passages: [] }
    if (aspect && places.length > 0) parts.push({ read: said, places, isBeside: isBeside(clause) })
  }
  // "One extra square version of the bride", "and a wide one of the same story"
  if (read.looks.aspect && FURTHER.test(read.text)) {
    const about = placesAbout(read.text, clips)
    const places = (about.length > 0 ? about : only).filter(isKnown)
    if (places.length > 0) parts.push({ read, places, isBeside: true })
  }
  return parts
}

/** "All square except the bride", "the bride is lovely, leave her. The others square" */
function exceptedIn({ text, passages }: Reading, before: string, clips: NamedClips): number[] {
  const start = text.search(REST)
  const named = start < 0 ? [] : placesMentioned(`${before} ${text.slice(0, start)}`, clips)
  return passages
    .filter((each) => EXCEPT.test(text.slice(0, each.start)))
    .flatMap((each) => placesNamed(each.text, clips))
    .concat(named ?? [])
}

type Plan = {
  wish: Wish
  /** The new clips that a message adds to it */
  isAdded: (entry: Entry) => boolean
  facts: Facts
}

function lookingAs(read: Reading, entry: Entry, { wish, facts }: Plan): Entry {
  const { looks, passages } = read
  const aspect = looks.aspect === 'own' || entry.isShaped ? undefined : looks.aspect
  const extent = passages.some(isLength)
    ? 'lasting'
    : looks.length && (looks.length === 'less' ? 'shorter' : 'longer')
  const toldMs = entry.told && isTold(entry.told) ? toldMsOf(entry.told) : 0
  const lasting = extent && lastingAfter(read, extent, toldMs, wish, facts)
  return {
    ...entry,
    ...(aspect && { aspect }),
    ...(lasting && {
      lasting,
      isAsLong: undefined,
      told: entry.told && toldInLength(entry.told, { read, lasting }, wish, facts),
    }),
  }
}

const shapeOf = ({ aspect }: Entry): Aspect => aspect!

/** What is said of all, without the parts that are said of some */
function ofAllIn(read: Reading, parts: Part[]): Reading {
  if (parts.length === 0) return read
  const text = parts.reduce((left, part) => left.replace(part.read.text, ''), read.text)
  return { ...read, text, looks: { ...read.looks, aspect: shapeIn(text) } }
}

/** "The goat for phones, too" says nothing of others. */
const withoutShape = (read: Reading): Reading => ({
  ...read,
  looks: { ...read.looks, aspect: undefined },
})

function withSentence(all: Versions[], read: Reading, before: string, plan: Plan): Versions[] {
  const clips = namesOf(all, plan.facts)
  const { titles, topics = [] } = clips
  // "The goose and the fire in portrait, the sauce in both formats"
  const listed = shapesListed(
    read.text,
    titles.map((title, at) => topics[at] || title),
  )
  const said = listed.some(Boolean) ? withoutShape({ ...read, text: '' }) : read
  const parts = partsOf(said, clips, (at) => !all[at]!.every(plan.isAdded))
  const isSettled = all.flat().some((each) => each.isShaped) && !ALL.test(read.text)
  const ofAll = isSettled ? withoutShape(ofAllIn(said, parts)) : ofAllIn(said, parts)
  const excepted = exceptedIn(read, before, clips)
  const isOfAdded = read.acts.includes('more') && !ALL.test(read.text)
  return all.map((versions, at) => {
    const isMeant = !excepted.includes(at) && (!isOfAdded || versions.every(plan.isAdded))
    const own = isMeant ? asOfAll(versions, ofAll, plan) : versions
    const others = all.flatMap((each) => (each === versions ? [] : each.map(shapeOf)))
    const looking = parts
      .filter(({ places, read: own }) => places.includes(at) && (isMeant || !REST.test(own.text)))
      .reduce<Versions>((known, part) => {
        const next = withoutAgain(known.map((each) => lookingAs(part.read, each, plan)))
        // "Square too, like the others" wants no other one beside it.
        const isFurther = part.isBeside && !next.every((each) => others.includes(shapeOf(each)))
        return isFurther ? withoutAgain([...known, ...next]) : next
      }, own)
    return listed[at] ? newInShapes({ ...looking[0]!, isAgain: undefined }, listed[at]) : looking
  })
}

/** What is said of all clips; "each in 9:16 and 1:1" wants them more than once. */
function asOfAll(versions: Versions, read: Reading, plan: Plan): Versions {
  const shapes = shapesOfEachIn(countedBeside(read)?.ofCounted ?? read.text)
  const said = shapes.length > 0 ? withoutShape(read) : read
  const own = withoutAgain(versions.map((each) => lookingAs(said, each, plan)))
  const isOpen = versions.every((each) => plan.isAdded(each) && !each.isShaped)
  return shapes.length > 0 && isOpen ? shapes.map((aspect) => ({ ...own[0]!, aspect })) : own
}

const withoutAgain = (versions: Versions): Versions =>
  versions.filter(
    (each, at) => versions.findIndex((other) => shapeOf(other) === shapeOf(each)) === at,
  )

/**
 * The clips of a plan that has made none yet, in the looks that a message wants, which is read by its sentences: what
 * it says of all holds for all, and what it says of some for these alone. None is there twice.
 */
export const withLooksSaid = (entries: Entry[], sentences: Reading[], plan: Plan): Entry[] =>
  sentences
    .reduce((all, read, at) => {
      const before = sentences.slice(0, at).map(({ text }) => text)
      return withSentence(all, read, before.join(' '), plan)
    }, versionsIn(entries).map(withoutAgain))
    .flat()
