import {
  type EditorDocument,
  editorDocumentFormat,
  readEditorDocument,
  type TimelineItem,
} from '@kavrix/editor-document'
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'

import type { SpokenWord } from '../words/index.ts'

/** Each sentence starts at its second; a word takes half a second. */
export function speechOf(sentences: Record<number, string>): SpokenWord[] {
  return Object.entries(sentences)
    .flatMap(([at, sentence]) =>
      sentence.split(' ').map((text, index) => ({
        text,
        start: Number(at) + index / 2,
        end: Number(at) + (index + 1) / 2,
      })),
    )
    .sort((a, b) => a.start - b.start)
}

/** One captioned shot of the source, with the words within two seconds of it. */
export function spokenClip(
  words: readonly SpokenWord[],
  [from, to]: [number, number],
  rows: Record<string, TimelineItem[]> = {},
): EditorDocument {
  const film = words
    .filter(({ start, end }) => end > from - 2 && start < to + 2)
    .map(({ text, start, end }) => ({ text, startTicks: seconds(start), endTicks: seconds(end) }))
  const main = [video('shot', 0, to - from, { contentInTicks: seconds(from), captioned: {} })]
  return readEditorDocument({
    format: editorDocumentFormat,
    version: 1,
    project: project({ main, ...rows }, { captions: captions({ film }) }),
    media: [
      {
        id: 'film',
        kind: 'video',
        name: 'Film',
        source: { type: 'url', url: 'https://media.test/film.mp4' },
      },
    ],
  })
}
