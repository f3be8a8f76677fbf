import { clipsJoinedIn } from '@kavrix/service-records'

import type { Part } from '../../choosing/index.ts'
import type { ShownPart as OwnPart } from '../../projects/shown-parts.ts'
import { isJoined, rangeOf, type Taken } from './taken.ts'

/** The part of its film that is a clip's own among others of which one was put together */
function roomOf(clip: Part, others: Part[]): Part {
  const own = others.filter(({ mediaId }) => mediaId === clip.mediaId)
  const isFirst = own.every(({ startMs }) => startMs >= clip.startMs)
  const next = own.flatMap(({ startMs }) => (startMs > clip.startMs ? startMs : []))
  return {
    ...clip,
    startMs: isFirst ? 0 : clip.startMs,
    endMs: Math.max(clip.endMs, Math.min(...next)),
  }
}

const within = (part: OwnPart, room: Part): OwnPart[] => {
  const startMs = Math.max(part.startMs, room.startMs)
  const endMs = Math.min(part.endMs, room.endMs)
  return part.mediaId === room.mediaId && endMs > startMs ? [{ ...part, startMs, endMs }] : []
}

/**
 * What a result shows once its owner has cut it: who has done so has chosen what is said in it. One that was put
 * together still shows its clips in their order.
 */
export function partsAsCut(parts: Taken[], own: OwnPart[]): Taken[] {
  const { topics, mediaId, result } = parts[0]!
  const isChosen = { result, topics, isExact: true as const }
  if (!isJoined(parts)) {
    // Beside other films, nobody can tell what is left of its own.
    const isOfFilm = own.length > 0 && own.every((part) => part.mediaId === mediaId)
    return isOfFilm ? own.map((part) => ({ ...part, ...isChosen })) : parts
  }
  const clips = clipsJoinedIn(parts).map((clip) => rangeOf(clip))
  const left = clips
    .map((clip) => own.flatMap((part) => within(part, roomOf(clip, clips))))
    .filter(({ length }) => length > 0)
  const cut = left.flatMap((clip, place) =>
    clip.map(({ isCut, ...part }, at): Taken => {
      const follows = at === 0 ? place > 0 && { isJoint: true as const } : isCut && { isCut }
      return { ...part, ...follows, ...isChosen }
    }),
  )
  return cut.length > 0 ? cut : parts
}
