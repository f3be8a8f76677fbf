import type { Extent } from '@kavrix/request-reader'

import {
  fractionIn,
  inDigits,
  isLength,
  msNamed,
  namesWhole,
  type Reading,
} from '../../../../requests/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { lacksOwnWork } from '../../clip-set/own-work.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import { isPutTogether } from '../../clips-together/put-together.ts'
import type { Facts } from '../../facts.ts'
import { staysBeside } from '../../finished-clips/versions-kept.ts'
import { lengthLinesOf } from '../../measures/length-lines.ts'
import { LASTING } from '../../named-clips/lasting-as.ts'
import { placesNamed } from '../../named-clips/named-clips.ts'
import type { Latest, Wish } from '../../wish.ts'
import { namedThere } from '../named/named-there.ts'
import { orderOfNew } from '../named/parts-said.ts'
import { ASPECTS, type Changing } from '../there/planned-clips.ts'
import { SHAPES, toldMsOf } from '../there/planned.ts'
import type { Clip } from '../there/stories-known.ts'
import { cutWanted, shorterAround, toldAsWanted } from './sentences-wanted.ts'
import { toldInLength } from './told-in-length.ts'
import { isWantedWhole, toldWhole, wholeOf } from './whole-stories.ts'

/** How long something is to last that lasts so long now, as a plan tells it */
export function lastingAfter(
  said: Reading,
  extent: Extent,
  lengthMs: number,
  there: Wish,
  facts: Facts,
  /** A limit holds for one that is to be made, also where it keeps to it already. */
  isNew = false,
): string | undefined {
  const step = extent === 'longer' ? 'more' : 'less'
  // "Half as long" is shorter, and "as short as the goat one" says nothing of a step.
  const isOfLength =
    extent === 'lasting' ||
    said.passages.some(
      (each) => isLength(each) && (!said.looks.length || fractionIn(each.text) !== undefined),
    )
  const read: Reading = isOfLength
    ? said
    : {
        ...said,
        looks: { ...said.looks, length: step },
        passages: said.passages.filter((each) => !isLength(each)),
      }
  const clips = presentOf(there, facts)
  const seconds = Math.round(lengthMs / 1_000)
  const state = isNew ? 'plan' : clips.present.state
  const present = { ...clips.present, seconds, state }
  const [line] = lengthLinesOf(read, { ...clips, present, lengthMs, lengthsMs: [lengthMs] })
  if (line) return line[1]
  // One that is as short as that already stays so.
  if (isOfLength && said.passages.some(isLength)) return undefined
  // "Nobody looks at them longer than twenty seconds"
  const [named] = isOfLength ? (LASTING.exec(inDigits(said.text)) ?? []) : []
  const ms = named && msNamed(named, 0)
  return ms ? `about ${Math.round(ms / 1_000)} seconds` : undefined
}

/** "The goat film" is the clip itself, and nothing that is said in it. */
const WHOLE = /\b(?:ones?|clips?|films?|videos?)$/i

/** What a message wants to hear or to keep, unless that names other clips than this one */
function stayingIn({ passages }: Reading, clip: Clip, there: Wish, facts: Facts): string[] {
  const clips = presentOf(there, facts)
  const place = there.results?.projectIds.indexOf(clip.projectId) ?? -1
  return passages.flatMap(({ mark, text }) => {
    if ((mark !== 'wanted' && mark !== 'kept') || WHOLE.test(text)) return []
    const places = placesNamed(text, clips)
    return places.length === 0 || places.includes(place) ? text : []
  })
}

