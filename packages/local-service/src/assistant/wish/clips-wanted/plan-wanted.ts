import { withBack } from '@kavrix/service-records'

import { doMeet, type Part } from '../../../choosing/index.ts'
import {
  isLength,
  namesKind,
  type PlanLine,
  questionsIn,
  topicPhraseOf,
  withPlanLines,
} from '../../../requests/index.ts'
import { isMade, type PlannedClip, type ToldStory } from '../../../runs/brief.ts'
import { arranged, keepingOf } from '../clip-set/arranged.ts'
import { setAfter } from '../clip-set/clip-set.ts'
import { ALL } from '../clips-spoken-of/clips-meant.ts'
import type { Facts } from '../facts.ts'
import { isTelling } from '../marked.ts'
import { isNew } from '../measures/own-looks.ts'
import { asChange } from '../open-plan/open-plan.ts'
import { shareLineOf } from '../topics/topic-shares.ts'
import { ALL_TOPICS, ONLY_NAMED } from '../topics/whole-list.ts'
import { changesPlan, type Latest, NOBODY, type Wish } from '../wish.ts'
import { mostOf } from './shown/look-of-plan.ts'
import type { Entry } from './there/planned-clips.ts'
import { isTold } from './there/planned.ts'
import { type Story, thereIn } from './there/stories-known.ts'

/** A message after which everything is as it was */
export function unchanged(wish: Wish, latest: Latest): Wish {
  const left = latest.acts.filter((act) => !changesPlan([act]))
  const acts: Latest['acts'] = left.length > 0 ? left : ['chat']
  return { ...wish, latest: { ...latest, acts, isChange: false, missed: undefined } }
}

/** What the new clips of a plan are about: as many of each thing as there are clips of it */
function linesOf(news: Entry[], latest: Latest, isFurther: boolean): PlanLine[] {
  const topics = news.map(({ told }) => told?.topics?.[0])
  // What is told already shows what it is to show.
  const isOpen = isFurther && news.some(({ told }) => !told || !isTold(told))
  const shares = Map.groupBy(
    topics.filter((topic) => topic !== undefined),
    (topic) => topic,
  )
  const without = latest.said.passages
    .filter(({ mark, text }) => mark === 'unwanted' && isTelling(text))
    .map(({ text }): PlanLine => ['Without', topicPhraseOf(text)])
  return [
    ALL_TOPICS,
    // What is to stay out says nothing of a story that somebody names, but all of what may be any.
    ...(topics.every((topic) => topic && !namesKind(topic)) ? [ONLY_NAMED] : []),
    ...(isOpen ? without : []),
    ...[...shares].map(([phrase, { length: count }]) => shareLineOf({ phrase, count })),
    ...(isFurther ? [['Moments', 'others'] satisfies PlanLine] : []),
  ]
}

/** Clips in the order in which everybody counts them */
export function inPlace(entries: Entry[], there?: Wish): Entry[] {
  const { results, sets = [], successors = {} } = there ?? {}
  const set = results?.projectIds ?? []
  const placeOf = ({ projectId = '' }: Entry): number => {
    if (set.includes(projectId)) return set.indexOf(projectId)
    // One that went has the place to which it would come back.
    return sets.flat().includes(projectId)
      ? withBack([...sets, set], successors, projectId, true).indexOf(projectId) - 0.5
      : set.length
  }
  return entries.toSorted((one, other) => placeOf(one) - placeOf(other))
}

/** The clips of which a message wants the same */
const idsThat = (entries: Entry[], end: PlannedClip['becomes']): string[] =>
  entries.flatMap(({ projectId = [], becomes }) => (becomes === end ? projectId : []))

/** Whoever wants all clips that a plan takes out to stay wants nothing of it. */
const asCalledOff = (latest: Latest): Latest => ({
  ...latest,
  acts: ['chat'],
  said: { ...latest.said, acts: ['chat'], subjects: ['stop'], passages: [] },
  spoken: NOBODY,
  doubted: [],
  isByHand: false,
})

/** Clips that only go or come back, for which nothing has to be made */
function setWith(wish: Wish, there: Wish, entries: Entry[], latest: Latest, facts: Facts): Wish {
  const back = entries.flatMap(({ projectId, isBack }) => (isBack && projectId) || [])
  const out = idsThat(entries, 'replaced')
  if (back.length + out.length === 0)
    return wish.isDone
      ? unchanged({ ...there, talk: wish.talk }, latest)
      : unchanged({ ...there, talk: wish.talk, off: wish }, asCalledOff(latest))
  const set = there.results!.projectIds
  const next = setAfter([...(there.sets ?? []), set], there.successors ?? {}, { out, back })
  return {
    ...arranged(there, next, facts),
    latest: { ...latest, acts: ['tool'], isChange: false },
  }
}

