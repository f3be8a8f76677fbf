import { withStanding } from '@kavrix/service-records'

import { tellingStemsIn, wordsIn } from '../../../english/words.ts'
import { messageLineOf } from '../../../requests/index.ts'
import type { Brief } from '../../../runs/brief.ts'
import { isJoined, rangeOf } from '../../../runs/record/taken.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted } from '../measures/own-looks.ts'
import type { Wish } from '../wish.ts'
import { standingAs } from './clips-brought.ts'
import { knownByName } from './clips-named.ts'
import type { Placing } from './placings.ts'
import { sequenceIn } from './sequence-in.ts'
import { clipsStandingIn, type StandingClip, type Story } from './standing-clips.ts'
import { asOrdered } from './with-sequence.ts'

/** Small words may stand between those that tell it. */
const ROOM = 4

/** Where in a text something is asked for that is known by this name: where most of its words stand together */
function placeSaid(topic: string, said: string[][]): number {
  const stems = [...new Set(tellingStemsIn(topic))]
  const counts = said.map((word, at) => {
    const near = said.slice(at, at + stems.length + ROOM).flat()
    return stems.some((stem) => word.includes(stem))
      ? stems.filter((stem) => near.includes(stem)).length
      : 0
  })
  const most = Math.max(0, ...counts)
  return most * 2 < stems.length || most === 0 ? Infinity : counts.indexOf(most)
}

/** Who lists stories gets them so; what was left to choose comes behind them, as its film tells it. */
function asListed(standing: StandingClip[], text: string): StandingClip[] {
  const said = wordsIn(text).map(tellingStemsIn)
  const listed = standing.filter(({ story, isBrought }) => story && isBrought)
  const placeOf = ({ story }: StandingClip): number =>
    Math.min(...(story!.topics ?? []).map((topic) => placeSaid(topic, said)), Infinity)
  const inTurn = listed.toSorted((one, other) => {
    const [at, place] = [placeOf(one), placeOf(other)]
    return at === place ? 0 : at - place
  })
  return standing.map((clip) => (listed.includes(clip) ? inTurn.shift()! : clip))
}

/** Where a message wants clips of which some were found only now */
function placingsOf(wish: Wish, text: string, standing: StandingClip[], facts: Facts) {
  const { placings, latest } = wish
  if (placings ?? latest?.isInSequence ?? latest?.isTogether) return placings
  const counted = thereIn(wish)?.results?.projectIds
  const told = sequenceIn(text, knownByName(standing, facts, counted))?.placings
  const found = standing.filter(({ story, isBrought }) => story && isBrought).map(({ id }) => id)
  const isOfFound = (each: Placing): boolean =>
    'clips' in each && each.clips.some((id) => found.includes(id))
  return told?.some(isOfFound) ? told : undefined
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
  const text = messageLineOf(message)
  const standing = clipsStandingIn(clips, stories, known)
  // What comes in the place of another clip stands there.
  const isReplacing = clips.some(({ becomes }) => becomes === 'replaced')
  const listed = isReplacing ? standing : asListed(standing, text)
  const placings = placingsOf(wish, text, listed, facts)
  const ordered = placings && standingAs(placings, listed, { films: brief.media, facts })
  const next = ordered ?? listed
  const isOther = next.some((clip, at) => clip !== listed[at])
  const isTold = ordered && (isOther || wish.latest?.said.subjects.includes('sequence'))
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
