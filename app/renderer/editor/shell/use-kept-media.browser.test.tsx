import { createEditorDocumentStore, type MediaReference } from '@kavrix/editor-document'
import { image, project } from '@kavrix/editor-document/testing'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import type { EditorHost } from '../host/index.ts'
import { useKeptMedia } from './use-kept-media.ts'

const pictureOf = (id: string): MediaReference => ({
  id,
  kind: 'image',
  source: { type: 'local', contentHash: id },
})
const documentWith = (...ids: string[]) => ({
  format: 'kavrix-editor' as const,
  version: 1 as const,
  project: project({ main: [image('a', 0, 1, { image: { assetId: 'used' } })] }),
  media: ids.map(pictureOf),
})

test('what was added stays in My Media when the original edit takes the place of the own one', async () => {
  const imported: string[] = []
  function Editor({ ids, onRestore }: { ids: string[]; onRestore: () => void }) {
    const [store] = useState(() => createEditorDocumentStore(documentWith(...ids)))
    const host = {
      storageProjectId: 'clip',
      editor: {},
      document: store.getSnapshot().document,
      run: (task: () => unknown) => void task(),
      media: { import: async ({ id }: MediaReference) => imported.push(id) },
    } as unknown as EditorHost
    const keepMedia = useKeptMedia(host, store)
    const restore = () => {
      keepMedia()
      onRestore()
    }
    return <button onClick={restore}>Restore</button>
  }
  function Page() {
    const [revision, setRevision] = useState(0)
    const ids = [['used', 'own'], ['used'], ['used']][revision]!
    return (
      <>
        <Editor key={revision} ids={ids} onRestore={() => setRevision(1)} />
        <button onClick={() => setRevision(2)}>Load the latest version</button>
      </>
    )
  }
  mount(<Page />)
  await page.getByRole('button', { name: 'Restore' }).click()
  await expect.poll(() => imported).toEqual(['own'])
  await page.getByRole('button', { name: 'Load the latest version' }).click()
  expect(imported).toEqual(['own'])
})
