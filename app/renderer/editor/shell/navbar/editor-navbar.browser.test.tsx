import { createEditorDocumentStore } from '@kavrix/editor-document'
import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { project } from '@kavrix/editor-document/testing'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { EditorNavbar } from './editor-navbar.tsx'

const SAVED = { kind: 'saved', shouldWarnBeforeLeaving: false }
const draft = {
  subscribe: () => () => {},
  getSnapshot: () => SAVED,
} as unknown as EditorDraftManager

function Bar(props: { rename: (name: string) => void; onRestore: () => Promise<void> }) {
  const [store] = useState(() =>
    createEditorDocumentStore({
      format: 'kavrix-editor',
      version: 1,
      project: project({ main: [] }),
      media: [],
    }),
  )
  const [name, setName] = useState('Trip')
  const [failure, setFailure] = useState('')
  return (
    <>
      <EditorNavbar
        store={store}
        draft={draft}
        name={name}
        onNameChange={(typed) => {
          setName(typed)
          props.rename(typed)
        }}
        onSave={() => {}}
        run={(task) => void Promise.try(task).catch((error: unknown) => setFailure(String(error)))}
        onRestore={props.onRestore}
        interactionLocked={false}
        exportMenu={<button type="button">Share</button>}
      />
      <p>{failure}</p>
    </>
  )
}

async function mountBar(onRestore = async () => {}) {
  await page.viewport(1024, 680)
  const rename = vi.fn()
  mountScreen(<Bar rename={rename} onRestore={onRestore} />, {} as Domain)
  return { rename }
}

test('a long name leaves the buttons in view, and an emptied one comes back', async () => {
  const { rename } = await mountBar()
  const name = page.getByLabelText('Project Name')
  const long = 'A film of the holidays in the mountains, '.repeat(5)
  await name.click()
  await name.fill(long)
  const { right } = page.getByRole('button', { name: 'Share' }).element().getBoundingClientRect()
  expect(right).toBeLessThanOrEqual(1024)
  await userEvent.keyboard('{Enter}')
  await name.click()
  await name.fill('')
  await userEvent.keyboard('{Enter}')
  await expect.element(name).toHaveValue(long)
  expect(rename).toHaveBeenLastCalledWith(long)
})

test('the original edit is restored only when asked twice, and a failure can be read', async () => {
  const restoring = Promise.withResolvers<void>()
  const onRestore = vi.fn(() => restoring.promise)
  await mountBar(onRestore)
  const dialog = page.getByRole('alertdialog')
  const ask = () => page.getByRole('button', { name: 'Restore original edit' }).click()
  await ask()
  await expect.element(dialog.getByRole('button', { name: 'Cancel' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(dialog).not.toBeInTheDocument()
  expect(onRestore).not.toHaveBeenCalled()

  await ask()
  await dialog.getByRole('button', { name: 'Restore edit' }).click()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog.getByRole('button', { name: 'Close' })).toBeDisabled()
  restoring.reject(new Error('offline'))
  await expect.element(dialog).not.toBeInTheDocument()
  await expect.element(page.getByText('Error: offline')).toBeVisible()
})
