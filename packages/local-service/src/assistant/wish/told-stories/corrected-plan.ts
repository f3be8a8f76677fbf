import { doMeet, doOverlap } from '../../../choosing/index.ts'
import {
  askedOf,
  countNamed,
  isLength,
  type MarkedPassage,
  numbersIn,
  type PlanLine,
  type Reading,
  topicPhraseOf,
  withPlanLines,
} from '../../../requests/index.ts'
import { clipsThat, type ToldStory } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { namesPlace } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { asChange, planWithout } from '../open-plan/open-plan.ts'
import { shareLineOf } from '../topics/topic-shares.ts'
import { ALL_TOPICS, ONLY_NAMED } from '../topics/whole-list.ts'
import type { Wish } from '../wish.ts'
import { type Named, toldNamesIn } from './told-names.ts'

const ADDING = /\b(?:add\w*|more|another|extra|further|also|too|as well|plus|besides)\b/i
const ENDING = /\b(?:nothing else|that['’]?s (?:it|all)|only|just)\b/i
/** "One with the beach", "film two: the lady" */
const COUNTING = /\b(?:one|film|clip|video|number|\d)\b[^.,]*$/i
const MEANT = /\bi (?:only |really )?(?:mean|meant|ment)\b|\binstead\b/i
const REFUSING = /^\W*(?:(?:oh|ah|hm+|sorry)\W+)*(?:no+|nope|wrong)\b/i
const POINTING = /\b(?:that|this|it)(?:['’]?s)?\b/i

/** A clip of a plan: the story that it tells already, or what it is to be about */
type Planned = { story?: ToldStory; topic?: string }

/** "The beach" is "where the children sit on the beach", unless that names something else as well. */
function inFull(words: string, { request }: Wish): string {
  const phrase = topicPhraseOf(words.replace(/ ones?$/i, ''))
  const stems = tellingIn(phrase)
  const full = askedOf(request).wanted.filter(
    (each) => !/ and |,/.test(each.phrase) && stems.every((stem) => each.stems.includes(stem)),
  )
  return stems.length > 0 && full.length === 1 ? full[0]!.phrase : phrase
}

const plannedAs = ({ story, words }: Named, plan: Wish): Planned => {
  const isThere = story && plan.shows!.includes(story)
  const [topic] = (isThere && story.topics) || []
  // Of what was one clip, each part has its own name from now on.
  const isOwn = isThere && !/ and /.test(topic ?? '')
  return { story, topic: isOwn ? topic : inFull(words, plan) }
}

const isIn = (stories: ToldStory[], { mediaId, ...story }: ToldStory): boolean =>
  stories.some((each) => each.mediaId === mediaId && doOverlap(each, story))

/** All clips that a message lists, where it wants no others; nothing where it only speaks of some. */
function listedIn({ text, passages }: Reading, names: Named[], plan: Wish): Planned[] | undefined {
  const wanted = names.filter(({ isOut }) => !isOut)
  const marked = wanted.filter(({ isMentioned }) => !isMentioned)
  // "The grandfather and the lady who sings"
  const isBeside = ({ start }: Named): boolean =>
    marked.some((each) => {
      const [from, to] = [start, each.start].toSorted((one, other) => one - other)
      return !/[.!?:]\s/.test(text.slice(from, to))
    })
  const listed = marked.length > 0 ? wanted.filter(isBeside) : wanted
  // "The first 2, not 3"
  const isOther = passages.some(
    ({ mark, start, text: words }) =>
      mark === 'count' &&
      countNamed(words) !== listed.length &&
      !/\bnot $/i.test(text.slice(0, start)),
  )
  if (listed.length === 0 || isOther || ADDING.test(text)) return undefined
  const about = askedOf(plan.request).wanted.flatMap(({ stems }) => stems)
  const isKnown = listed.every(
    ({ story, words }) =>
      story || askedOf(`a clip about ${words}`).topic?.stems.some((stem) => about.includes(stem)),
  )
  const isEach = listed.every(({ start }, at) => {
    const last = listed[at - 1]
    return COUNTING.test(text.slice(last ? last.start + last.words.length : 0, start))
  })
  const isCounted = listed.length > 1 && (isEach || numbersIn(text).includes(listed.length))
  const isOnly = marked.length === 1 && marked[0]!.story !== undefined
  const isAll = ENDING.test(text) && (listed.length > 1 || isOnly)
  return isAll || (isCounted && isKnown) ? listed.map((each) => plannedAs(each, plan)) : undefined
}

/** The clips of a plan, in which others take the places of those that a message refuses */
function exchangedIn({ text }: Reading, names: Named[], plan: Wish): Planned[] | undefined {
  const shows = plan.shows!
  const isThere = ({ story }: Named): boolean => story !== undefined && shows.includes(story)
  const coming = names.filter((each) => !each.isOut && !each.isMentioned && !isThere(each))
  const refused = names.filter((each) => each.isOut && isThere(each))
  const mentioned = names.filter((each) => each.isMentioned && isThere(each))
  const isCorrected = (MEANT.test(text) && POINTING.test(text)) || REFUSING.test(text)
  const isOfOnly = shows.length === 1 && isCorrected && !ADDING.test(text)
  const going = [refused, MEANT.test(text) ? mentioned : []].find(({ length }) => length > 0)
  const out = going?.map(({ story }) => story!) ?? (isOfOnly ? shows : [])
  if (coming.length === 0 || new Set(out).size !== coming.length) return undefined
  const next = [...coming]
  return shows.map((story) =>
    out.includes(story) ? plannedAs(next.shift()!, plan) : { story, topic: story.topics?.[0] },
  )
}

/** Whether a plan has all that a message wants back or refuses just as it is to be */
const isSoAlready = ({ acts, subjects }: Reading, names: Named[], { shows = [] }: Wish): boolean =>
  (subjects.includes('back') ||
    names.some(({ isOut }) => isOut) ||
    (names.length > 1 && shows.every((each) => names.some(({ story }) => story === each)))) &&
  !acts.includes('others') &&
  names.length > 0 &&
  names.every(({ story, isOut }) => story !== undefined && shows.includes(story) !== isOut)

/** The clips of a plan with those that an earlier one had, and that somebody wants as well */
function withEarlier(names: Named[], plan: Wish): Planned[] | undefined {
  const shows = plan.shows!
  const back = names.filter(({ story, isOut }) => story && !isOut && !shows.includes(story))
  if (back.length === 0 || names.some(({ story, isOut }) => !story || isOut)) return undefined
  const there = shows.map((story): Planned => ({ story, topic: story.topics?.[0] }))
  return [...there, ...back.map((each) => plannedAs(each, plan))]
}

/** What a plan is about that has just these clips */
function linesOf(clips: Planned[], { request }: Wish, isList: boolean): PlanLine[] {
  const topics = Map.groupBy(
    clips.flatMap(({ topic }) => topic ?? []),
    (topic) => topic,
  )
  const places = askedOf(request).places.map(({ phrase }): PlanLine => ['Ending', phrase])
  const shares = [...topics].map(([phrase, { length: count }]) => shareLineOf({ phrase, count }))
  return [ALL_TOPICS, ...(isList ? [...places, ONLY_NAMED] : []), ...shares]
}

const unchanged = (plan: Wish, said: Reading, facts: Facts): Wish => {
  const { latest } = changedWish(plan, said.text, facts, { ...said, passages: [], struck: [] })
  return { ...plan, latest: { ...asChange(latest!), isOfPlanned: true } }
}

/**
 * An open plan after a correction, worked out on the stories that it has told: whatever the message doesn't
 * speak of stays just as it was, and what it refuses is gone. Nothing where it corrects none of them.
 */
export function correctedPlan(plan: Wish, said: Reading, facts: Facts): Wish | undefined {
  const { shows = [], refused = [] } = plan
  const names = toldNamesIn(said, plan, facts)
  // A place that the plan doesn't have is no topic.
  const isNowhere = ({ words, story }: Named): boolean =>
    !story && namesPlace(words) && tellingIn(words).length === 0
  const open = names.filter(({ story }) => !story)
  if (open.length > 0 && open.every(isNowhere)) return unchanged(plan, said, facts)
  const list = listedIn(said, names, plan)
  const clips = list ?? exchangedIn(said, names, plan) ?? withEarlier(names, plan)
  if (!clips) {
    const { aspect, level, length } = said.looks
    const isOfLook = (aspect ?? level ?? length) !== undefined || said.passages.some(isLength)
    return !isOfLook && isSoAlready(said, names, plan) ? unchanged(plan, said, facts) : undefined
  }
  const stories = clips.flatMap(({ story, topic }) =>
    story ? { ...story, topics: topic ? [topic] : [] } : [],
  )
  const out = shows.filter((story) => !isIn(stories, story))
  const isOfTold = stories.length === clips.length
  // What is only left out of a list may still tell something that is on it.
  const going =
    list && !isOfTold
      ? out.filter((story) => names.some((each) => each.isOut && each.story === story))
      : out
  const lengths = said.passages.filter(isLength)
  const left: Reading = { ...said, acts: ['change'], subjects: [], passages: lengths, struck: [] }
  const next = changedWish(plan, said.text, facts, left)
  const wanted = clips.flatMap(({ topic }): MarkedPassage[] =>
    topic ? [{ mark: 'wanted', text: topic, start: 0, likelihood: 1, contrary: 0 }] : [],
  )
  const latest = asChange(next.latest!)
  const count = clipsThat(plan, 'changed').length + clips.length
  const sized = plan.clips ? planWithout({ ...next, count }, [], clips.length) : { ...next, count }
  return {
    ...sized,
    request: withPlanLines(next.request, linesOf(clips, next, list !== undefined)),
    isCountOpen: false,
    // Others come in the places of those that are refused.
    shows: list
      ? stories
      : clips.flatMap(({ story }, at) => {
          const own = stories.find((each) => story && isIn([each], story))
          return own ?? shows[at] ?? []
        }),
    refused: [
      ...refused.filter((part) => !stories.some((each) => doMeet(each, part))),
      ...going.map(({ mediaId, startMs, endMs }) => ({ mediaId, startMs, endMs })),
    ],
    latest: { ...latest, said: { ...left, passages: [...wanted, ...lengths] }, isOfPlanned: true },
    last: { ...plan, last: undefined },
  }
}
