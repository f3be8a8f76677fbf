import { demandRange } from '../../bytes/index.ts'
import type { DecoderSession, VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { openWantsBySession, samplesUntil } from './session-reach.ts'
import type { OpenWant } from './session-reach.ts'
import { rangeOf, walkAhead } from './walk-ahead.ts'
import type { FedRanges } from './walk-ahead.ts'

const furthestOf = (session: DecoderSession, wants: readonly OpenWant[]): number =>
  Math.max(
    session.nextSubmitSample,
    ...wants.map(({ position }) => samplesUntil(session, position)),
  )

/** Has the samples that the session will take read by the time it takes them. */
const readForSession = (session: DecoderSession, wants: readonly OpenWant[]): void => {
  const { runtime, asset, fed, nextSubmitSample } = session
  const urgent = furthestOf(
    session,
    wants.filter(({ need }) => need === NEEDED_NOW),
  )
  const ahead = furthestOf(
    session,
    wants.filter(({ isAhead }) => isAhead),
  )
  const outputsPerMs = fed.ms > 0 ? fed.outputs / fed.ms : 0
  const end = Math.max(urgent, outputsPerMs > 0 ? ahead : Math.min(ahead, urgent + 1))
  for (let sample = nextSubmitSample; sample < end; sample += 1) {
    const due = runtime.now + (sample > urgent ? (sample - urgent) / outputsPerMs : 0)
    demandRange(runtime.reads, asset.source, rangeOf(asset, sample), runtime.now, due)
  }
}

/** Reads samples before their decoders ask for them. */
export const readAhead = (store: VideoFrameStore): void => {
  const fed: FedRanges = new Map()
  const wantsBySession = openWantsBySession(store)
  for (const session of store.sessions) {
    const { asset, startKeyframe, nextSubmitSample, flush } = session
    const ranges = fed.get(asset.key) ?? []
    fed.set(asset.key, ranges)
    ranges.push([startKeyframe, nextSubmitSample])
    if (!flush) readForSession(session, wantsBySession.get(session) ?? [])
  }
  walkAhead(store, fed)
}
