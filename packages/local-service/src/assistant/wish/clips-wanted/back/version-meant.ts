import { type Aspect, successorIn } from '@kavrix/service-records'

import { tellingStemsIn } from '../../../../english/words.ts'
import { inDigits, shapeIn, shapesSaidIn } from '../../../../requests/index.ts'
import type { Facts } from '../../facts.ts'
import { EXCHANGING } from '../../message/giving-way.ts'
import { LASTING, lastingAs } from '../../named-clips/lasting-as.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { Wish } from '../../wish.ts'
import { SHAPES } from '../there/planned.ts'
import type { Clip } from '../there/stories-known.ts'
import type { StoryShown } from './stories-shown.ts'

/** A clip that comes back, and the one that is there in its place */
export type Back = { id: string; now?: string }

const TOO = /\btoo (?:long|short)\b/gi
const LONG = /\b(?:long(?:er)?|full|whole|uncut|complete)\b/i
const SHORT = /\bshort(?:er)?\b/i
const AT_FIRST = /\b(?:first version|start|beginning|originals?|originally|initial(?:ly)?)\b/i

/** "How it was", "the way they were" */
export const AS_IT_WAS = String.raw`\b(?:how|as|like|what|the way) (?:it|they|that|those|he|she) (?:was|were)\b`

/** "The old version", but not "the old man" */
const OLD = String.raw`old(?:er)?(?= (?:\w+ ){0,2}?(?:one|clip|video|version|cut|edit|shape|format|length|way)s?\b|\W*$|\W+(?:back|again)\b)`

/** What tells that a clip which is there is wanted as it was: "the mop back in" only misses a sentence. */
export const AS_BEFORE = new RegExp(
  String.raw`${AS_IT_WAS}|\b(?:before|originals?|originally|previous|earlier|${OLD}|former|versions?|again|undo|restore|revert|better|nicer|prefer\w*|long(?:er)?|short(?:er)?|full|whole|uncut|start|beginning)\b`,
  'i',
)
/** "The van one back to the long cut", "as it was before, square": another shape comes in the place of this one. */
export const IN_PLACE = new RegExp(
  String.raw`${AS_IT_WAS}|\b(?:better|nicer|prefer\w*|instead|back to|undo|revert)\b`,
  'i',
)

const UNDOING = /\b(?:undo|revert|back to)\b/i
/** Whether another story that came for a clip goes for it again: "bring back the goat instead" */
export const isExchanging = (words: string): boolean =>
  EXCHANGING.test(words) || UNDOING.test(words)

/** Whether a longer or a shorter version is wanted: "it's too short now", "it was better long" */
export function stepIn(words: string): number {
  const [too = ''] = words.match(TOO) ?? []
  const said = words.replaceAll(TOO, '')
  const isLong = LONG.test(said) || SHORT.test(too)
  const isShort = SHORT.test(said) || LONG.test(too)
  return Number(isLong) - Number(isShort)
}

/** Those that say most of what somebody misses in the clip that is there */
function tellingMost(words: string, versions: Clip[], now: Clip | undefined, facts: Facts): Clip[] {
  const stems = tellingIn(words)
  const saidIn = (clip: Clip): string[] => tellingStemsIn(facts.saidIn(clip.projectId))
  const there = now ? saidIn(now) : []
  const missed = stems.filter((stem) => !there.includes(stem))
  const told = versions.map((each) => {
    const said = saidIn(each)
    return missed.filter((stem) => said.includes(stem)).length
  })
  return versions.filter((_, at) => told[at] === Math.max(...told))
}

/**
 * Of some versions of a clip, the latest last, the one that somebody's words describe, or else the latest. Nothing where
 * none is as they say.
 */
function versionMeant(
  words: string,
  versions: Clip[],
  now: Clip | undefined,
  facts: Facts,
): Clip | undefined {
  const [length] = LASTING.exec(inDigits(words)) ?? []
  const step = stepIn(words)
  const lasting =
    length &&
    lastingAs(
      length,
      [...versions.keys()],
      versions.map(({ lengthMs }) => lengthMs),
    )
  const fitting = versions.filter(
    (each, at) =>
      (!lasting || lasting.includes(at)) &&
      (lasting !== undefined || !now || step === 0 || step * (each.lengthMs - now.lengthMs) > 0),
  )
  const telling = tellingMost(words, fitting, now, facts)
  if (AT_FIRST.test(words)) return telling[0]
  if (step === 0 || (step < 0 && now)) return telling.at(-1)
  return telling.toSorted((one, other) => step * (one.lengthMs - other.lengthMs)).at(-1)
}

/** What came for a clip and is there now */
const nextOf = ({ projectId }: Clip, { results, successors = {} }: Wish): string | undefined =>
  successorIn(results!.projectIds, successors, projectId)

/** Whether what came for a clip goes for it, whatever shape it has */
export const isInPlace = (words: string): boolean =>
  (shapeIn(words) === undefined ? AS_BEFORE : IN_PLACE).test(words)

/**
 * A clip that comes back takes the place of another one only where that is its other version: the one that came for it, in
 * the same shape or as somebody's words say so. Any other clip of the story stays, and so does one of another story that
 * came for it, unless they exchange the two.
 */
