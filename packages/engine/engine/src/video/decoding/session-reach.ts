import { decodingNeed, needsDecoding } from '../planning/held-copies.ts'
import type { DecoderSession, FrameWant, VideoFrameStore } from '../state/frame-store.ts'
import { sampleAtPosition, samplesToOutput } from '../state/positions.ts'

/** What a decoder session can still do for a position. */

export const canStillOutput = (session: DecoderSession, position: number): boolean =>
  position >= session.nextOutputFrame && !session.outputAhead.has(position)

export const isSampleFed = (session: DecoderSession, position: number): boolean =>
  sampleAtPosition(session.asset, position) < session.nextSubmitSample

export const samplesUntil = (session: DecoderSession, position: number): number =>
  samplesToOutput(session.asset, session.startKeyframe, position)

export const isFedFor = (session: DecoderSession, position: number): boolean =>
  session.nextSubmitSample >= samplesUntil(session, position)

export const wasSkipped = (session: DecoderSession, position: number): boolean =>
  session.skippedOutput.some(({ from, to }) => position >= from && position < to)

/** The frame is on its way out of its session. */
export const isInFlight = ({ session, position }: FrameWant): boolean =>
  session !== undefined && !session.closed && canStillOutput(session, position)

/** Comes out on the way to a frame that was needed now, whether it is wanted or not. */
export const comesOutAnyway = ({ asset, givenNow }: DecoderSession, position: number): boolean =>
  position > givenNow.frame && sampleAtPosition(asset, position) < givenNow.sample

/** A position that is wanted of a session, and how much. */
export type OpenWant = { position: number; need: number; isAhead: boolean }

/** What every session of a store still has to give out. */
export const openWantsBySession = (store: VideoFrameStore): Map<DecoderSession, OpenWant[]> => {
  const bySession = new Map<DecoderSession, OpenWant[]>()
  for (const session of store.sessions) bySession.set(session, [])
  for (const want of store.wanted.values()) {
    if (!isInFlight(want) || !needsDecoding(store, want)) continue
    const { position, pulls } = want
    const need = decodingNeed(store, want)
    bySession.get(want.session!)?.push({ position, need, isAhead: pulls.size > 0 })
  }
  return bySession
}
