/*
 * Builds saved projects for the tests in the stored shape and converts them. The builders nest:
 * clips go into rows, and rows into `convert`, which wraps them in a project, freezes it and runs
 * the real conversion. The result comes back with lookups by item and by row, so that tests can
 * compare short values.
 */
import { allLayers, TICKS_PER_SECOND, type TimelineItem, walkItems } from '@kavrix/editor-document'

import type { SavedRecord } from '../../saved-values.ts'
import { convertStoredProject } from '../convert-project.ts'
import type { MediaSize } from '../frames/measure-frame-media.ts'

export const ticks = (seconds: number) => Math.round(seconds * TICKS_PER_SECOND)
export const FRAME = 1 / 30

/**
 * `data` is written as a plain object here and becomes the list of key and value pairs that custom
 * data is stored as.
 */
type Fields = SavedRecord & { style?: SavedRecord; data?: SavedRecord }

/** A 1000 by 500 picture at (500, 250); `data` becomes its custom data. */
export function clip(
  type: string,
  id: string,
  [from, to]: number[],
  { style, data, ...fields }: Fields = {},
): SavedRecord {
  // The remaining fields come last and can replace any default, such as `mediaDataId`. The style
  // is merged key by key instead, so a test can change the scale and keep the size.
  return {
    id,
    type,
    mediaDataId: 'film',
    startTime: from,
    duration: to! - from!,
    style: { width: 1000, height: 500, position: [500, 250], scale: [1, 1], ...style },
    customData: Object.entries(data ?? {}),
    ...fields,
  }
}

export const video = (id: string, span: number[], fields?: Fields) =>
  clip('video', id, span, fields)
export const image = (id: string, span: number[], fields?: Fields) =>
  clip('image', id, span, fields)

export function row(
  id: string,
  clips: SavedRecord[],
  { data, ...fields }: Fields = {},
): SavedRecord {
  return { id, clips, customData: Object.entries(data ?? {}), ...fields }
}

/**
 * Passing `data` in `fields` replaces the whole object, and the `mainLayer` mark goes with it.
 */
export const mainRow = (clips: SavedRecord[], fields?: Fields) =>
  row('main', clips, { data: { mainLayer: true }, ...fields })

/**
 * Give an `id` when one effect is used twice, or both share the effect's name.
 */
export function effect(effectId: string, uniforms: SavedRecord = {}, id = effectId): SavedRecord {
  return { id, effectId, properties: Object.entries(uniforms) }
}

export function animator(tracks: Record<string, [time: number, value: unknown][]>): SavedRecord {
  // Every keyframe gets these same two handles, so tests vary only times and values.
  const handles = { handleOut: { time: 0, value: 0 }, handleIn: { time: 1, value: 1 } }
  return {
    tracks: Object.entries(tracks).map(([property, keys]) => ({
      property,
      keyframes: keys.map(([time, value]) => ({ time, value, ...handles })),
    })),
  }
}

export function savedProject(layers: SavedRecord[], data: SavedRecord = {}): SavedRecord {
  // The frame rate must agree with `FRAME`. The library knows only `film`, the default media of
  // `clip`; other media ids have no entry here.
  return {
    display: { width: 1000, height: 500, backgroundColor: '#101010' },
    customData: Object.entries(data),
    timeline: { fps: 30, layers },
    library: { media: [{ id: 'film', type: 'video/mp4', url: 'https://media.test/film.mp4' }] },
  }
}

type Options = {
  data?: SavedRecord
  sizes?: Record<string, MediaSize>
  seconds?: Record<string, number>
}

/** Converts frozen rows, so that a pass which writes into the stored document fails. */
export function convert(layers: SavedRecord[], { data, sizes, seconds }: Options = {}) {
  const result = convertStoredProject(
    frozen(savedProject(layers, data)),
    [],
    sizes && new Map(Object.entries(sizes)),
    seconds && new Map(Object.entries(seconds)),
  )
  const { project, issues } = result
  // The issues go into the error, so a failing test shows why no project came out.
  if (!project) throw new Error(JSON.stringify(issues))
  const items: Record<string, TimelineItem> = {}
  // Walks into groups too, so children can be found by id. If an id occurs twice, the later item
  // wins.
  for (const { item } of walkItems(allLayers(project).flatMap(({ clips }) => clips)))
    items[item.id] = item
  // Unlike `items`, `rows` lists only the top level of each layer, in its order.
  return {
    ...result,
    project,
    items,
    codes: issues.map(({ code }) => code),
    rows: Object.fromEntries(
      allLayers(project).map(({ id, clips }) => [id, clips.map((item) => item.id)]),
    ),
  }
}

/**
 * Freezes in place and returns the same object, so shared fixtures stay frozen for later tests,
 * which does no harm on a second pass. Modules run in strict mode, where writing to a frozen
 * object throws. A value that contains itself would recurse without end.
 */
function frozen<Value>(value: Value): Value {
  if (typeof value === 'object' && value !== null)
    Object.values(Object.freeze(value)).forEach(frozen)
  return value
}
