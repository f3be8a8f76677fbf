import { clipsAfter, type StoryAfter } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import {
  isLength,
  type MarkedPassage,
  type PlanLine,
  type Reading,
  topicPhraseOf,
  withPlanLines,
} from '../../requests/index.ts'
import { isMade, type PlannedClip, type ToldStory } from '../../runs/brief.ts'
import { setAfter } from '../clip-set.ts'
import { changedWish } from '../later-message/changed-wish.ts'
import { lengthLinesOf } from '../later-message/length-lines.ts'
import { isTelling } from '../later-message/named-topics.ts'
import { presentOf } from '../later-message/present.ts'
import { shareLineOf } from '../later-message/topic-shares.ts'
import { ALL_TOPICS, ONLY_NAMED } from '../later-message/whole-list.ts'
import { asChange } from '../open-plan.ts'
import { arranged, keepingOf } from '../results-wish.ts'
import { changesPlan, type Facts, formOf, type Latest, type Wish } from '../wish.ts'
import { topicsOfNew } from './new-stories.ts'
import { type Changes, type Entry, entriesFor, isOfExtent } from './planned-clips.ts'
import { cutWanted } from './sentences-wanted.ts'
import { type Clip, storiesKnown, type Story, thereIn } from './stories-known.ts'

/** Said of a plan or of clips, and of none of them */
const OTHER_FORMS = new Set(['summary', 'teaser', 'edit'])

const isOfOtherKind = ({ acts, said }: Latest): boolean => {
  const { level, family, color, wantsColor } = said.looks
  return (
    acts.some((act) => OTHER_FORMS.has(act)) ||
    [level, family, color, wantsColor, said.credits].some(Boolean)
  )
}

/** A message after which everything is as it was */
function unchanged(wish: Wish, latest: Latest): Wish {
  const left = latest.acts.filter((act) => !changesPlan([act]))
  const acts: Latest['acts'] = left.length > 0 ? left : ['chat']
  return { ...wish, latest: { ...latest, acts, isChange: false, missed: undefined } }
}

/** What else than its shape becomes another in a clip that is there */
function changesIn(latest: Latest, text: string, plan: Wish, there: Wish, facts: Facts) {
  return (clip: Clip, extent: StoryAfter['extent'], former: Clip[]): Changes | undefined => {
    const { lengthMs } = clip
    if (extent === 'cut') {
      const cut = cutWanted(clip, former, text, plan, facts)
      return cut && { cut }
    }
    const { said } = latest
    const step = extent === 'longer' ? 'more' : 'less'
    const read: Reading =
      extent === 'lasting'
        ? said
        : {
            ...said,
            looks: { ...said.looks, length: step },
            passages: said.passages.filter((each) => !isLength(each)),
          }
    const present = presentOf(there, facts)
    const seconds = Math.round(lengthMs / 1_000)
    const own = { ...present, present: { ...present.present, seconds }, lengthMs, lengthsMs: [lengthMs] }
    const [line] = lengthLinesOf(read, own)
    return line && { lasting: line[1] }
  }
}

/** The shape of new clips: the one that is named, unless that is for others, or else the one that the others have */
function aspectOfNew({ said }: Latest, entries: Entry[], there?: Wish, plan?: Wish): Aspect {
  const { aspect } = said.looks
  const isOfOthers = entries.some((each) => each.becomes === 'changed' && each.aspect === aspect)
  if (aspect && aspect !== 'own' && !isOfOthers) return aspect
  const shapes = there?.results?.shapes ?? []
  const [first] = shapes
  if (first && shapes.every((shape) => shape === first)) return first
  const planned = plan?.aspect ?? there?.aspect
  return planned && planned !== 'own' ? planned : '9:16'
}

/** What the new clips of a plan are about: as many of each thing as there are clips of it */
function linesOf(news: Entry[], latest: Latest, isFurther: boolean): PlanLine[] {
  const topics = news.map(({ told }) => told?.topics?.[0])
  const shares = Map.groupBy(
    topics.filter((topic) => topic !== undefined),
    (topic) => topic,
  )
  const without = latest.said.passages
    .filter(({ mark, text }) => mark === 'unwanted' && isTelling(text))
    .map(({ text }): PlanLine => ['Without', topicPhraseOf(text)])
  return [
    ALL_TOPICS,
    ...(topics.every(Boolean) ? [ONLY_NAMED] : []),
    ...(isFurther ? without : []),
    ...[...shares].map(([phrase, { length: count }]) => shareLineOf({ phrase, count })),
    ...(isFurther ? [['Moments', 'others'] satisfies PlanLine] : []),
  ]
}

const isNew = ({ becomes }: PlannedClip): boolean => becomes === 'new'

/** A story that a clip tells which went */
function toldOf(clip: Clip, facts: Facts): ToldStory | undefined {
  const parts = facts.partsOf(clip.projectId)
  const [first] = parts
  if (!first) return undefined
  const { titles, scores, topics } = facts.resultsOf([clip.projectId])
  return {
    mediaId: first.mediaId,
    startMs: Math.min(...parts.map(({ startMs }) => startMs)),
    endMs: Math.max(...parts.map(({ endMs }) => endMs)),
    title: titles[0] ?? '',
    score: scores?.[0] ?? null,
    topics: topics?.[0] ? [topics[0]] : [],
  }
}

/** Clips in the order in which everybody counts them */
function inPlace(entries: Entry[], there?: Wish): Entry[] {
  const set = there?.results?.projectIds ?? []
  const placeOf = ({ projectId = '' }: Entry): number => {
    const at = set.indexOf(projectId)
    const next = there?.successors?.[projectId]
    return at >= 0 ? at : next && set.includes(next) ? set.indexOf(next) - 0.5 : set.length
  }
  return entries.toSorted((one, other) => placeOf(one) - placeOf(other))
}

