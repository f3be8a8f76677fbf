import { type Tick, TICKS_PER_SECOND } from '@kavrix/editor-document'
import { isFiniteNumber, isRecord, type SavedRecord } from '../saved-values.ts'

const CLIP_TIMES = ['startTime', 'duration', 'leftTrim', 'rightTrim']
const TRANSITION_TIMES = ['inDuration', 'outDuration']

/**
 * At 29.97 frames a second and the like a frame lasts a part of a tick more or less than the whole
 * ticks that the native project gives it. So the saved times run by its frames: what was cut between
 * two frames still is, also after an hour, and nothing moves by more than 0.1 ms in that time.
 */
export function timedByFrames(document: SavedRecord, fps: number, frameTicks: Tick): SavedRecord {
  const pace = (fps * frameTicks) / TICKS_PER_SECOND
  const { timeline } = document
  if (pace === 1 || !isRecord(timeline) || !Array.isArray(timeline.layers)) return document
  const layers = timeline.layers.map((row: unknown) =>
    isRecord(row)
      ? {
          ...row,
          ...paced(row, 'clips', CLIP_TIMES, pace),
          ...paced(row, 'transitions', TRANSITION_TIMES, pace),
        }
      : row,
  )
  return { ...document, timeline: { ...timeline, layers } }
}

function paced(row: SavedRecord, list: string, times: readonly string[], pace: number) {
  const entries = row[list]
  if (!Array.isArray(entries)) return {}
  const inPace = (entry: SavedRecord) => {
    const saved = times.filter((time) => isFiniteNumber(entry[time]))
    return {
      ...entry,
      ...Object.fromEntries(saved.map((time) => [time, Number(entry[time]) * pace])),
    }
  }
  return { [list]: entries.map((entry: unknown) => (isRecord(entry) ? inPace(entry) : entry)) }
}
