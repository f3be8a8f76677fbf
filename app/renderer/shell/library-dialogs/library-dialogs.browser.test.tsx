/*
 * Checks two things a person would notice in these dialogs: where the keyboard focus goes after a
 * failed submit, and whether a newly made folder is selected and scrolled to.
 */
import { useMemo, useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { createHeldLibrary } from '../testing/held-library.ts'
import { MoveToFolderPicker, RenameDialog } from './index.ts'

const { domain } = createHeldLibrary({})

test('after a refused name the keyboard goes on in the field', async () => {
  // Held open by the test, so that the busy state can be observed before the refusal.
  const answer = Promise.withResolvers<void>()
  mountScreen(
    <RenameDialog
      open
      onOpenChange={() => {}}
      onSubmit={() => answer.promise}
      validationType="non-empty"
      title="New folder"
      inputLabel="Folder name"
      submitLabel="Create"
    />,
    domain,
  )
  const field = page.getByRole('textbox', { name: 'Folder name' })
  await userEvent.fill(field, 'Trips')
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toBeDisabled()
  // Disabling the field costs it the focus; this makes sure that the last line sees the focus come
  // back.
  await expect.element(field).not.toHaveFocus()
  answer.reject(new Error('Refused'))
  await expect.element(field).toHaveFocus()
})

test('a folder made while choosing one is chosen and in sight', async () => {
  const folders = Array.from({ length: 30 }, (_, index) => ({
    id: `f${index}`,
    name: `Folder ${index}`,
    isOpen: false,
  }))
  function Picker() {
    const [folderId, setFolderId] = useState<string | null>(null)
    // The picker resets its choice for each new target object, so the object changes only with the
    // folder.
    const target = useMemo(() => ({ projectId: 'walk', folderId }), [folderId])
    // Starts with 29 folders, f0 to f28. Creating one adds f29 at the end, outside the visible
    // part of the list, and makes it the target's folder.
    return (
      <MoveToFolderPicker
        target={target}
        folders={folderId ? folders : folders.slice(0, -1)}
        onMove={() => {}}
        onCreateFolder={() => setFolderId('f29')}
        onClose={() => {}}
      />
    )
  }
  mountScreen(<Picker />, domain)
  await page.getByRole('button', { name: 'New folder' }).click()
  await expect.element(page.getByRole('button', { name: 'Folder 29' })).toBeInViewport()
})
