import { demandRange, endBlockOf, isRangeInMemory } from '../../bytes/index.ts'
import type { DecoderSession, VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { samplesUntil } from './session-reach.ts'
import type { OpenWant } from './session-reach.ts'
import { rangeOf, walkAhead } from './walk-ahead.ts'
import type { FedRanges } from './walk-ahead.ts'

/** Samples that lie in memory, ready to be fed without a wait. */
const NEAR_SAMPLES = 8

/** Up to where the session has to be fed for all of these. */
const furthestOf = (session: DecoderSession, wants: readonly OpenWant[]): number => {
  const last = wants.reduce((furthest, { position }) => Math.max(furthest, position), -1)
  return last < 0
    ? session.nextSubmitSample
    : Math.max(session.nextSubmitSample, samplesUntil(session, last))
}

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
  const near = Math.max(urgent, nextSubmitSample + NEAR_SAMPLES)
  let block: number | undefined
  for (let sample = nextSubmitSample; sample < end; sample += 1) {
    const range = rangeOf(asset, sample)
    if (sample >= near) {
      // Further ahead, one read brings the block with all samples around it.
      const earlier = block
      block = endBlockOf(asset.source, range)
      const isRead = block !== undefined && block === earlier
      if (isRead || isRangeInMemory(asset.source, range)) continue
    }
    const due = runtime.now + (sample > urgent ? (sample - urgent) / outputsPerMs : 0)
    demandRange(runtime.reads, asset.source, range, runtime.now, due)
  }
}

/** Reads samples before their decoders ask for them. */
export const readAhead = (
  store: VideoFrameStore,
  wantsBySession: ReadonlyMap<DecoderSession, readonly OpenWant[]>,
): void => {
  const fed: FedRanges = new Map()
  for (const session of store.sessions) {
    const { asset, startKeyframe, nextSubmitSample, flush } = session
    const ranges = fed.get(asset.key) ?? []
    fed.set(asset.key, ranges)
    ranges.push([startKeyframe, nextSubmitSample])
    if (!flush) readForSession(session, wantsBySession.get(session) ?? [])
  }
  walkAhead(store, fed)
}