/** What nobody wants to be shown: what was planned, and is no longer */
function refusedAfter(plan: Wish | undefined, told: ToldStory[], stories: Story[]): Part[] {
  const going = stories
    .flatMap(({ planned }) => planned.flatMap((each) => each.told ?? []))
    .filter((story) => isTold(story) && !told.some((each) => doMeet(each, story)))
    .map(({ mediaId, startMs, endMs }) => ({ mediaId, startMs, endMs }))
  // Whoever wants a story again has refused it no longer.
  return [...(plan?.refused ?? []), ...going].filter(
    (part) => !told.some((each) => doMeet(each, part)),
  )
}

/** A message once its plan is there: it does nothing else, but may still ask something. */
export const latestPlanned = (
  latest: Latest,
  places: number[],
  there: number,
  hasNew: boolean,
): Latest => ({
  ...asChange(latest),
  // "One more, and what have I spent so far?"
  acts: ['change', ...questionsIn(latest)],
  said: {
    ...latest.said,
    subjects: latest.said.subjects.filter(
      (each) => !/^(?:cut|delete|back|sequence|join)$/.test(each),
    ),
    passages: latest.said.passages.filter((each) => hasNew || isLength(each)),
  },
  spoken: { isOfSome: places.length < there, places, count: places.length },
  isOfPlanned: true,
})

/** "All square" is said of those, too, that are put together; whatever else is said of other clips leaves them as they are. */
function togetherAfter(planned: PlannedClip[], wanted: Entry[], { said }: Latest): PlannedClip[] {
  const { text, passages, looks } = said
  const together = planned.filter(({ joins }) => joins)
  const made = wanted.filter(isMade)
  const isOfAll =
    ALL.test(text) && passages.length === 0 && made.every(({ aspect }) => aspect === looks.aspect)
  const aspect = isOfAll && made[0]?.aspect
  return aspect ? together.map((clip) => ({ ...clip, aspect })) : together
}

/** What there is to be once a message is done: a plan for it, or clips that only go or come back */
export function wishWith(
  wish: Wish,
  wanted: Entry[],
  stories: Story[],
  latest: Latest,
  facts: Facts,
): Wish {
  const there = thereIn(wish)
  const planned = wish.isDone || wanted.some(({ joins }) => joins) ? [] : (wish.clips ?? [])
  const together = togetherAfter(planned, wanted, latest)
  const entries: Entry[] = planned[0]?.joins ? [...together, ...wanted] : [...wanted, ...together]
  const news = entries.filter(isNew)
  const made = entries.filter(isMade)
  if (there && made.length === 0) return setWith(wish, there, entries, latest, facts)
  const plan = wish.isDone ? undefined : wish
  const aspect = mostOf(made.map((each) => each.aspect!))
  // What is only put together is about nothing else that was planned.
  const isOther = !there || made.some(({ joins }) => joins)
  const lines =
    news.length > 0 ? linesOf(news, latest, there !== undefined) : isOther ? [ALL_TOPICS] : []
  const asked = (news.length > 0 ? plan : undefined) ?? there ?? wish
  const request = withPlanLines(asked.request, lines)
  const clips = entries.map(({ told: _told, isShaped: _shaped, ...clip }): PlannedClip => ({
    ...clip,
    // What is planned of others next changes none that is put together.
    aspect: isMade(clip) && (clip.joins || clip.aspect !== aspect) ? clip.aspect : undefined,
  }))
  const shows = news.flatMap(({ told }) => (told && isTold(told) ? { ...told, isMeant: true } : []))
  const changed = idsThat(entries, 'changed')
  const touched = [...changed, ...idsThat(entries, 'replaced')]
  const set = there?.results?.projectIds ?? []
  const places = set.flatMap((id, at) => (touched.includes(id) ? at : []))
  return {
    ...(there ?? wish),
    ...(there && keepingOf(there)),
    request,
    goal: 'CLIPS',
    count: made.length,
    isCountOpen: false,
    isDone: undefined,
    aspect,
    clips:
      there || clips.some((each) => each.aspect ?? each.lasting ?? each.joins) ? clips : undefined,
    shows,
    refused: refusedAfter(plan, shows, stories),
    told: plan?.told,
    before: there ?? wish.before,
    from: there && { ...there, results: facts.resultsOf(changed) },
    isArranged: undefined,
    open: there ? 'changed' : undefined,
    spokenOf: places.length > 0 ? places : undefined,
    latest: latestPlanned(latest, places, set.length, news.length > 0),
    last: plan && { ...plan, last: undefined },
  }
}
