/*
 * Walks through four versions of one project's edit, each mounted as a new editor, and records
 * which media the hook imports into the next one. It covers a plain switch, which must carry
 * nothing over, a restore, which must, and the switch after a restore, which must as well. The
 * imports are only noted down, so each store keeps exactly the media its version lists.
 */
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
/**
 * The only clip uses "used", which is in every version below and so never needs importing.
 */
const documentWith = (...ids: string[]) => ({
  format: 'kavrix-editor' as const,
  version: 1 as const,
  project: project({ main: [image('a', 0, 1, { image: { assetId: 'used' } })] }),
  media: ids.map(pictureOf),
})

test('what was added stays in My Media when the original edit takes the place of the own one', async () => {
  const imported: string[] = []
  function Editor({ ids, onRestore }: { ids: string[]; onRestore: () => void }) {
    // Made once per mount. The key on the editor changes with the version, so each version gets a
    // store of its own.
    const [store] = useState(() => createEditorDocumentStore(documentWith(...ids)))
    // Holds just what the hook reads. The empty `editor` object counts as an open session, so the
    // takeover runs as soon as the editor is mounted.
    const host = {
      storageProjectId: 'clip',
      editor: {},
      document: store.getSnapshot().document,
      run: (task: () => unknown) => void task(),
      media: { import: async ({ id }: MediaReference) => imported.push(id) },
    } as unknown as EditorHost
    const keepMedia = useKeptMedia(host, store)
    const restore = () => {
      // Has to be called before the switch: the hook hands its media over on unmounting, and only
      // if it was told so by then.
      keepMedia()
      onRestore()
    }
    return <button onClick={restore}>Restore</button>
  }
  const versions = [
    ['used', 'elsewhere'],
    ['used', 'own'],
    ['used', 'recorded'],
    ['used', 'own'],
  ]
  function Page() {
    const [version, setVersion] = useState(0)
    const showNext = () => setVersion(version + 1)
    return (
      <>
        <Editor key={version} ids={versions[version]!} onRestore={showNext} />
        <button onClick={showNext}>Other version</button>
      </>
    )
  }
  mount(<Page />)
  await page.getByRole('button', { name: 'Other version' }).click()
  await page.getByRole('button', { name: 'Restore' }).click()
  // "elsewhere" is absent, as the first editor was left without a restore. The second one left
  // "used" and "own", and the third lacked only "own".
  await expect.poll(() => imported).toEqual(['own'])
  // As undoing it does.
  await page.getByRole('button', { name: 'Other version' }).click()
  // No restore was pressed this time: the third editor hands over its media because it had itself
  // taken another's place.
  await expect.poll(() => imported).toEqual(['own', 'recorded'])
})
