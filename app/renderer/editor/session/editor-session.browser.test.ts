import type { pictureFixture } from '@kavrix/desktop-media/testing'
import {
  createEditorDocumentStore,
  editorDocumentFormat,
  type MediaReference,
} from '@kavrix/editor-document'
import { image, project } from '@kavrix/editor-document/testing'
import { createPreviewIntentStore } from '@kavrix/engine/playback'
import type { NativePreview } from '@kavrix/engine/preview'
import { openProjectMedia } from '@kavrix/engine/session'
import { expect, test, vi } from 'vitest'
import { commands } from 'vitest/browser'

import { createCompositionSnapshot } from './composition-source.ts'
import { createEditorSession } from './editor-session.ts'

const fixtures = commands as unknown as { pictureFixture: typeof pictureFixture }

const media: MediaReference[] = [
  { id: 'picture', kind: 'image', source: { type: 'url', url: '/picture.png' } },
]

async function openSession() {
  const url = await fixtures.pictureFixture()
  const display = { width: 160, height: 90, backgroundColor: '#000000' }
  const store = createEditorDocumentStore({
    format: editorDocumentFormat,
    version: 1,
    project: project(
      { main: [image('a', 0, 0.1, { image: { assetId: 'picture' } })] },
      { display },
    ),
    media,
  })
  const opened = await openProjectMedia(media, () => ({ url }))
  const preview = {
    pause: vi.fn<NativePreview['pause']>(() => Promise.reject(new Error('No sound output'))),
    inspect: vi.fn<() => void>(),
    resume: vi.fn<() => void>(),
    dispose: vi.fn<() => void>(),
  }
  const session = createEditorSession({
    store,
    resolve: async () => () => ({ url }),
    composition: createCompositionSnapshot(store, opened.media, opened.missingMedia),
    playback: createPreviewIntentStore(),
    preview: preview as unknown as NativePreview,
    reopenMedia: async () => {},
  })
  const endings: string[] = []
  const target = {
    path: '/video.mp4',
    write: async () => {},
    close: async () => {
      endings.push('closed')
      return { path: '/video.mp4' }
    },
    abort: async () => void endings.push('deleted'),
  }
  return { session, preview, target, endings }
}

test('an export does not need the preview, whose drawing rests meanwhile', async () => {
  const { session, preview, target, endings } = await openSession()
  session.playback.setPlaying(true)
  const onProgress = vi.fn<() => void>(() => {
    expect(preview.inspect).toHaveBeenCalledOnce()
    expect(preview.resume).not.toHaveBeenCalled()
  })
  const result = await session.export({ target, onProgress })
  expect(result).toMatchObject({ path: '/video.mp4', frameCount: 3 })
  expect(onProgress).toHaveBeenCalledTimes(3)
  expect(preview.resume).toHaveBeenCalledOnce()
  expect(endings).toEqual(['closed'])
})

test('an export does not wait for the picture of a preview that stands still', async () => {
  const { session, preview, target, endings } = await openSession()
  preview.pause.mockReturnValue(new Promise(() => {}))
  await session.export({ target })
  expect(preview.pause).toHaveBeenCalledOnce()
  expect(endings).toEqual(['closed'])
})

test('a session that closes takes its export with it', async () => {
  const { session, preview, target, endings } = await openSession()
  const exported = session.export({ target, onProgress: session.dispose })
  await expect(exported).rejects.toMatchObject({ name: 'AbortError' })
  expect(preview.resume).not.toHaveBeenCalled()
  await expect(session.export({ target })).rejects.toThrow('Native editor session is disposed')
  expect(endings).toEqual(['deleted', 'deleted'])
})
