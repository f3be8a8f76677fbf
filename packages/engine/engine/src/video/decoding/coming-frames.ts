import { nextUpcoming } from '../planning/upcoming-frames.ts'
import { frameCopyKey } from '../state/frame-copies.ts'
import { positionOfRequest } from '../state/frame-requests.ts'
import type { DecoderSession, VideoFrameStore } from '../state/frame-store.ts'
import { needAhead } from '../state/needs.ts'
import { frameKeyOf, sampleAtPosition } from '../state/positions.ts'
import type { OpenWant } from './session-reach.ts'

/** A frame that a playhead asks for next, as far as it is not planned yet. */
export type ComingFrame = { position: number; need: number; copyKeys: string[] }

/** By media key. */
export const comingFramesOf = ({ lookaheads }: VideoFrameStore): Map<string, ComingFrame[]> => {
  const coming = new Map<string, ComingFrame[]>()
  for (const [lookahead, walk] of lookaheads) {
    const entry = nextUpcoming(lookahead, walk)
    for (const request of entry?.requests ?? []) {
      const { key } = request.asset
      const frames = coming.get(key) ?? []
      coming.set(key, frames)
      frames.push({
        position: positionOfRequest(request),
        need: needAhead(lookahead, entry!.ticks),
        copyKeys: request.copies.map(frameCopyKey),
      })
    }
  }
  return coming
}

/**
 * Whether feeding on would give out frames that a playhead asks for but that are not planned yet:
 * they would be dropped, and decoded once more.
 */
export const wouldPassUnplanned = (
  { runtime, asset, nextSubmitSample }: DecoderSession,
  from: OpenWant,
  coming: readonly ComingFrame[],
): boolean => {
  const first = Math.min(
    ...coming.map(({ position }) => position).filter((position) => position >= from.position),
  )
  if (first === Infinity) return false
  let position = from.position
  for (; sampleAtPosition(asset, position) <= nextSubmitSample; position += 1) {
    if (position < first) continue
    const want = runtime.wanted.get(frameKeyOf(asset, position))
    if (!want) return true
    const lacksCopy = coming.some(
      (frame) =>
        frame.position === position &&
        frame.need <= want.need &&
        frame.copyKeys.some((key) => !want.copies.has(key)),
    )
    if (lacksCopy) return true
  }
  return false
}