/** What there is to be once a message is done: a plan for it, or clips that only go or come back */
function wishWith(
  wish: Wish,
  entries: Entry[],
  stories: Story[],
  latest: Latest,
  facts: Facts,
): Wish {
  const there = thereIn(wish)
  const news = entries.filter(isNew)
  const made = entries.filter(isMade)
  const ids = (end: PlannedClip['becomes']): string[] =>
    entries.flatMap(({ projectId = [], becomes }) => (becomes === end ? projectId : []))
  if (there && made.length === 0) {
    const back = entries.flatMap(({ projectId, isBack }) => (isBack && projectId) || [])
    const out = ids('replaced')
    if (back.length + out.length === 0) return unchanged({ ...there, talk: wish.talk }, latest)
    const set = there.results!.projectIds
    const next = setAfter([...(there.sets ?? []), set], there.successors ?? {}, { out, back })
    return { ...arranged(there, next, facts), latest: { ...latest, acts: ['tool'], isChange: false } }
  }
  const plan = wish.isDone ? undefined : wish
  const [aspect] = made.map((each) => each.aspect!)
  const isFurther = there !== undefined
  const request =
    news.length > 0
      ? withPlanLines((plan ?? there ?? wish).request, linesOf(news, latest, isFurther))
      : (there ?? wish).request
  const clips = entries.map(({ told: _told, ...clip }): PlannedClip => ({
    ...clip,
    aspect: isMade(clip) && clip.aspect !== aspect ? clip.aspect : undefined,
  }))
  const told = news.flatMap((each) => (each.told?.title ? each.told : []))
  const going = stories
    .flatMap(({ planned }) => planned.flatMap((each) => each.told ?? []))
    .filter((story) => !told.includes(story))
    .map(({ mediaId, startMs, endMs }) => ({ mediaId, startMs, endMs }))
  const touched = [...ids('changed'), ...ids('replaced')]
  const set = there?.results?.projectIds ?? []
  const places = set.flatMap((id, at) => (touched.includes(id) ? at : []))
  const changed = ids('changed')
  return {
    ...(there ?? wish),
    ...(there && keepingOf(there)),
    request,
    goal: 'CLIPS',
    count: made.length,
    isCountOpen: false,
    isDone: undefined,
    aspect,
    clips: there || clips.some((each) => each.aspect ?? each.lasting) ? clips : undefined,
    shows: told,
    refused: [...(plan?.refused ?? []), ...going],
    told: plan?.told,
    before: there ?? wish.before,
    from: there && { ...there, results: facts.resultsOf(changed) },
    isArranged: undefined,
    open: there ? 'changed' : undefined,
    spokenOf: places.length > 0 ? places : undefined,
    latest: {
      ...asChange(latest),
      said: {
        ...latest.said,
        subjects: latest.said.subjects.filter((each) => !/^(?:cut|delete|back|sequence)$/.test(each)),
        passages: latest.said.passages.filter(
          (each: MarkedPassage) => news.length > 0 || isLength(each),
        ),
      },
      spoken: { isOfSome: places.length < set.length, places, count: places.length },
      isOfPlanned: true,
    },
    last: plan && { ...plan, last: undefined },
  }
}

/**
 * What a message makes of clips that are there or planned: a network tells of each story in which shapes it is to
 * be shown from then on, and how many others there are to be. Nothing where it speaks of anything else.
 */
export function wishOfClips(wish: Wish, text: string, facts: Facts): Wish | undefined {
  const there = thereIn(wish)
  if (formOf(wish) !== 'clips' || (there && formOf(there) !== 'clips')) return undefined
  const stories = storiesKnown(wish, facts)
  if (stories.length === 0) return undefined
  const latest = changedWish(there ?? wish, text, facts).latest!
  if (isOfOtherKind(latest)) return undefined
  const { stories: after, added } = clipsAfter(
    text,
    wish.talk?.texts ?? [],
    stories.map(({ known }) => known),
    !wish.isDone,
  )
  ;(globalThis as any).decided = { text, before: wish.talk?.texts ?? [], known: stories.map(({ known }) => ({ ...known, said: known.said.slice(0, 40) })), after, added } // DEBUG
  const isSame = after.every(({ shapes, extent }, at) => {
    const { planned } = stories[at]!.known
    const isAsLong = extent === 'same' || extent === 'planned'
    return isAsLong && shapes.length === planned.length && shapes.every((each) => planned.includes(each))
  })
  if (isSame && added === 0) return unchanged(wish, latest)
  const changesOf = changesIn(latest, text, wish, there ?? wish, facts)
  const known = stories.flatMap((story, at) =>
    entriesFor(story, after[at]!, changesOf, (clip) => toldOf(clip, facts)),
  )
  // Where nobody can tell what is to be cut, that is done by hand.
  const isIdle =
    added === 0 && after.some(isOfExtent) && known.every(({ becomes }) => becomes === 'kept')
  if (isIdle) return unchanged(wish, { ...latest, acts: ['tool'], isByHand: true })
  const aspect = aspectOfNew(latest, known, there, wish)
  const news = topicsOfNew(latest.said, added, stories).map((topic): Entry => ({
    becomes: 'new',
    aspect,
    told: { mediaId: '', startMs: 0, endMs: 0, title: '', score: null, topics: topic ? [topic] : [] },
  }))
  return wishWith(wish, [...inPlace(known, there), ...news], stories, latest, facts)
}
