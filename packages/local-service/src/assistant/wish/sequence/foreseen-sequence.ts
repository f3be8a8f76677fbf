import { withStanding } from '@kavrix/service-records'

import { messageLineOf } from '../../../requests/index.ts'
import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import { isJoined, rangeOf } from '../../../runs/record/taken.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted } from '../measures/own-looks.ts'
import type { Wish } from '../wish.ts'
import { asListed } from './as-listed.ts'
import { standingAs } from './clips-brought.ts'
import { knownByName } from './clips-named.ts'
import { type Placing, wordsBringing } from './placing.ts'
import { sequenceIn } from './sequence-in.ts'
import { clipsStandingIn, isOfFilm, type StandingClip, type Story } from './standing-clips.ts'
import { asOrdered } from './with-sequence.ts'

/** Where a message wants clips of which some were found only now */
function placingsOf(wish: Wish, text: string, standing: StandingClip[], facts: Facts) {
  const { placings, latest } = wish
  if (placings ?? latest?.isInSequence ?? latest?.isTogether) return placings
  const counted = thereIn(wish)?.results?.projectIds
  const told = sequenceIn(text, knownByName(standing, facts, counted))?.placings
  const found = standing.filter(({ story, isBrought }) => story && isBrought).map(({ id }) => id)
  // "The goat must be in, and it should come last"
  const isFound = (id: string): boolean => found.includes(id) || wordsBringing(id) !== undefined
  const isOfFound = (each: Placing): boolean =>
    each.to === 'alternating' || ('clips' in each && each.clips.some(isFound))
  return told?.some(isOfFound) ? told : undefined
}

/** "Another one for that, and the drums from the other film": of more than go, one of the same film comes in the place of each. */
function inPlaceOf(going: PlannedClip[], standing: StandingClip[], facts: Facts): StandingClip[] {
  const added = standing
    .filter(({ story, isBrought }) => story && isBrought)
    .toSorted((one, other) => Number(one.at) - Number(other.at))
  const places = going.filter(({ isOut }) => !isOut)
  if (added.length <= places.length) return standing
  return places.reduce((all, { projectId = '' }, place) => {
    const [film] = facts.filmsIn(projectId)
    const isSame = (clip: StandingClip): boolean => !!film && isOfFilm(clip, film, facts)
    const [own, ...others] = added.slice(places.length).filter(isSame)
    const next = added[place]!
    if (isSame(next) || !own || others.length > 0) return all
    return all.map((clip) => (clip === next ? own : clip === own ? next : clip))
  }, standing)
}

/** What a plan was found to show, in the order in which the message that orders it wants its clips; `known` was planned before. */
export function foreseenInSequence(
  brief: Brief,
  wish: Wish,
  message: string,
  known: Story[],
  facts: Facts,
): { brief: Brief; latest: Wish['latest'] } {
  const clips = clipsWanted({ ...wish, clips: brief.clips, count: brief.outputs })
  const stories = (brief.results ?? [])
    .filter(({ projectId, parts }) => !projectId && !isJoined(parts))
    .map(({ parts, title, topics }): Story => ({ ...rangeOf(parts), title, topics }))
  if (stories.length === 0 || clips.some(({ joins }) => joins))
    return { brief, latest: wish.latest }
  const text = messageLineOf(wish.latest?.besideOrderWithin ?? message)
  const standing = clipsStandingIn(clips, stories, known)
  // What comes in the place of another clip stands there.
  const going = clips.filter(({ becomes }) => becomes === 'replaced')
  const inPlace = inPlaceOf(going, standing, facts)
  const isDone = going.length > 0 || wish.latest?.isInSequence
  const listed = isDone ? inPlace : asListed(standing, text)
  const placings = placingsOf(wish, text, listed, facts)
  const ordered = placings && standingAs(placings, listed, { films: brief.media, facts })
  const next = ordered ?? listed
  const isOther = next.some((clip, at) => clip !== listed[at])
  const isTold =
    wish.latest && ordered && (isOther || wish.latest?.said.subjects.includes('sequence'))
  const isSame = next.every((clip, at) => clip === standing[at])
  return {
    brief: isSame
      ? brief
      : withStanding(
          brief,
          next.map(({ at }) => at),
        ),
    latest: isTold ? asOrdered(wish.latest!) : wish.latest,
  }
}
