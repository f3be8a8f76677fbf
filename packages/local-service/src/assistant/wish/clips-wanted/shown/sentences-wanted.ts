import { phrasesOf, sentencesAfter } from '@kavrix/request-reader'

import {
  type ClipSentence,
  type Part,
  partsShowing,
  placesAround,
  placesWithin,
  type Stretch,
} from '../../../../choosing/index.ts'
import { type ClipLength, countNamed, lengthToldIn } from '../../../../requests/index.ts'
import type { PlannedClip, ToldStory } from '../../../../runs/brief.ts'
import { cutOf } from '../../clip-cuts/cut-told.ts'
import { plannedParts } from '../../clip-cuts/planned-parts.ts'
import type { Facts } from '../../facts.ts'
import type { Wish } from '../../wish.ts'
import type { Clip } from '../there/stories-known.ts'
import { placesNamedBy, withOnlyNamed } from './named-sentences.ts'
import { placesQuoted } from './quoted-sentences.ts'

/** So many sentences before and behind its story may still be meant. */
const AROUND = 3

/** The story of a clip, and what is said next to it */
function near(sentences: ClipSentence[]): ClipSentence[] {
  const first = sentences.findIndex(({ isBeyond }) => !isBeyond)
  const last = sentences.findLastIndex(({ isBeyond }) => !isBeyond)
  return sentences.slice(Math.max(0, first - AROUND), last + AROUND + 1)
}

type Said = { text: string; plan: Wish }

/** "Let it go on for one more sentence" */
const FURTHER = /\b(?:[\p{L}\d]+ more|another) (?:sentence|line)s?\b/iu

const LESS = /\b(?:cut|out|away|drop|lose|remove|without|leave|delete|trim|shorter|earlier)\b/i

const LACKING = /\b(?:miss|missing|lacks?|lost|needs?|add|back in|in full)\b/i

/** Whoever misses what is there already loses nothing of it. */
const isMissedThere = (places: number[], text: string, sentences: ClipSentence[]): boolean =>
  LACKING.test(text) && !LESS.test(text) && places.every((at) => sentences[at]!.isShown)

/** Whoever wants more sentences loses none, and gets those that come next where nothing tells which. */
function withFurther(places: number[], text: string, sentences: ClipSentence[]): number[] {
  const [further] = FURTHER.exec(text) ?? []
  const planned = sentences.flatMap(({ isShown }, at) => (isShown ? at : []))
  if (!further || LESS.test(text) || places.some((at) => !planned.includes(at))) return places
  const last = planned.at(-1)!
  const next = sentences.slice(last + 1, last + 1 + (countNamed(further) ?? 1))
  return [...planned, ...next.map((_, at) => last + 1 + at)]
}