/** A story that a clip tells which went; one that was put together tells none */
function toldOf(clip: Clip, facts: Facts): ToldStory | undefined {
  if (isPutTogether(clip.projectId, facts)) return undefined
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

/** "Shorter, just the crown thing", but not "shorter, just the crown one" */
const ONLY_TOLD =
  /\b(?:shorter|shorten|trim|down)\b[^.!?]*[,:;–-] *(?:so |to |with )?(?:just|only) (?:the|his|her|their|my|our|how|where|when|that (?:he|she|it|they|we|i)\b)(?![^,.!?]*\b(?:ones?|clips?|videos?)\b)/i

/** "Only square, not upright" */
const ONLY = /\b(?:only|just|not|no longer|instead|rather)\b|n['’]t\b/i

/** What else than its shape becomes another in a clip */
export function changingBy(
  latest: Latest,
  text: string,
  plan: Wish,
  there: Wish,
  facts: Facts,
): Changing {
  const said = { text, plan }
  const [aspect] = [latest.said.looks.aspect].filter((each) => each !== 'own')
  const named = namedThere(plan, latest, facts)
  const order = plan.isDone ? orderOfNew(latest, plan, facts) : undefined
  // "One more. The storm. 20 seconds": how long it is to be may be said later.
  const ofNew = order?.passages.some(isLength) || order?.looks.length ? order : undefined
  // "Only the last two": as long as the plan would have made them all
  const planned = plan.isDone ? undefined : plan.clips?.find(({ lasting }) => lasting)?.lasting
  const ids = [...(named?.meant?.keys() ?? [])]
  return {
    isAsPlanned: named !== undefined,
    staysBeside: ({ projectId: id }, wanted) =>
      staysBeside(text, { id, ids, wanted: ASPECTS[wanted], there: there.results }),
    isOnly: ONLY.test(text),
    isMeant: ({ projectId, shape }, clips) => {
      if (named?.sure.has(projectId)) return named.sure.get(projectId)!.extent !== undefined
      // What is sure of the length of one version is said of no other.
      if (clips.some((each) => named?.sure.get(each.projectId)?.extent)) return false
      if (named?.meant) return named.meant.has(projectId)
      const ofShape = clips.filter((each) => aspect && each.shape === SHAPES[aspect])
      return ofShape.length === 0 || ofShape.some((each) => each.shape === shape)
    },
    isWhole: (old, clip) => !lacksOwnWork(old.projectId, clip.projectId, facts),
    ofClip: (clip, extentOfStory, former) => {
      const { projectId } = clip
      const sure = named?.sure.get(projectId) ?? named?.further?.get(projectId)
      if (sure && !sure.extent) return undefined
      // How long one is to be, its own order tells, and not that for another.
      const read = sure?.read ?? named?.lengths?.get(projectId) ?? latest.said
      // Who only says that something is too short wants nothing shorter.
      const isOfMore = extentOfStory === 'shorter' && read.looks.length === 'more'
      const extent = sure?.extent ?? (isOfMore ? 'longer' : extentOfStory)
      const isOfWhole =
        namesWhole(read.text) && !read.passages.some(({ mark }) => mark === 'unwanted')
      if (isOfWhole && (extent === 'cut' || extent === 'longer')) return wholeOf(clip, facts)
      if (extent === 'cut' || (extent === 'shorter' && ONLY_TOLD.test(read.text))) {
        const asLong = lastingAfter(read, 'lasting', clip.lengthMs, there, facts)
        const cut = cutWanted(clip, former, said, facts, asLong)
        const length = asLong ? { lasting: asLong } : undefined
        return cut ? { ...length, cut, isAsLong: true } : length
      }
      const lasting = lastingAfter(read, extent, clip.lengthMs, there, facts) ?? planned
      const cut =
        lasting && shorterAround(clip, stayingIn(read, clip, there, facts), lasting, facts)
      if (cut) return { cut }
      return lasting ? { lasting } : undefined
    },
    ofTold: (told, extent, id) => {
      if (extent === 'cut') return { told: toldAsWanted(told, said, facts) }
      const read = named?.sure.get(id)?.read ?? ofNew ?? latest.said
      const lasting = lastingAfter(read, extent, toldMsOf(told), there, facts, true)
      return { told: toldInLength(told, { read, lasting }, plan, facts), lasting }
    },
    toldOf: (clip) => toldOf(clip, facts),
    wholeOf: (told, whole) => (isWantedWhole(told, text) ? toldWhole(told, whole) : undefined),
  }
}
