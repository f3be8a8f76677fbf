/*
 * Opens a real editor session on a document whose only picture cannot be found, then makes the
 * file available and checks that the error goes away. The same steps run once with the retry
 * button and once by importing the same file again. Each action is tried first while the file is
 * still missing, which must change nothing.
 */
import type { pictureFixture } from '@kavrix/desktop-media/testing'
import type { EditorDocument } from '@kavrix/editor-document'
import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { image, project } from '@kavrix/editor-document/testing'
import { useRef } from 'react'
import { expect, test, vi } from 'vitest'
import { commands, page } from 'vitest/browser'

import { createDomain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { EditorServicesProvider } from '../host/index.ts'
import type { MediaResolver } from '../media-resolution/index.ts'
import { ErrorLine } from './preview-area/preview-messages.tsx'
import { type OpenEditorOptions, useOpenEditor } from './use-open-editor.ts'

/**
 * Vitest runs such commands outside the browser page; the cast gives this one its type.
 */
const fixtures = commands as unknown as { pictureFixture: typeof pictureFixture }

const DOCUMENT: EditorDocument = {
  format: 'kavrix-editor',
  version: 1,
  project: project(
    { main: [image('a', 0, 1)] },
    { display: { width: 160, height: 90, backgroundColor: '#000000' } },
  ),
  media: [{ id: 'picture', kind: 'image', source: { type: 'local', contentHash: 'abc' } }],
}
const SERVICES = { mediaStorage: { kind: 'cloud' }, user: null, updateUser: () => {} } as const
const PANELS = { openPanel: () => {}, canOpenPanel: () => true }
/**
 * `attach` has to return a function, since the hook hands it to React as the cleanup of an effect.
 */
const draft = { attach: () => () => {}, keepTyped: () => {} } as Partial<EditorDraftManager>

/**
 * Renders just the canvas that the engine needs, the error line under test and a button that
 * imports. That import has the source of the first picture but another id.
 */
function OpenedEditor(options: Pick<OpenEditorOptions, 'resolveMediaReferences' | 'onReady'>) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const { hosted, actionError } = useOpenEditor(
    {
      document: DOCUMENT,
      draft: draft as EditorDraftManager,
      storageProjectId: 'p',
      initialItemIds: [],
      onLoadingChange: () => {},
      ...options,
    },
    canvas,
    PANELS,
  )
  return (
    <>
      <canvas ref={canvas} className="h-24 w-40" />
      <ErrorLine host={hosted.host} actionError={actionError} />
      <button onClick={() => hosted.host.media.import({ ...DOCUMENT.media[0]!, id: 'again' })}>
        Add again
      </button>
    </>
  )
}

test.each(['Retry', 'Add again'])(
  'an editor that opened without a file shows it when it is back: %s',
  async (action) => {
    const url = await fixtures.pictureFixture()
    let isInPlace = false
    // The inner function reads `isInPlace` each time it is called, so the test can bring the file
    // back between two clicks without mounting anything again.
    const resolver: MediaResolver = async () => () =>
      isInPlace ? { url } : { missing: 'moved', code: 'local-media-missing' }
    const onReady = vi.fn<NonNullable<OpenEditorOptions['onReady']>>()
    mountScreen(
      <EditorServicesProvider services={SERVICES}>
        <OpenedEditor resolveMediaReferences={resolver} onReady={onReady} />
      </EditorServicesProvider>,
      createDomain(),
    )
    const message = page.getByText(/^This clip's media is missing/)
    await expect.element(message).toBeVisible()
    // A missing file does not stop the session from opening: onReady has been called by now. The
    // session is taken here, before the file is back, to look at the same one at the end.
    const [session] = onReady.mock.lastCall!
    const retry = page.getByRole('button', { name: action })
    await retry.click()
    // The file is still away, so the message has to survive the first attempt.
    await expect.element(message).toBeVisible()
    isInPlace = true
    await retry.click()
    await expect.element(message).not.toBeInTheDocument()
    // "again" must not show up: importing the same source under another id repairs the entry that
    // is there and adds no second one.
    expect([...session.getMedia().keys()]).toEqual(['picture'])
  },
)