/** "You cut the best part, where he falls in" */
const CUT_AWAY =
  /(?<!\b(?:can|could|would|will|if|when) )\b(?:you|u)(?:['’]?ve| have)? (?:just |also )?(?:cut|dropped|lost|removed|left out|took out|deleted|killed)\b/i

/** Whoever complains that something was cut wants it back, and loses nothing else for it. */
const asWishForMore = (text: string): string => text.replace(CUT_AWAY, 'put back')

/** "The goat clip stays" says nothing of its sentences. */
const CLIP_STAYING =
  /^[^.,;:!?]*\b(?:clip|one|video) (?:(?:should|must|can|has to) )?stays?(?: (?:too|in|there|as it is))?\W*$/i

const isIn = ({ startMs, endMs }: ClipSentence, parts: Stretch[]): boolean => {
  const middle = (startMs + endMs) / 2
  return parts.some((part) => middle >= part.startMs && middle < part.endMs)
}

/** What is said around a clip, with what its earlier versions showed */
type Spoken = { mediaId: string; sentences: ClipSentence[]; former: Part[] }

/** The places of the sentences that are to be shown; nothing where they are as they were */
function placesWanted(
  { mediaId, sentences, former }: Spoken,
  { text, plan }: Said,
  facts: Facts,
): number[] | undefined {
  if (!sentences.some(({ isShown }) => isShown) || CLIP_STAYING.test(text)) return undefined
  const before = plan.talk?.texts ?? []
  const isMissing = CUT_AWAY.test(text)
  const order = asWishForMore(text)
  const phrases = phrasesOf(order, before, 1)
  const known = sentences.map((each) => ({
    said: each.text,
    isBeyond: each.isBeyond === true,
    isThere: each.isThere,
    isPlanned: each.isShown,
    wasThere: !each.isThere && isIn(each, former),
    nearness: facts.nearnessOf(phrases, [{ ...each, mediaId }]),
  }))
  const after = sentencesAfter(order, before, known, !plan.isDone)
  const found = after.flatMap((isWanted, at) =>
    isWanted || (isMissing && sentences[at]!.isShown) ? at : [],
  )
  const shown = withFurther(withOnlyNamed(found, text, sentences), text, sentences)
  const isSame = sentences.every(({ isShown }, at) => isShown === shown.includes(at))
  return isSame || shown.length === 0 || isMissedThere(shown, text, sentences) ? undefined : shown
}

const lengthOf = (sentences: ClipSentence[], places: number[]): number =>
  places.reduce((sum, at) => sum + sentences[at]!.endMs - sentences[at]!.startMs, 0)

/** What of some sentences fits a length with those that are named, and with what their clip is called after where there is time for it */
export function placesKeeping(
  sentences: ClipSentence[],
  shown: number[],
  { named, title }: { named: number[]; title: string },
  length: ClipLength,
): number[] {
  const called = placesNamedBy([title], sentences).filter((at) => shown.includes(at))
  const ways = [[...named, ...called], named].map((staying) =>
    placesWithin(sentences, shown, staying, length),
  )
  const onlyNamed = named.toSorted((one, other) => one - other)
  return ways.find((places) => lengthOf(sentences, places) <= length.mostMs) ?? onlyNamed
}

/** Those that a message wants, and where these are too short, also what their clip is called after, and what lies around them */
function placesAsLong(
  sentences: ClipSentence[],
  wanted: number[],
  title: string,
  length: ClipLength,
): number[] {
  const around = placesAround(sentences, wanted, length)
  if (around.length <= wanted.length) return around
  const called = placesNamedBy([title], sentences).filter((at) => sentences[at]!.isShown)
  const staying = [...new Set([...wanted, ...called])].toSorted((one, other) => one - other)
  const withTitle = placesAround(sentences, staying, length)
  return lengthOf(sentences, withTitle) <= length.mostMs ? withTitle : around
}

/**
 * What a clip shows once a message was carried out that wants something in it gone, or in; nothing where that is
 * as it was. Whoever also tells how long it is to last wants more than the one sentence that has to stay.
 */
export function cutWanted(
  { projectId }: Clip,
  versions: Clip[],
  said: Said,
  facts: Facts,
  lasting?: string,
): PlannedClip['cut'] {
  const planned = plannedParts(said.plan, projectId)
  const sentences = near(facts.spokenNear(projectId, planned) ?? [])
  const former = versions.flatMap((each) => facts.partsOf(each.projectId))
  const [first] = facts.partsOf(projectId)
  const shown = first && placesWanted({ mediaId: first.mediaId, sentences, former }, said, facts)
  const length = lasting ? lengthToldIn(lasting) : undefined
  const [title = ''] = facts.resultsOf([projectId]).titles
  const told = shown && length ? placesAsLong(sentences, shown, title, length) : shown
  return told && cutOf({ projectId, name: '', sentences }, told).cut
}

/** What a clip shows that is to be shorter without losing what is named of it; nothing where none of that is said there */
export function shorterAround(
  { projectId }: Clip,
  named: string[],
  lasting: string,
  facts: Facts,
): PlannedClip['cut'] {
  const length = lengthToldIn(lasting)
  const sentences = (facts.spokenNear(projectId) ?? []).filter(({ isShown }) => isShown)
  const all = [...sentences.keys()]
  if (!length || lengthOf(sentences, all) <= length.mostMs) return undefined
  const staying = placesNamedBy(named, sentences)
  if (staying.length === 0) return undefined
  const [title = ''] = facts.resultsOf([projectId]).titles
  const places = placesKeeping(sentences, all, { named: staying, title }, length)
  return cutOf({ projectId, name: '', sentences }, places).cut
}

/** What is said in a story that a plan has told, and next to it */
export function spokenIn(
  { mediaId, startMs, endMs, parts }: ToldStory,
  facts: Facts,
): ClipSentence[] {
  const shown = (parts ?? [{ startMs, endMs }]).map((part) => ({ ...part, mediaId }))
  // No clip shows it yet.
  return near(facts.spokenAround(shown) ?? []).map((each) => ({ ...each, isThere: false }))
}

/** A story of which just these sentences are shown */
export function toldShowing(
  told: ToldStory,
  sentences: ClipSentence[],
  places: number[],
): ToldStory {
  const parts = partsShowing(sentences, places)
  return {
    ...told,
    startMs: parts[0]!.startMs,
    endMs: parts.at(-1)!.endMs,
    parts,
    isExact: true,
  }
}

/** The same of a story that a plan has told */
export function toldAsWanted(told: ToldStory, said: Said, facts: Facts): ToldStory {
  const sentences = spokenIn(told, facts)
  const places = placesWanted({ mediaId: told.mediaId, sentences, former: [] }, said, facts)
  return places ? toldShowing(told, sentences, places) : told
}

/** A story of just these parts, which nobody has named yet */
const storyOf = ({ mediaId }: Part, parts: Stretch[]): ToldStory => ({
  mediaId,
  startMs: parts[0]!.startMs,
  endMs: parts.at(-1)!.endMs,
  parts,
  title: '',
  score: null,
})

/** What a clip of a whole story shows that is only to tell what somebody names there */
export function partAbout(named: string, whole: Part, facts: Facts): ToldStory | undefined {
  const sentences = near(facts.spokenAround([whole]) ?? [])
  const said = {
    text: `just the part about ${named}`,
    plan: { request: '', links: [], isDone: true },
  }
  const places =
    placesQuoted(named, sentences) ??
    placesWanted({ mediaId: whole.mediaId, sentences, former: [] }, said, facts)
  return places && storyOf(whole, partsShowing(sentences, places))
}

/** What of a story none of these parts shows */
export function leftOf(whole: Part, shown: Part[], facts: Facts): ToldStory | undefined {
  const sentences = (facts.spokenAround([whole]) ?? []).filter(({ isBeyond }) => !isBeyond)
  const places = sentences.flatMap((each, at) => (isIn(each, shown) ? [] : at))
  return places.length > 0 ? storyOf(whole, partsShowing(sentences, places)) : undefined
}
