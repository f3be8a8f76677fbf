/*
 * Drives the command palette in a real browser, by keyboard and pointer, and checks where the
 * focus and the highlight end up. Before each test the palette is opened with the Find button over
 * a library of nine projects and one folder. The tests then cover walking round the list, a
 * pointer at rest, a search without results and a palette opened over another dialog.
 */
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { RenameDialog } from '../library-dialogs/index.ts'
import { createHeldLibrary } from '../testing/held-library.ts'
import { CommandPalette } from './command-palette.tsx'
import { useWorkspaceSearch, WorkspaceSearchProvider } from './workspace-search.tsx'

/**
 * More than the six that the palette lists for an empty query, so that the limit shows.
 */
const TRIPS = Array.from({ length: 9 }, (_, index) => `Trip ${index + 1}`)

const field = page.getByRole('combobox', { name: 'Search' })
const option = (name: string) => page.getByRole('option', { name })

/**
 * Opens the palette through the shared search state, and is the element that the focus returns to
 * afterwards.
 */
function Opener() {
  const { open } = useWorkspaceSearch()
  return <button onClick={open}>Find</button>
}

function mountPalette(): void {
  const { domain } = createHeldLibrary({ '': TRIPS, Italy: [] })
  mountScreen(
    <WorkspaceSearchProvider>
      <Opener />
      <CommandPalette />
    </WorkspaceSearchProvider>,
    domain,
  )
}

/**
 * Reads the page at the moment of the call and gives undefined if nothing is highlighted;
 * expect.poll can call it repeatedly.
 */
function highlighted(): string | null | undefined {
  return document.querySelector('[role=option][aria-selected=true]')?.textContent
}

beforeEach(async () => {
  await page.viewport(1200, 800)
  mountPalette()
  await page.getByRole('button', { name: 'Find' }).click()
  await expect.element(option('Trip 1')).toBeVisible()
  // Checked without waiting, since the focus must be in the field by the time the entries are
  // visible.
  expect(document.activeElement).toBe(field.element())
})

test('the keyboard stays in the field and walks round the list', async () => {
  expect(page.getByRole('option', { name: /Trip/ }).elements()).toHaveLength(6)
  await userEvent.keyboard('{Tab}{Tab}')
  await expect.element(field).toHaveFocus()
  // Up from the first entry leads to the last one, a theme. Of the two steps down that follow, the
  // first returns to Trip 1 and the second reaches Trip 2.
  await userEvent.keyboard('{ArrowUp}')
  expect(highlighted()).toBe('System theme')
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  expect(highlighted()).toBe('Trip 2')
})

test('a pointer that rests over the list leaves the highlight to the keyboard', async () => {
  await userEvent.hover(option('Trip 4'))
  expect(highlighted()).toBe('Trip 4')
  // Both events below carry the same screen position. The first differs from where the hover was
  // and moves the highlight to Trip 3, from where two steps lead to Trip 5; the second counts as a
  // pointer at rest.
  const moved = { bubbles: true, screenX: 500, screenY: 300 }
  option('Trip 3').element().dispatchEvent(new PointerEvent('pointermove', moved))
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  expect(highlighted()).toBe('Trip 5')
  option('Trip 2').element().dispatchEvent(new PointerEvent('pointermove', moved))
  await expect.poll(highlighted).toBe('Trip 5')
})

test('a search without a result does nothing, and is forgotten with the palette', async () => {
  // Enter has nothing to choose here and must leave the palette open, or the message would not be
  // seen.
  await userEvent.keyboard('zebra{Enter}')
  await expect.element(page.getByText('Nothing matches “zebra”.')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(field).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: 'Find' })).toHaveFocus()
  await userEvent.keyboard('{Control>}k{/Control}')
  await expect.element(field).toHaveValue('')
  expect(highlighted()).toBe('Trip 1')
})

test.each([1200, 500])('the palette covers an open dialog in a window of %i px', async (width) => {
  // The palette is closed first, so that it has to open over a dialog that is already there.
  await userEvent.keyboard('{Escape}')
  await page.viewport(width, 800)
  const { domain } = createHeldLibrary({})
  mountScreen(
    <RenameDialog
      open
      nested
      onOpenChange={() => {}}
      onSubmit={() => {}}
      title="New folder"
      inputLabel="Folder name"
      submitLabel="Create"
    />,
    domain,
  )
  // The shortcut is pressed only once the dialog has the focus, as it would be for someone typing
  // in it.
  await expect.element(page.getByRole('textbox', { name: 'Folder name' })).toHaveFocus()
  await userEvent.keyboard('{Control>}k{/Control}')
  // In the middle of the window, where the dialog is.
  await option('Trip 6').click()
  await expect.element(field).not.toBeInTheDocument()
})
