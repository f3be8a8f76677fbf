import {
  besideWhole,
  EXCEPTING,
  isLength,
  namesWhole,
  type Reading,
  shapesSaidIn,
} from '../../../../requests/index.ts'
import { ALL } from '../../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import { placesAbout } from '../../named-clips/clips-about.ts'
import { placesNamed } from '../../named-clips/named-clips.ts'
import type { Latest, Wish } from '../../wish.ts'
import { partsSaidIn, type Said } from '../named/parts-said.ts'
import { ASPECTS, type Entry } from '../there/planned-clips.ts'
import type { Clip, Story } from '../there/stories-known.ts'
import { versionShowing } from './second-versions.ts'
import { wholeOf } from './whole-stories.ts'

/** What else a reader may take from that: of "all but the goat", nothing goes */
const BESIDE = /^(?:back|cut|upright|wide|square)$/
const ALL_BUT = new RegExp(String.raw`\b${EXCEPTING}\b`, 'i')

/** Whether a message orders nothing but that clips which are there show all of their stories */
function isOfWholes({ text, acts, subjects, passages, looks }: Reading, isOfOne = false): boolean {
  const isOfThere = passages.every(
    ({ mark }) => mark === 'results' || mark === 'kept' || mark === 'wanted',
  )
  const isExcepting = ALL_BUT.test(text)
  return (
    namesWhole(text) &&
    acts.every((act) => act === 'change' || act === 'edit' || act === 'tool') &&
    subjects.every(
      (each) =>
        BESIDE.test(each) || (isExcepting && each === 'delete') || (isOfOne && each === 'join'),
    ) &&
    isOfThere &&
    !passages.some(isLength) &&
    looks.level === undefined &&
    shapesSaidIn(text).length === 0
  )
}

/** "Only change the goat and the van: whole story" */
const isOnlyNaming = ({ read, besides }: Said, clips: NamedClips): boolean =>
  besides.every(({ mark, text }) => mark === 'wanted' && placesAbout(text, clips).length > 0) &&
  (read.looks.length ?? read.looks.aspect ?? read.looks.level) === undefined

/** The places of those that it means: "all but the goat", "that one" */
function placesMeant({ said, spoken }: Latest, there: Wish, facts: Facts): number[] {
  const clips = presentOf(there, facts)
  const rest = besideWhole(said.text)
  const [named, excepted] = rest.split(ALL_BUT)
  if (excepted && ALL.test(named!)) {
    const left = placesNamed(excepted.replace(/^\W+/, ''), clips)
    return [...clips.titles.keys()].filter((at) => !left.includes(at))
  }
  if (spoken.places.length > 0) return spoken.places
  const about = placesAbout(rest, { ...clips, meant: undefined })
  if (about.length > 0 || ALL.test(rest)) return about.length > 0 ? about : [...clips.titles.keys()]
  return clips.spokenOf ?? clips.newest
}

/** All of the story that a clip tells in part: an earlier version comes back that shows it */
function entriesFor(clip: Clip, stories: Story[], facts: Facts): Entry[] {
  const { projectId, shape } = clip
  const changes = wholeOf(clip, facts)
  if (!changes?.cut) return [{ projectId, becomes: 'kept' }]
  const old = versionShowing(changes.cut.parts, clip, stories, facts)
  return old
    ? [
        { projectId: old.projectId, becomes: 'kept', isBack: true },
        { projectId, becomes: 'replaced', isOut: true },
      ]
    : [{ projectId, becomes: 'changed', aspect: ASPECTS[shape], isAsLong: true, ...changes }]
}

/**
 * What there is to be where a message wants finished clips in full: "all of them whole again, except the goat". Nothing where
 * it orders anything else, or they are whole already.
 */
export function clipsInFull(
  there: Wish,
  latest: Latest,
  stories: Story[],
  facts: Facts,
): Entry[] | undefined {
  const { said, spoken } = latest
  // "Make the goat one whole" puts nothing together.
  const isOfOne = spoken.places.length === 1
  if (!there.isDone || !there.results || !isOfWholes(said, isOfOne)) return undefined
  const clips = presentOf(there, facts)
  const parts = partsSaidIn(said, said.passages, clips)
  if (!parts.every((part) => isOfWholes(part.read, isOfOne) || isOnlyNaming(part, clips)))
    return undefined
  const ids = there.results.projectIds
  const meant = placesMeant(latest, there, facts).map((at) => ids[at])
  const known = stories.filter(({ isTogether }) => !isTogether).flatMap((story) => story.clips)
  const entries = ids.flatMap((projectId): Entry[] => {
    const clip = known.find((each) => each.projectId === projectId && meant.includes(projectId))
    return clip ? entriesFor(clip, stories, facts) : [{ projectId, becomes: 'kept' }]
  })
  return entries.some(({ becomes }) => becomes !== 'kept') ? entries : undefined
}
