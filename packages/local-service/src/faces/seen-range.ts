import type { FaceDetections } from '@kavrix/service-records'

import type { SeenVideo } from './face-search.ts'
import { type Light, usualLightOf } from './light.ts'

type Range = { startMs: number; endMs: number }
type Shot = FaceDetections['scenes'][number]

/** What a range shows of a shot for so short a time belongs to the shot beside it. */
const SHORTEST_SHOT_SECONDS = 0.5

/** The shots as far as a range shows them. */
export function shotsWithin(shots: readonly Shot[], { startMs, endMs }: Range): Shot[] {
  const shown = shots
    .map((shot) => ({
      ...shot,
      start: Math.max(shot.start, startMs / 1_000),
      end: Math.min(shot.end, endMs / 1_000),
    }))
    .filter(({ start, end }) => start < end)
  const isSliver = (shot: Shot | undefined): boolean =>
    shown.length > 1 && shot!.end - shot!.start < SHORTEST_SHOT_SECONDS
  if (isSliver(shown[0])) shown.splice(0, 2, { ...shown[1]!, start: shown[0]!.start })
  if (isSliver(shown.at(-1))) shown.splice(-2, 2, { ...shown.at(-2)!, end: shown.at(-1)!.end })
  return shown
}

export const lightWithin = ({ lights }: SeenVideo, { startMs, endMs }: Range): Light | undefined =>
  usualLightOf(lights.filter(({ time }) => time * 1_000 >= startMs && time * 1_000 < endMs))
