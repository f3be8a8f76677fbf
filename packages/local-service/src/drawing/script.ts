import type { FaceDetections } from '@kavrix/service-records'

import { type SpokenWord, timedWordsOf } from '../media/speech.ts'
import type { PersonId } from './people.ts'
import { cornerCameraOf, facesOf, type Shot } from './shot.ts'

export type WrittenShot = Shot & {
  says: string
  /** Silence after the last word. */
  pauseMs?: number
}

export type ScriptedShot = {
  shot: Shot
  /** Who is heard, seen or not. */
  speaker: PersonId
  startMs: number
  endMs: number
  words: SpokenWord[]
}

/** What a drawn video shows and says, and when. */
export type Script = ScriptedShot[]

/** Cuts on this grid fall on a frame at 25 and at 30 frames a second. */
const CUT_GRID_MS = 200
const LEAD_MS = 160
const FACE_RATE = 4

/** Every shot lasts as long as its words take. */
export function scriptOf(written: WrittenShot[]): Script {
  let endMs = 0
  let speaker: PersonId = 'ines'
  return written.map(({ says, pauseMs = 250, ...shot }) => {
    const startMs = endMs
    const words = timedWordsOf(says, startMs + LEAD_MS)
    endMs = Math.ceil(((words.at(-1)?.end ?? startMs) + pauseMs) / CUT_GRID_MS) * CUT_GRID_MS
    speaker = shot.speaker ?? shot.people[0] ?? speaker
    return { shot, speaker, startMs, endMs, words }
  })
}

export const lengthMsOf = (script: Script): number => script.at(-1)?.endMs ?? 0

/** The last shot is held or cut short, so that the script has this length. */
export function fittedScriptOf(script: Script, lengthMs: number): Script {
  const kept = script.filter(({ startMs }) => startMs < lengthMs)
  return kept.map((entry, index) => ({
    ...entry,
    endMs: index === kept.length - 1 ? lengthMs : entry.endMs,
    words: entry.words.filter(({ end }) => end <= lengthMs),
  }))
}

const rounded = (value: number): number => Math.round(value * 10_000) / 10_000

/** Nobody has to look for the faces that were drawn here. */
export function detectionsOf(script: Script): FaceDetections {
  const detections: FaceDetections = { face_fps: FACE_RATE, scenes: [], tracks: [], boxes: [] }
  for (const [scene, { shot, startMs, endMs }] of script.entries()) {
    const [start, end] = [startMs / 1_000, endMs / 1_000]
    detections.scenes.push({ id: scene, start, end })
    const camera = cornerCameraOf(shot)
    if (camera) {
      const [x, y, w, h] = camera
      detections.boxes.push({ scene, track: detections.tracks.length, x, y, w, h })
    }
    for (const place of shot.people.keys()) {
      const samples: FaceDetections['tracks'][number]['samples'] = []
      for (let frame = Math.ceil(start * FACE_RATE); frame < end * FACE_RATE; frame++) {
        const time = frame / FACE_RATE
        const [x, y, width, height] = facesOf(shot, time - start)[place]!
        samples.push([time, rounded(x), rounded(y), rounded(width), rounded(height)])
      }
      detections.tracks.push({ id: detections.tracks.length, samples })
    }
  }
  return detections
}
