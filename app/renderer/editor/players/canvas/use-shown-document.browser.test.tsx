import { type EditorDocument, editorDocumentFormat } from '@kavrix/editor-document'
import { project, text } from '@kavrix/editor-document/testing'
import { expect, test, vi } from 'vitest'

import { mount } from '../../../testing/mount.tsx'
import { useShownDocument } from './use-shown-document.ts'

const documentOf = (id: string, media: EditorDocument['media'] = []): EditorDocument => ({
  format: editorDocumentFormat,
  version: 1,
  project: project({ row: [text(id, 0, 1)] }),
  media,
})

const importForEver = () => new Promise<never>(() => {})

test('a retry while the owner’s new media are imported keeps the change of the owner', () => {
  const onChange = vi.fn()
  let state: ReturnType<typeof useShownDocument>
  function Owner({ document }: { document: EditorDocument }) {
    state = useShownDocument(document, onChange, importForEver)
    return null
  }
  const { update } = mount(<Owner document={documentOf('older')} />)
  const picture = { id: 'p', kind: 'image', source: { type: 'url', url: '/p.png' } } as const
  const newer = documentOf('newer', [picture])
  update(<Owner document={newer} />)
  state!.reopen()
  update(<Owner document={newer} />)
  expect(state!.store.getSnapshot().document).toEqual(newer)
  expect(onChange).not.toHaveBeenCalled()
})
