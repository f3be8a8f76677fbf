/*
 * Checks how the title field behaves while saving takes time or fails. The helper mounts one clip
 * and hands out a list of the saves that were begun, and a test ends each of them itself. That
 * makes it possible to type or press keys between the start of a save and its result.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { ClipTitle } from './clip-title.tsx'

const field = page.getByRole('textbox', { name: 'Title' })

/** A clip whose new titles are saved, or not, as somebody says */
function mountTitle() {
  const saving: { title: string; end: (isSaved: boolean) => void }[] = []
  function Clip() {
    const [title, setTitle] = useState('Soup')
    const write = async (next: string): Promise<boolean> => {
      // The promise stays open until the test calls end with whether it was saved. Only then does
      // the title change.
      const { promise, resolve } = Promise.withResolvers<boolean>()
      saving.push({ title: next, end: resolve })
      const isSaved = await promise
      if (isSaved) setTitle(next)
      return isSaved
    }
    return (
      <ClipTitle title={title} picture={null} onWrite={write}>
        {title}
      </ClipTitle>
    )
  }
  mountScreen(<Clip />, {} as Domain)
  return saving
}

test('a title that was not saved is there to be tried again by the same key', async () => {
  const saving = mountTitle()
  await page.getByRole('button', { name: 'Rename “Soup”' }).click()
  await userEvent.keyboard('Bread{Enter}')
  saving[0]!.end(false)
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  expect(saving.map(({ title }) => title)).toEqual(['Bread', 'Bread'])
  // Before anybody knows, the key leads back to it, too.
  await userEvent.keyboard('{Enter}')
  // The second save is still open and the focus is on the rename button, so Enter opens the field
  // again. It keeps what was written and doesn't go back to Soup.
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveValue('Bread')
})

test('what is written while a title is saved stays, and is saved next', async () => {
  const saving = mountTitle()
  await page.getByRole('button', { name: 'Rename “Soup”' }).click()
  await userEvent.keyboard('Bread{Enter}')
  // Back in the field, its text is selected, so Butter replaces Bread. As the field has the focus
  // when the first save ends, it stays open.
  await field.click()
  await userEvent.keyboard('Butter')
  saving[0]!.end(true)
  // The row is invisible while the field is open, so the saved title can only be checked for being
  // there.
  await expect.element(page.getByText('Bread')).toBeInTheDocument()
  await expect.element(field).toHaveValue('Butter')
  await userEvent.keyboard('{Enter}')
  saving[1]!.end(true)
  await expect.element(field).not.toBeInTheDocument()
  await expect.element(page.getByText('Butter')).toBeVisible()
})

test('a key that is held ends a title once', async () => {
  const saving = mountTitle()
  await page.getByRole('button', { name: 'Rename “Soup”' }).click()
  // Enter goes down four times before it is let go. The first moves the focus to the rename
  // button, and the repeats arrive there, where they must not open the field again.
  await userEvent.keyboard('Bread{Enter>4/}')
  saving[0]!.end(true)
  await expect.element(field).not.toBeInTheDocument()
  expect(saving).toHaveLength(1)
})
