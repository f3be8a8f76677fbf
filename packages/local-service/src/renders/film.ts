import { type Fields, isFields } from '../server/fields.ts'

/** One stretch of a video on the main row, as ffmpeg needs it. Lengths are in seconds. */
export type FilmCut = {
  assetId: string
  start: number
  length: number
  speed: number
  hasSound: boolean
  box: { x: number; y: number; width: number; height: number }
  crop: { left: number; top: number; right: number; bottom: number }
}

export type Film = { width: number; height: number; cuts: FilmCut[]; sources: Map<string, string> }

const TICKS_PER_SECOND = 705_600_000

/**
 * The plain film in a document: the videos of its main row, placed, cropped and cut. Texts,
 * effects and further rows are the editor's own art and stay out of it.
 */
export function filmOf({ project, media }: Fields): Film {
  const { display, timeline } = fieldsOf(project)
  const { mainLayerId, layers } = fieldsOf(timeline)
  const main = listOf(layers).find(({ id }) => id === mainLayerId) ?? listOf(layers)[0]
  const { width, height } = fieldsOf(display)
  return {
    width: numberOf(width, 1080),
    height: numberOf(height, 1920),
    cuts: listOf(main?.clips)
      .filter(({ kind }) => kind === 'video')
      .map(cutOf),
    sources: new Map(
      listOf(media).map(({ id, source }) => [String(id), String(fieldsOf(source).url ?? '')]),
    ),
  }
}

function cutOf(clip: Fields): FilmCut {
  const { x, y, width, height } = fieldsOf(clip.transform)
  const { left, top, right, bottom } = fieldsOf(clip.crop)
  const { muted, gain } = fieldsOf(clip.audio)
  return {
    assetId: String(fieldsOf(clip.video).assetId),
    start: Math.max(0, numberOf(clip.contentInTicks) / TICKS_PER_SECOND),
    length: numberOf(clip.durationTicks) / TICKS_PER_SECOND,
    speed: numberOf(clip.speed, 1),
    hasSound: isFields(clip.audio) && muted !== true && gain !== 0,
    box: { x: numberOf(x), y: numberOf(y), width: numberOf(width), height: numberOf(height) },
    crop: {
      left: numberOf(left),
      top: numberOf(top),
      right: numberOf(right),
      bottom: numberOf(bottom),
    },
  }
}

const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {})

const listOf = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isFields) : [])

const numberOf = (value: unknown, fallback = 0): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : fallback
