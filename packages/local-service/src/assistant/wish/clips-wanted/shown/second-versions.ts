import type { Extent } from '@kavrix/request-reader'

import { doOverlap, lengthOf, type Stretch } from '../../../../choosing/index.ts'
import { isLength, namesWhole, type Reading, shapeIn } from '../../../../requests/index.ts'
import { ALL } from '../../clips-spoken-of/clips-meant.ts'
import { presentOf, type PresentPlan } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { namesVersion, wantsBoth, withoutKeeping } from '../../finished-clips/versions-kept.ts'
import { isOfClip } from '../../marked.ts'
import { changedWish } from '../../message/changed-wish.ts'
import { placesAbout } from '../../named-clips/clips-about.ts'
import { namesNone, placesNamed } from '../../named-clips/named-clips.ts'
import type { Latest, Wish } from '../../wish.ts'
import { isOrder, partsSaidIn } from '../named/parts-said.ts'
import { ASPECTS, type Changes, type Entry } from '../there/planned-clips.ts'
import type { Clip, Story } from '../there/stories-known.ts'
import { changingBy } from './changes-wanted.ts'
import { cutWanted } from './sentences-wanted.ts'
import { wholeOf } from './whole-stories.ts'

const SAME = /\bsame (?:one|clip|story)\b/i
const WITH = /\b(?:with|including)\b/i
/** "The long one back" is none that is there. */
const OF_LENGTH = /\b(?:long|short|uncut|full|whole)/i
const FORMS = /\b(?:summar\w+|teaser|trailer|highlights)\b/i
const SHORT = /\bshort(?:er)?\b/i
const LONG = /\blong(?:er)?\b/i
const RETURNING = /\b(?:back|restore\w*|where(?:['’]s| is| are))\b/i
/** What differs by less shows the same sentences. */
const SAME_MS = 400

type Lengthy = Pick<Clip, 'lengthMs'>
const areAsLong = (one: Lengthy, other: Lengthy): boolean =>
  Math.abs(one.lengthMs - other.lengthMs) < SAME_MS

/** The clips of which a message wants another version, by their places: without a name, the one that came last */
function placesMeant({ text, acts, passages }: Reading, present: PresentPlan): number[] {
  // What only comes close to a name is said of what the new version shows.
  const clips = { ...present, meant: undefined }
  const all = [...clips.titles.keys()]
  if (ALL.test(text)) return all
  const { spokenOf = [], newest } = clips
  const last = ([newest, spokenOf].find(({ length }) => length > 0) ?? all).slice(-1)
  if (SAME.test(text)) return last
  const named = passages
    .filter((each) => isOfClip(each) && !namesNone(each.text) && !OF_LENGTH.test(each.text))
    .flatMap((each) => placesNamed(each.text, clips))
  if (named.length > 0) return [...new Set(named)]
  const about = placesAbout(text, clips).slice(-1)
  // "One more about the van" is no version of any.
  const isOfOther = acts.includes('more') && !namesVersion(text)
  return about.length > 0 || isOfOther ? about : last
}

/** Earlier versions of a clip in its shape, the latest last */
function formerOf(clip: Clip, stories: Story[], facts: Facts): Clip[] {
  const own = facts.partsOf(clip.projectId)
  const isTogether = stories.find(({ clips }) => clips.includes(clip))?.isTogether
  return stories
    .flatMap((story) => (story.isTogether === isTogether ? story.former : []))
    .filter(
      ({ projectId, shape }) =>
        shape === clip.shape &&
        facts
          .partsOf(projectId)
          .some((part) =>
            own.some((each) => each.mediaId === part.mediaId && doOverlap(each, part)),
          ),
    )
}

function extentOf({ text, passages, looks }: Reading): Extent | undefined {
  if (passages.some(isLength)) return 'lasting'
  if (looks.length === 'less' || SHORT.test(text)) return 'shorter'
  return looks.length || LONG.test(text) ? 'longer' : undefined
}

const lengthOfAll = (parts: Stretch[]): number =>
  parts.reduce((sum, part) => sum + lengthOf(part), 0)

/** The earlier version of a clip that is as long as these parts together */
export const versionShowing = (
  parts: Stretch[],
  clip: Clip,
  stories: Story[],
  facts: Facts,
): Clip | undefined =>
  formerOf(clip, stories, facts).findLast((each) =>
    areAsLong(each, { lengthMs: lengthOfAll(parts) }),
  )

type Said = { order: string; latest: Latest; there: Wish }

/** What tells another version from the clip that is there; nothing where nobody can tell */
function changesFor(
  clip: Clip,
  former: Clip[],
  { order, latest, there }: Said,
  facts: Facts,
): Changes | undefined {
  if (namesWhole(order)) return wholeOf(clip, facts)
  const extent = extentOf(latest.said)
  if (extent) return changingBy(latest, order, there, there, facts).ofClip(clip, extent, former)
  const cut = cutWanted(clip, former, { text: order, plan: there }, facts)
  // "With the solution", which nobody calls so, is what the clip lacks.
  const isOfMore = WITH.test(order)
  const isLess = !cut || lengthOfAll(cut.parts) < clip.lengthMs
  return isOfMore && isLess ? wholeOf(clip, facts) : cut && { cut }
}

/** The version of a clip that a message wants beside it: one that went comes back where it shows just that. */
function entryFor(clip: Clip, stories: Story[], said: Said, facts: Facts): Entry | undefined {
  const former = formerOf(clip, stories, facts)
  const changes = changesFor(clip, former, said, facts)
  const lengthMs = changes?.cut && lengthOfAll(changes.cut.parts)
  const others = former.filter((each) => !areAsLong(each, clip))
  const same = others.findLast((each) => lengthMs && areAsLong(each, { lengthMs }))
  const old = same ?? (RETURNING.test(said.order) ? others.at(-1) : undefined)
  if (old) return { projectId: old.projectId, becomes: 'kept', isBack: true }
  if (!changes) return undefined
  const { projectId, shape } = clip
  const isAsLong = !changes.lasting
  return {
    projectId,
    becomes: 'changed',
    aspect: ASPECTS[shape],
    isAsLong,
    ...changes,
    isBeside: true,
  }
}

/**
 * What there is to be where a message wants another version of a clip in the same shape, and keeps the one that is
 * there. Nothing where it orders anything else.
 */
export function secondVersions(
  wish: Wish,
  latest: Latest,
  stories: Story[],
  facts: Facts,
): Entry[] | undefined {
  const { text, acts } = latest.said
  const isOfMore = acts.includes('more') && namesWhole(text)
  if (!wish.isDone || FORMS.test(text) || !(wantsBoth(text) || isOfMore)) return undefined
  const order = withoutKeeping(text)
  const own = changedWish(wish, order, facts).latest!
  const clips = presentOf(wish, facts)
  const { aspect } = own.said.looks
  const orders = partsSaidIn(own.said, own.said.passages, clips).filter(
    (part) => isOrder(part) && part.names.some((each) => !namesNone(each.text)),
  )
  const isOfOthers = own.said.subjects.includes('delete') || own.acts.includes('others')
  // Of another shape, the version is known by that.
  const isShaped = (aspect ?? shapeIn(order)) !== undefined
  if (!order || isShaped || isOfOthers || orders.length > 1) return undefined
  const ids = wish.results!.projectIds
  const there = stories.flatMap((story) => story.clips)
  const entries = placesMeant(own.said, clips).flatMap((at) => {
    const clip = there.find(({ projectId }) => projectId === ids[at])
    return (clip && entryFor(clip, stories, { order, latest: own, there: wish }, facts)) ?? []
  })
  if (entries.length === 0) return undefined
  const isNamed = (id: string): boolean => entries.some(({ projectId }) => projectId === id)
  const kept = ids
    .filter((id) => !isNamed(id))
    .map((projectId): Entry => ({ projectId, becomes: 'kept' }))
  return [...kept, ...entries]
}
