/*
 * Runs one decoding pass over a store. Planning comes first, because the coming frames and the
 * open wants are read from the state it leaves. Sessions are then fed in order of need, and
 * reading ahead follows from where they got to, all within one range demand pass.
 */
import { beginRangeDemandPass, endRangeDemandPass } from '../../bytes/index.ts'
import { planVideoDemand } from '../planning/plan-demand.ts'
import type { VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { comingFramesOf } from './coming-frames.ts'
import { readAhead } from './read-ahead.ts'
import { runSession } from './run-session.ts'
import { openWantsBySession } from './session-reach.ts'

/** One step of all decoding of a store: plans, feeds each decoder and reads ahead of them. */
export const dispatchVideoDecodes = (store: VideoFrameStore): void => {
  if (store.reads.disposed) return
  planVideoDemand(store)
  const coming = comingFramesOf(store)
  const wantsBySession = openWantsBySession(store)
  const isUrgent = [...wantsBySession.values()].some((wants) =>
    wants.some(({ need }) => need === NEEDED_NOW),
  )
  const byNeed = [...store.sessions].sort((a, b) =>
    a.need < b.need ? -1 : a.need > b.need ? 1 : 0,
  )
  beginRangeDemandPass(store.reads)
  try {
    for (const session of byNeed) {
      // `byNeed` is a copy, so a session closed earlier in this loop is still in it.
      if (session.closed) continue
      runSession(session, {
        wants: wantsBySession.get(session) ?? [],
        coming: coming.get(session.asset.key) ?? [],
        paused: isUrgent && session.need > NEEDED_NOW,
      })
    }
    readAhead(store, wantsBySession)
  } finally {
    // In `finally`, so that an error in one session cannot leave the demand pass open.
    endRangeDemandPass(store.reads)
  }
}
