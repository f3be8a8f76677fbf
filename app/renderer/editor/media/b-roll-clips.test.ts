/*
 * Checks which clips count as cut-aways and what removing one does to its row. One small document
 * serves both tests, with rows chosen to differ by name, by clip size and by clip kind.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { image, project, text, video } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { brollClips, removeClipFromDocument } from './b-roll-clips.ts'

const small = { transform: { x: 0, y: 0, width: 480, height: 270 } }
const document = {
  media: [{ id: 'film', kind: 'video', source: { type: 'url', url: 'gs://bucket/film' } }],
  project: project({
    main: [image('main-picture', 0, 9)],
    brolls: [video('broll-1', 4, 2, small)],
    'brolls-parked': [video('broll-2', 0, 2)],
    top: [image('full', 1, 1), image('logo', 2, 1, small), text('title', 3, 1)],
  }),
} as EditorDocument

test('cut-aways are the named or full-frame pictures above the main row', () => {
  // `full` qualifies by filling the frame and `broll-1` by its row despite its small size. The
  // small logo, the title, the main picture and the parked clip stay out.
  expect(brollClips(document)).toEqual([
    { layerId: 'top', clipId: 'full', kind: 'image', startSecs: 1, endSecs: 2 },
    expect.objectContaining({ clipId: 'broll-1', picture: document.media[0] }),
  ])
})

test.each([
  ['brolls', 'broll-1', false],
  ['brolls-parked', 'broll-2', true],
])('emptying the row %s', (layerId, clipId, isKept) => {
  const { layers } = removeClipFromDocument(document, { layerId, clipId }).project.timeline
  // A removed row gives `undefined`, while a kept one gives an empty clip list, so the two
  // outcomes cannot be confused.
  expect(layers.find(({ id }) => id === layerId)?.clips).toEqual(isKept ? [] : undefined)
})
