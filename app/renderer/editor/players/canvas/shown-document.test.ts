import {
  createEditorDocumentStore,
  type EditorDocument,
  editorDocumentFormat,
  type MediaReference,
  removeItem,
} from '@kavrix/editor-document'
import { project, text } from '@kavrix/editor-document/testing'
import { expect, test, vi } from 'vitest'

import { followShownDocument } from './shown-document.ts'

const PICTURE: MediaReference = { id: 'p', kind: 'image', source: { type: 'url', url: '/p.png' } }

const documentOf = (ids: string[], media: MediaReference[] = []): EditorDocument => ({
  format: editorDocumentFormat,
  version: 1,
  project: project({ row: ids.map((id, index) => text(id, index, 1)) }),
  media,
})

function setUp() {
  const initial = documentOf(['a', 'b'])
  const store = createEditorDocumentStore(initial)
  const opening = Promise.withResolvers<void>()
  const owner = {
    onChange: vi.fn<(document: EditorDocument) => void>(),
    startOver: vi.fn(),
    importMedia: vi.fn((reference: MediaReference) =>
      opening.promise.then(() => store.addMedia(reference)),
    ),
  }
  const shownIds = () =>
    store.getSnapshot().document.project.timeline.layers[0]?.clips.map(({ id }) => id)
  return { store, owner, opening, shownIds, ...followShownDocument(store, initial, owner) }
}

test('edits reach the owner, and neither side hears its own change back', () => {
  const { store, owner, takeIn, shownIds } = setUp()
  store.apply((current) => removeItem(current, 'b'))
  takeIn(structuredClone(owner.onChange.mock.calls[0]![0]))
  expect(store.getSnapshot().revision).toBe(1)
  takeIn(documentOf(['c']))
  expect(shownIds()).toEqual(['c'])
  expect(owner.onChange).toHaveBeenCalledOnce()
})

test('new media are imported once, and only the newest document is shown', async () => {
  const { owner, opening, takeIn, shownIds } = setUp()
  takeIn(documentOf(['older'], [PICTURE]))
  takeIn(documentOf(['newer'], [PICTURE]))
  expect(shownIds()).toEqual(['a', 'b'])
  opening.resolve()
  await expect.poll(shownIds).toEqual(['newer'])
  expect(owner.importMedia).toHaveBeenCalledOnce()
  expect(owner.onChange).not.toHaveBeenCalled()
})

test('a failed import starts over on the document of the owner', async () => {
  const { owner, opening, takeIn } = setUp()
  const next = documentOf(['c'], [PICTURE])
  takeIn(next)
  opening.reject(new Error('unreadable'))
  await expect.poll(() => owner.startOver.mock.calls).toEqual([[next]])
})