export function backAs(version: Clip, { clips }: StoryShown, words: string, there: Wish): Back {
  const next = nextOf(version, there)
  const alike = next && clips.findLast(({ shape }) => shape === version.shape)?.projectId
  const isOfStory = clips.some(({ projectId }) => projectId === next)
  const isGoing = isOfStory ? isInPlace(words) : isExchanging(words)
  return { id: version.projectId, now: alike ?? (isGoing ? next : undefined) }
}

const OF_VERSION = new RegExp(
  String.raw`${AS_IT_WAS}|\b(?:was|were|back|before|originals?|previous|earlier|${OLD}|former|versions?|undo|restore|revert|better|nicer|prefer\w*)\b`,
  'i',
)
const TO_LENGTH = /\bback (?:to|at) (?:(?:its|the|their|a) )?(?:\p{L}+ )?length\b/giu
/** "The clerk full length again" only wants it longer: none comes back for that in a shape which it no longer has. */
const isOnlyOfLength = (words: string): boolean =>
  stepIn(words) !== 0 &&
  shapeIn(words) === undefined &&
  !OF_VERSION.test(words.replaceAll(TO_LENGTH, ' '))

/** Of several shapes that somebody names, the one that is no longer there: "I wanted both, the upright and the wide one" */
function shapeMeant({ clips, former }: StoryShown, words: string): Aspect | undefined {
  const isGone = ({ aspect }: { aspect: Aspect }): boolean =>
    former.some(({ shape }) => shape === SHAPES[aspect]) &&
    clips.every(({ shape }) => shape !== SHAPES[aspect])
  const said = shapesSaidIn(words)
  return (said.length > 1 ? said.find(isGone)?.aspect : undefined) ?? shapeIn(words)
}

/** Which clip of a story comes back for somebody's words; nothing where none is as they say */
export function backFor(
  story: StoryShown,
  words: string,
  there: Wish,
  facts: Facts,
): Back | undefined {
  const said = shapeMeant(story, words)
  const isFitting = ({ shape }: Clip): boolean => !said || shape === SHAPES[said]
  const lastThere = ({ projectId }: Clip): number => there.sets!.flat().lastIndexOf(projectId)
  const versions = story.former
    .filter(isFitting)
    .toSorted((one, other) => lastThere(one) - lastThere(other))
  const present = story.clips.filter(isFitting)
  const ofClip = (clip: Clip): Clip[] =>
    versions.filter((each) => nextOf(each, there) === clip.projectId)
  const now = present.findLast((each) => ofClip(each).length > 0) ?? present.at(-1)
  if (now && isOnlyOfLength(words)) {
    const own = ofClip(now).filter(({ shape }) => shape === now.shape)
    const meant = versionMeant(words, own, now, facts)
    return meant && { id: meant.projectId, now: now.projectId }
  }
  if (now && AS_BEFORE.test(words)) {
    const alike = versions.filter((each) => nextOf(each, there) && each.shape === now.shape)
    const meant = [ofClip(now), alike]
      .map((each) => versionMeant(words, each, now, facts))
      .find((each) => each !== undefined)
    if (meant) return { id: meant.projectId, now: now.projectId }
  }
  const gone = versions.filter((each) => nextOf(each, there) === undefined)
  const meant = versionMeant(words, present.length === 0 ? versions : gone, undefined, facts)
  return meant && backAs(meant, story, words, there)
}

const BOTH_SHAPES = /\b(?:both|all|each|every)\b[^.!?;]*\b(?:formats?|shapes?|versions?|sizes?)\b/i

/** The same with its other formats that went together with it, where a story has none left, or all are wanted */
export function backsFor(story: StoryShown, words: string, there: Wish, facts: Facts): Back[] {
  const back = backFor(story, words, there, facts)
  if (!back) return []
  if (shapeIn(words) || (story.clips.length > 0 && !BOTH_SHAPES.test(words))) return [back]
  const set = there.sets?.findLast((each) => each.includes(back.id)) ?? []
  const shapes = [...story.clips, ...story.former.filter(({ projectId }) => projectId === back.id)]
  const others = story.former.filter(
    ({ projectId, shape }) =>
      set.includes(projectId) && shapes.every((each) => each.shape !== shape),
  )
  return [back, ...others.map((each) => backAs(each, story, words, there))]
}

/** Whether somebody speaks of what a clip leaves out of its story */
function isLacking({ projectId }: Clip, words: string, facts: Facts): boolean {
  const sentences = facts.spokenNear(projectId) ?? []
  const toldBy = (isThere: boolean): string[] =>
    sentences.flatMap((each) => (each.isThere === isThere ? tellingStemsIn(each.text) : []))
  const [told, left] = [toldBy(true), toldBy(false)]
  return tellingIn(words).some((stem) => left.includes(stem) && !told.includes(stem))
}

/**
 * The clip of a story that is there just as somebody's words describe it: "the long upright one". Nothing where one that
 * went may be meant as well.
 */
export function thereAs(
  { clips, former }: StoryShown,
  words: string,
  facts: Facts,
): Clip | undefined {
  const said = shapeIn(words)
  const step = stepIn(words)
  const fitting = [...former, ...clips].filter(({ shape }) => !said || shape === SHAPES[said])
  const isAny = step === 0 || LASTING.test(inDigits(words))
  if (isAny && fitting.some((each) => former.includes(each))) return undefined
  const meant = fitting.toSorted((one, other) => step * (one.lengthMs - other.lengthMs)).at(-1)
  return meant && clips.includes(meant) && !isLacking(meant, words, facts) ? meant : undefined
}
