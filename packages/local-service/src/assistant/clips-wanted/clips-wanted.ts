import { clipsAfter, type StoryAfter } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import {
  inDigits,
  isLength,
  type MarkedPassage,
  msNamed,
  type PlanLine,
  questionsIn,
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
import { LASTING } from '../lasting-as.ts'
import { arranged, keepingOf } from '../results-wish.ts'
import { changesPlan, type Facts, formOf, type Latest, type Wish } from '../wish.ts'
import { topicsOfNew } from './new-stories.ts'
import { type Changing, type Entry, entriesFor, isOfExtent } from './planned-clips.ts'
import { isTold, type Planned, untold } from './planned.ts'
import { cutWanted, toldAsWanted } from './sentences-wanted.ts'
import { type Clip, storiesKnown, type Story, thereIn } from './stories-known.ts'

/** Said of a plan or of clips, and of none of them */
const OTHER_FORMS = new Set(['summary', 'teaser', 'edit'])

/** What is said of anything else than which clips there are, and what they show */
const isOfOtherKind = ({ acts, said }: Latest): boolean => {
  const { level, family, color, wantsColor } = said.looks
  return (
    said.subjects.includes('sequence') ||
    acts.some((act) => OTHER_FORMS.has(act)) ||
    [level, family, color, wantsColor, said.credits].some(Boolean)
  )
}

const isUntold = ({ told }: Planned): boolean => told !== undefined && !isTold(told)

/** A message after which everything is as it was */
function unchanged(wish: Wish, latest: Latest): Wish {
  const left = latest.acts.filter((act) => !changesPlan([act]))
  const acts: Latest['acts'] = left.length > 0 ? left : ['chat']
  return { ...wish, latest: { ...latest, acts, isChange: false, missed: undefined } }
}

/** How long something is to last that lasts so long now, as a plan tells it */
function lastingAfter(
  { said }: Latest,
  extent: StoryAfter['extent'],
  lengthMs: number,
  there: Wish,
  facts: Facts,
): string | undefined {
  const step = extent === 'longer' ? 'more' : 'less'
  const isOfLength = extent === 'lasting'
  const read: Reading = isOfLength
    ? said
    : {
        ...said,
        looks: { ...said.looks, length: step },
        passages: said.passages.filter((each) => !isLength(each)),
      }
  const clips = presentOf(there, facts)
  const seconds = Math.round(lengthMs / 1_000)
  const present = { ...clips.present, seconds }
  const [line] = lengthLinesOf(read, { ...clips, present, lengthMs, lengthsMs: [lengthMs] })
  // "Nobody looks at them longer than twenty seconds"
  const isUnmarked = isOfLength && !said.passages.some(isLength)
  const [named] = isUnmarked ? (LASTING.exec(inDigits(said.text)) ?? []) : []
  const ms = named && msNamed(named, 0)
  return line?.[1] ?? (ms ? `about ${Math.round(ms / 1_000)} seconds` : undefined)
}

const toldMsOf = ({ startMs, endMs, parts = [{ startMs, endMs }] }: ToldStory): number =>
  parts.reduce((sum, part) => sum + part.endMs - part.startMs, 0)

/** What else than its shape becomes another in a clip */
function changingBy(latest: Latest, text: string, plan: Wish, there: Wish, facts: Facts): Changing {
  const said = { text, plan }
  return {
    ofClip: (clip, extent, former) => {
      if (extent === 'cut') {
        const cut = cutWanted(clip, former, said, facts)
        return cut && { cut }
      }
      const lasting = lastingAfter(latest, extent, clip.lengthMs, there, facts)
      return lasting ? { lasting } : undefined
    },
    ofTold: (told, extent) =>
      extent === 'cut'
        ? { told: toldAsWanted(told, said, facts) }
        : { told, lasting: lastingAfter(latest, extent, toldMsOf(told), there, facts) },
    toldOf: (clip) => toldOf(clip, facts),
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
  const told = news.flatMap((each) => (each.told && isTold(each.told) ? each.told : []))
  const going = stories
    .flatMap(({ planned }) => planned.flatMap((each) => each.told ?? []))
    .filter((story) => isTold(story) && !told.includes(story))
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
      // "One more, and what have I spent so far?"
      acts: ['change', ...questionsIn(latest)],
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
  // Of a film in which nobody speaks, and of a plan that nobody has looked up, only titles and topics are known.
  const isKnown = stories.some(({ isHeard }) => isHeard)
  if (!isKnown || (!there && stories.some(({ planned }) => planned.some(isUntold)))) return undefined
  const latest = changedWish(there ?? wish, text, facts).latest!
  if (isOfOtherKind(latest)) return undefined
  const { stories: after, added } = clipsAfter(
    latest.text,
    wish.talk?.texts ?? [],
    stories.map(({ known }) => known),
    !wish.isDone,
  )
  const isSame = after.every(({ shapes, extent }, at) => {
    const { planned, isPlannedCut } = stories[at]!.known
    const isAsLong = extent === 'planned' || (extent === 'same' && !isPlannedCut)
    return isAsLong && shapes.length === planned.length && shapes.every((each) => planned.includes(each))
  })
  if (isSame && added === 0) return unchanged(wish, latest)
  const changing = changingBy(latest, text, wish, there ?? wish, facts)
  const known = stories.flatMap((story, at) => entriesFor(story, after[at]!, changing))
  // Where nobody can tell what is to be cut, that is done by hand.
  const isIdle =
    added === 0 && after.some(isOfExtent) && known.every(({ becomes }) => becomes === 'kept')
  if (isIdle) return unchanged(wish, { ...latest, acts: ['tool'], isByHand: true })
  const aspect = aspectOfNew(latest, known, there, wish)
  const news = topicsOfNew(latest.said, added, stories).map((topic): Entry => ({
    becomes: 'new',
    aspect,
    told: untold(topic),
  }))
  return wishWith(wish, [...inPlace(known, there), ...news], stories, latest, facts)
}
