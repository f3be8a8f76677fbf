/*
 * Finds the next moment that is worth planning, for one playhead or for the nearest of several.
 * Each walk keeps the moments that were asked for but not planned yet; passed ones are dropped
 * first, and new ones are fetched only when the kept ones run out. Yielding a moment does not
 * remove it, so the caller must take it off the walk once it is planned.
 */
import type { UpcomingFrames, UpcomingWalk, VideoLookahead } from '../state/frame-store.ts'
import { DECODED_SECONDS, secondsAhead } from '../state/needs.ts'

const dropPassed = (lookahead: VideoLookahead, { offered }: UpcomingWalk): void => {
  // With the playhead at 20, moments at 10, 20 and 30 leave only 30.
  const passed = offered.findIndex(({ ticks }) => ticks > lookahead.ticks)
  offered.splice(0, passed === -1 ? offered.length : passed)
}

const askForMore = (lookahead: VideoLookahead, walk: UpcomingWalk): boolean => {
  const entry = lookahead.next(Math.max(walk.after, lookahead.ticks))
  if (!entry) return false
  walk.offered.push(entry)
  walk.after = entry.ticks
  return true
}

/** The coming frames that are not planned yet, as far ahead as it is worth looking. */
export function* upcomingFrames(
  lookahead: VideoLookahead,
  walk: UpcomingWalk,
): Generator<UpcomingFrames> {
  dropPassed(lookahead, walk)
  for (let place = 0; ; place += 1) {
    if (place === walk.offered.length && !askForMore(lookahead, walk)) return
    const entry = walk.offered[place]!
    // A moment too far ahead stays in the walk and is looked at again later.
    if (secondsAhead(lookahead, entry.ticks) > DECODED_SECONDS) return
    yield entry
  }
}

export const nextUpcoming = (
  lookahead: VideoLookahead,
  walk: UpcomingWalk,
): UpcomingFrames | undefined => upcomingFrames(lookahead, walk).next().value ?? undefined

export type NearestUpcoming = {
  lookahead: VideoLookahead
  walk: UpcomingWalk
  entry: UpcomingFrames
}

/** Of all playheads, the one whose next frames come first. */
export const nearestUpcoming = (
  lookaheads: ReadonlyMap<VideoLookahead, UpcomingWalk>,
): NearestUpcoming | undefined => {
  let nearest: NearestUpcoming | undefined
  let least = Infinity
  for (const [lookahead, walk] of lookaheads) {
    const entry = nextUpcoming(lookahead, walk)
    // On a tie the playhead that comes first in the map wins.
    if (!entry || secondsAhead(lookahead, entry.ticks) >= least) continue
    least = secondsAhead(lookahead, entry.ticks)
    nearest = { lookahead, walk, entry }
  }
  return nearest
}
