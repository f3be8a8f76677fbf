import {
  createEditorDocumentStore,
  editorDocumentFormat,
  setCaptionWords,
} from '@kavrix/editor-document'
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'

import { alignTypedCaptionText } from '../../app/renderer/editor/captions/phrases/index.ts'
import {
  lanePhrasesOf,
  videoClipsOfRow,
} from '../../app/renderer/editor/timeline/captions/lane-phrases.ts'

const CUTS = 300
const WORDS_PER_CUT = 8

/** The milliseconds of listing all phrases: at first, and after one was retyped. */
export function timeListings(): [first: number, again: number] {
  const words = Array.from({ length: CUTS * WORDS_PER_CUT }, (_, at) => ({
    text: `word${at}`,
    startTicks: seconds(at / 4),
    endTicks: seconds((at + 1) / 4),
  }))
  const main = Array.from({ length: CUTS }, (_, at) =>
    video(`cut-${at}`, at * 2, 2, { contentInTicks: seconds(at * 2), captioned: {} }),
  )
  const store = createEditorDocumentStore({
    format: editorDocumentFormat,
    version: 1,
    project: project({ main }, { captions: captions({ film: words }) }),
    media: [{ id: 'film', kind: 'video', source: { type: 'url', url: '/film.mp4' } }],
  })
  function list(): number {
    const shown = store.getSnapshot().document.project
    const start = performance.now()
    for (const clip of videoClipsOfRow(shown, 'main')) lanePhrasesOf(shown, clip)
    return performance.now() - start
  }
  const first = list()
  const retyped = alignTypedCaptionText(words, 0, 3, 'other words')
  store.apply((before) => ({ project: setCaptionWords(before, 'cut-0', retyped), dropped: [] }))
  return [first, list()]
}
