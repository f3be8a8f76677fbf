import { type Tick, TICKS_PER_SECOND } from '@kavrix/editor-document'

import { isFiniteNumber, isRecord, ownValue, type SavedRecord } from '../saved-values.ts'

const TIME = 'time'
/** Which parts of a saved value are times. A list of one stands for each member, whatever its name. */
type Times = typeof TIME | [Times] | { [field: string]: Times }

const CLIP_TIMES: Times = {
  startTime: TIME,
  duration: TIME,
  leftTrim: TIME,
  rightTrim: TIME,
  propertyAnimator: { tracks: [{ keyframes: [{ time: TIME }] }] },
  // Pairs of a name and a value. Only the value for a clip's effects holds such fields.
  customData: [[[{ startOffset: TIME, endOffset: TIME }]]],
}
const ROW_TIMES: Times = {
  clips: [CLIP_TIMES],
  transitions: [{ inDuration: TIME, outDuration: TIME }],
}

/**
 * At 29.97 frames a second and the like a frame lasts a part of a tick more or less than the whole
 * ticks that the native project gives it. So the saved times run by its frames: what was cut between
 * two frames still is, also after an hour, and nothing moves by more than 0.1 ms in that time.
 */
export function timedByFrames(document: SavedRecord, fps: number, frameTicks: Tick): SavedRecord {
  const pace = (fps * frameTicks) / TICKS_PER_SECOND
  const { timeline } = document
  if (pace === 1 || !isRecord(timeline)) return document
  const layers = inPace(timeline.layers, [ROW_TIMES], pace)
  return { ...document, timeline: { ...timeline, layers } }
}

function inPace(value: unknown, times: Times | undefined, pace: number): unknown {
  if (times === undefined) return value
  if (times === TIME) return isFiniteNumber(value) ? Number(value) * pace : value
  const timesOf = (name: string) =>
    Array.isArray(times) ? times[0] : (ownValue(times, name) as Times | undefined)
  if (Array.isArray(value)) {
    return value.map((member, index) => inPace(member, timesOf(String(index)), pace))
  }
  if (!isRecord(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [name, inPace(member, timesOf(name), pace)]),
  )
}
