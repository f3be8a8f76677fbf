import type {
  AudioClip,
  CaptionStyle,
  Composition,
  GroupChild,
  GroupItem,
  ImageClip,
  Layer,
  RangeSelector,
  RowEffect,
  TextClip,
  TimelineItem,
  Transition,
  VideoClip,
} from './index.ts'
import { TICKS_PER_SECOND } from './time.ts'

/** Small projects for the tests of this package, with times in seconds. */
export const seconds = (count: number) => Math.round(count * TICKS_PER_SECOND)

const placed = (id: string, start: number, length: number) => ({
  id,
  startTicks: seconds(start),
  durationTicks: seconds(length),
  contentInTicks: 0,
})

/** Text animations that reach every letter, word or line in full. */
export const WHOLE_RANGE: RangeSelector = {
  start: 0,
  end: 100,
  offset: 0,
  amount: 100,
  shape: 'square',
  feather: 0,
  easeLow: 0,
  easeHigh: 100,
  mode: 'add',
  order: 'forward',
}

const transform = { x: 960, y: 540, width: 1920, height: 1080 }

export function video(
  id: string,
  start: number,
  length: number,
  fields: Partial<VideoClip> = {},
): VideoClip {
  return {
    kind: 'video',
    ...placed(id, start, length),
    transform,
    wrap: 'clamp',
    video: { assetId: 'film' },
    ...fields,
  }
}

export function image(
  id: string,
  start: number,
  length: number,
  fields: Partial<ImageClip> = {},
): ImageClip {
  const image = { assetId: 'picture' }
  return { kind: 'image', ...placed(id, start, length), transform, image, ...fields }
}

export function text(
  id: string,
  start: number,
  length: number,
  fields: Partial<TextClip> = {},
): TextClip {
  const style = { fontFamily: 'Arimo', fontSize: 40 }
  return {
    kind: 'text',
    ...placed(id, start, length),
    transform,
    text: { value: 'Hello', style, runs: [{ start: 0, end: 5, style: {} }] },
    sizing: { mode: 'bounds' },
    ...fields,
  }
}

export function audio(
  id: string,
  start: number,
  length: number,
  fields: Partial<AudioClip> = {},
): AudioClip {
  return { kind: 'audio', ...placed(id, start, length), audio: { assetId: 'song' }, ...fields }
}

export function group(
  id: string,
  start: number,
  children: GroupChild[],
  fields: Partial<GroupItem> = {},
): GroupItem {
  const { startTicks, contentInTicks } = placed(id, start, 0)
  const position = { x: 0, y: 0 }
  return { kind: 'group', id, startTicks, contentInTicks, transform: position, children, ...fields }
}

export function rowEffect(id: string, start: number, length: number): RowEffect {
  const effect = { shader: { type: 'blur' as const, strength: 4 } }
  return { kind: 'effect', ...placed(id, start, length), effect }
}

export function crossFade(before: number, after = before): Transition {
  return {
    shader: { type: 'cross_dissolve' },
    beforeTicks: seconds(before),
    afterTicks: seconds(after),
  }
}

/** Captions of a project, with no more settings than they need. */
export function captions(transcripts: CaptionStyle['transcripts'] = {}): CaptionStyle {
  return {
    style: { fontFamily: 'Arimo' },
    layout: { maxLines: 2, maxWordsPerLine: 3, maxWidth: 0.8, breakOnSilenceTicks: 0 },
    placement: { x: 0.5, y: 0.8 },
    transcripts,
  }
}

/** Rows by id, from the lowest; the row "main" is the main row. */
export function project(
  rows: Record<string, TimelineItem[]>,
  fields: Partial<Composition> = {},
): Composition {
  const layers: Layer[] = Object.entries(rows).map(([id, clips]) => ({ id, clips }))
  return {
    display: { width: 1920, height: 1080, backgroundColor: '#000000' },
    timeline: { fps: 30, layers, ...('main' in rows && { mainLayerId: 'main' }) },
    ...fields,
  }
}

/** The rows of a project as "id from–to" in seconds. */
export function layoutOf({ timeline }: Composition): Record<string, string> {
  const inSeconds = (ticks: number) => Number((ticks / TICKS_PER_SECOND).toFixed(3))
  return Object.fromEntries(
    [...timeline.layers, ...(timeline.layersAboveCaptions ?? [])].map(({ id, clips }) => [
      id,
      clips
        .map(({ id, startTicks, durationTicks = 0 }) => {
          return `${id} ${inSeconds(startTicks)}–${inSeconds(startTicks + durationTicks)}`
        })
        .join(', '),
    ]),
  )
}

/** Whole numbers below a limit, the same ones for the same seed. */
export function randomFrom(seed: number): (limit: number) => number {
  let state = seed
  return (limit) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * limit)
  }
}
