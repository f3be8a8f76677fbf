import type { FaceDetections } from '@kavrix/service-records'

import type { SeenVideo } from './face-search.ts'
import type { Look } from './framing.ts'
import { type Light, usualLightOf } from './light.ts'

type Range = { startMs: number; endMs: number }
type Shot = FaceDetections['scenes'][number]

/** Who is shown more briefly is looked for in what the shot shows beside it. */
const SHORTEST_LOOK_SECONDS = 0.5
const LOOK_SECONDS = 2

/** The shots that a range shows something of, and who is seen in them then. */
export const shotsWithin = (
  shots: readonly Shot[],
  { startMs, endMs }: Range,
): (Shot & { look: Look })[] =>
  shots
    .filter((shot) => shot.start * 1_000 < endMs && shot.end * 1_000 > startMs)
    .map((shot) => {
      const start = Math.max(shot.start, startMs / 1_000)
      const end = Math.min(shot.end, endMs / 1_000)
      if (end - start >= SHORTEST_LOOK_SECONDS) return { ...shot, look: { start, end } }
      const look = {
        start: Math.max(shot.start, end - LOOK_SECONDS),
        end: Math.min(shot.end, start + LOOK_SECONDS),
      }
      return { ...shot, look }
    })

export const lightWithin = ({ lights }: SeenVideo, { startMs, endMs }: Range): Light | undefined =>
  usualLightOf(lights.filter(({ time }) => time * 1_000 >= startMs && time * 1_000 < endMs))
