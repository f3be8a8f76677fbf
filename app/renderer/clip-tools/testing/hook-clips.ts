import {
  type EditorDocument,
  readEditorDocument,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'

import type { KeptRange } from '../hook/index.ts'
import type { TimedWord } from '../words/index.ts'

export const FULL_FRAME = { x: 540, y: 960, width: 1080, height: 1920 }

/** A cut of the main video, `from` and `to` in its seconds. */
export function shot(
  id: string,
  at: number,
  [from, to]: number[],
  fields: Partial<VideoClip> = {},
) {
  const contentInTicks = seconds(from!)
  return video(id, at, to! - from!, { contentInTicks, transform: FULL_FRAME, ...fields })
}

export const rangesOf = (...pairs: [number, number][]): KeptRange[] =>
  pairs.map(([startTime, endTime]) => ({ startTime, endTime }))

/** Spoken from `start`, two words a second. */
export const spoken = (text: string, start: number): TimedWord[] =>
  text.split(' ').map((word, index) => ({
    text: word,
    startTime: start + index / 2,
    endTime: start + index / 2 + 0.4,
  }))

export function clipDocument(rows: Record<string, TimelineItem[]>, words: TimedWord[] = []) {
  const film = words.map(({ text, startTime, endTime }) => ({
    text,
    startTicks: seconds(startTime),
    endTicks: seconds(endTime),
  }))
  const kinds = { film: 'video', other: 'video', picture: 'image', song: 'audio' }
  const document: EditorDocument = readEditorDocument({
    format: 'kavrix-editor',
    version: 1,
    project: project(rows, {
      display: { width: 1080, height: 1920, backgroundColor: '#000000' },
      captions: captions({ film }),
    }),
    media: Object.entries(kinds).map(([id, kind]) => ({
      id,
      kind,
      source: { type: 'url', url: `https://media.test/${id}` },
    })),
  })
  return document
}
