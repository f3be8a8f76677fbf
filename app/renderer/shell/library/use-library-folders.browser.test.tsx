/*
 * Runs `useLibraryFolders` against a library whose answers the test releases one by one. That
 * makes the states between an edit and its answer visible: edits show at once, are sent in order,
 * and disappear if refused. A probe component records each rendered state as text, which the tests
 * compare.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { createHeldLibrary, type LibraryContents } from '../testing/held-library.ts'
import { type LibraryFolders, useLibraryFolders } from './use-library-folders.ts'

function mountFolders(contents: LibraryContents) {
  const library = createHeldLibrary(contents)
  // Replaced on each render, so tests fetch it through the `folders()` getter instead of keeping
  // an old one.
  let folders!: LibraryFolders
  /** Every state that was ever shown, as "folder: its collections". */
  const seen: string[] = []
  function Probe() {
    folders = useLibraryFolders()
    const shown = folders.folders.map(({ id, name }) => {
      // `parentOf` maps a collection to its folder, so the contents of a folder are found by
      // filtering on the parent.
      const inside = [...folders.parentOf].filter(([, parent]) => parent === id).map(([own]) => own)
      return `${name}: ${inside.join(' ')}`.trim()
    })
    seen.push(shown.join(', '))
    return null
  }
  mountScreen(<Probe />, library.domain)
  return { ...library, seen, shown: () => seen.at(-1), folders: () => folders }
}

const errorToast = page.getByText('Failed to update. Please try again.')

test('a refused edit takes back itself alone, and the edits after it still count', async () => {
  const { shown, folders, answerNext } = mountFolders({ Travel: ['train'], Podcast: ['talk'] })
  await expect.poll(shown).toBe('Travel: train, Podcast: talk')

  // None of the three edits is awaited here; they lie over the confirmed list together until the
  // answers come.
  const move = folders().moveToFolder('train', 'Podcast')
  const rename = folders().renameFolder('Travel', 'Journeys')
  const secondMove = folders().moveToFolder('talk', 'Travel')
  await expect.poll(shown).toBe('Journeys: talk, Podcast: train')

  await answerNext('refuse')
  expect(await move).toBe(false)
  // Without the first move, train is back in its folder, while the new name and the move of talk
  // still apply: train was there first, and talk is appended.
  await expect.poll(shown).toBe('Journeys: train talk, Podcast:')
  await expect.element(errorToast).toBeVisible()

  await answerNext('accept')
  await answerNext('accept')
  await rename
  expect(await secondMove).toBe(true)
  // Accepting the other two changes nothing on screen, since they were already shown.
  expect(shown()).toBe('Journeys: train talk, Podcast:')
})

test('two moves of one project reach the service in the order they were made', async () => {
  const { shown, folders, changes, answerNext } = mountFolders({ '': ['train'], A: [], B: [] })
  await expect.poll(shown).toBe('A:, B:')
  void folders().moveToFolder('train', 'A')
  void folders().moveToFolder('train', 'B')
  await expect.poll(shown).toBe('A:, B: train')
  // Both moves are shown, but the second is not sent until the first has been answered.
  expect(changes.map(({ name }) => name)).toEqual(['move train to A'])
  await answerNext('accept')
  await answerNext('accept')
  await expect.poll(() => folders().parentOf.get('train')).toBe('B')
})

test('a new folder shows at once, and holds nothing before the service has made it', async () => {
  const { seen, shown, folders, changes, answerNext } = mountFolders({ Travel: ['train'] })
  await expect.poll(shown).toBe('Travel: train')
  const created = folders().createFolder('Best of')
  await expect.poll(shown).toBe('Best of:, Travel: train')

  const [pending] = folders().folders
  // A pending folder counts as open without an entry in the open state.
  expect(pending!.isOpen).toBe(true)
  // Refused locally: the service has no such folder yet, so the creation remains the only change
  // sent.
  expect(await folders().moveToFolder('train', pending!.id)).toBe(false)
  expect(changes).toHaveLength(1)

  await answerNext('accept')
  expect(await created).toBe('Best of')
  // The open state now comes from `setFolderOpen`, called with the id that the service gave.
  await expect.poll(() => folders().folders.find(({ id }) => id === 'Best of')?.isOpen).toBe(true)
  // No recorded state may show the pending folder and the real one side by side.
  expect(seen.filter((state) => /Best of.*Best of/.test(state))).toEqual([])
})

test('a folder that the service refuses to make disappears again', async () => {
  const { shown, folders, answerNext } = mountFolders({ Travel: [] })
  await expect.poll(shown).toBe('Travel:')
  const created = folders().createFolder('Best of')
  await expect.poll(shown).toBe('Best of:, Travel:')
  await answerNext('refuse')
  // Unlike a move or a deletion, which answer false, a refused creation rejects, as there is no id
  // to return.
  await expect(created).rejects.toThrow('Refused')
  await expect.poll(shown).toBe('Travel:')
})
