/*
 * Drives the real SidebarTree in a browser against a library whose changes wait until the test
 * answers them. A typical test drags or clicks, polls askedFor for the change that was requested,
 * and then lets it through with answerNext. That makes the time between request and answer
 * visible, which is where toasts, pending folders and open dialogs can go wrong. Other tests
 * replace getCollections to control what each page or folder returns.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { SidebarProvider } from '../sidebar-state/index.ts'
import { drag } from '../testing/drag.ts'
import { createHeldLibrary, type LibraryContents } from '../testing/held-library.ts'
import { SidebarTree } from './sidebar-tree.tsx'

/**
 * The fixed height and the data-tree-scroller mark give the tree the scroller it expects to stand
 * in.
 */
function mountInScroller(domain: Domain) {
  return mountScreen(
    <SidebarProvider>
      <div data-tree-scroller="" style={{ width: 240, height: 600, overflow: 'auto' }}>
        <SidebarTree />
      </div>
    </SidebarProvider>,
    domain,
  )
}

/**
 * Mounts the contents, a map from folder name to project names, and opens each folder so that its
 * projects can be reached. Projects under the empty name lie outside folders, and that key is
 * skipped when opening.
 */
async function mountTree(contents: LibraryContents) {
  // Stored folder state would otherwise carry over from one test to the next, and the click below
  // would then close a folder instead of opening it.
  localStorage.setItem('kavrix:sidebar-folders-open', '{}')
  await page.viewport(1200, 800)
  const library = createHeldLibrary(contents)
  mountInScroller(library.domain)
  for (const name of Object.keys(contents).filter(Boolean)) {
    await folder(name).click()
    await expect.element(folder(name)).toHaveAttribute('aria-expanded', 'true')
  }
  // Reads the changes afresh at each call, so expect.poll can wait for one to arrive.
  return { ...library, askedFor: () => library.changes.map(({ name }) => name) }
}

/**
 * A folder button's accessible name ends in its count, as in "Travel 2" or "Travel2". Requiring
 * the digit keeps other buttons that begin with the same word from matching.
 */
const folder = (name: string) => page.getByRole('button', { name: new RegExp(`^${name} ?\\d`) })
const project = (name: string) => page.getByRole('link', { name })

test('a project moves onto a folder, a filed project and out, but never where it lies', async () => {
  const { answerNext, askedFor } = await mountTree({ '': ['walk'], Travel: ['train', 'boat'] })
  await expect.element(project('walk')).toBeVisible()

  // Three drops that would change nothing: onto the project's own folder, onto a neighbour in that
  // folder, and onto itself. None may be accepted or reach the library.
  expect(await drag(project('train'), folder('Travel'))).toBe(false)
  expect(await drag(project('train'), project('boat'))).toBe(false)
  expect(await drag(project('walk'), project('walk'))).toBe(false)
  expect(askedFor()).toEqual([])

  // Dropping on a filed project files the dragged one in the same folder, so boat stands for
  // Travel here.
  expect(await drag(project('walk'), project('boat'))).toBe(true)
  await expect.poll(askedFor).toEqual(['move walk to Travel'])
  const toast = page.getByText('1 project moved to Travel')
  // The toast must wait for the library's answer and not appear with the request.
  expect(toast.query()).toBeNull()
  await answerNext('accept')
  await expect.element(toast).toBeVisible()

  // A heading takes no drop of its own, so the drop reaches the area around the rows, which means
  // "in no folder".
  expect(await drag(project('train'), page.getByRole('heading', { name: 'Folders' }))).toBe(true)
  await expect.poll(askedFor).toEqual(['move train to null'])
})

test('a project dropped on another files both in a folder that is named first', async () => {
  const { answerNext, askedFor } = await mountTree({ '': ['walk', 'swim'] })
  await expect.element(project('walk')).toBeVisible()
  await drag(project('walk'), project('swim'))
  await userEvent.fill(page.getByRole('textbox', { name: 'Folder name' }), 'Sport')
  // The second Enter comes while the first is still being answered, and must not create a second
  // folder.
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.poll(askedFor).toEqual(['create Sport'])

  // The folder shows already, but nothing can be done with it yet.
  const underDialog = { includeHidden: true }
  // The open dialog hides the rest of the page from the accessibility tree, so these queries have
  // to include hidden elements.
  const sport = page.getByRole('button', { name: /^Sport/, ...underDialog })
  await expect.element(sport).toBeInTheDocument()
  expect(page.getByRole('button', { name: 'Folder options', ...underDialog }).query()).toBeNull()
  await answerNext('accept')
  // The moves go one at a time: walk is asked for only after the move of swim, the project dropped
  // on, has been accepted.
  await expect.poll(askedFor).toEqual(['move swim to Sport'])
  await answerNext('accept')
  await expect.poll(askedFor).toEqual(['move walk to Sport'])
})

test('an answer that comes late leaves the question about another project open', async () => {
  const { answerNext, askedFor } = await mountTree({ '': ['walk', 'swim'] })
  const question = page.getByRole('dialog', { name: 'Delete collection' })
  const askAbout = async (name: string) => {
    await project(name).hover()
    const options = page.getByRole('button', { name: 'Project options' })
    // The options buttons share one name, so they are told apart by position: walk is the first
    // row and swim the second.
    await options.nth(name === 'walk' ? 0 : 1).click()
    await page.getByRole('menuitem', { name: 'Delete' }).click()
    await expect.element(question).toBeVisible()
  }
  await askAbout('walk')
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect.poll(askedFor).toEqual(['delete walk'])
  // The question is closed while the deletion of walk is still unanswered, which lets its answer
  // arrive during the next question.
  await userEvent.keyboard('{Escape}')
  await expect.element(question).not.toBeInTheDocument()

  await askAbout('swim')
  // This accepts the deletion of walk. The dialog now asks about swim, and must still be there to
  // be confirmed below.
  await answerNext('accept')
  await expect.element(page.getByText('Project deleted')).toBeVisible()
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect.poll(askedFor).toEqual(['delete swim'])
})

test('a next page that cannot be read is not asked for again before the list is', async () => {
  // Requests for page 0 and page 1, counted by index.
  const asked = [0, 0]
  const { domain } = createHeldLibrary({ '': ['walk'] })
  const collections = domain.getCollectionContext()
  const { getCollections } = collections
  collections.getCollections = async (request) => {
    const page = request?.page ?? 0
    asked[page]! += 1
    // Waiting a frame makes the answer arrive after the tree has drawn, as one from a network
    // would.
    await new Promise(requestAnimationFrame)
    if (page > 0) throw new Error('No network')
    return { ...(await getCollections(request)), totalPages: 2 }
  }
  mountInScroller(domain)
  await expect.poll(() => asked[1]).toBeGreaterThan(0)
  for (let frame = 0; frame < 30; frame += 1) await new Promise(requestAnimationFrame)
  // The failed page leaves the end of the list in view, so a careless retry would ask in each of
  // the 30 frames. Page 1 may be asked for at most as often as page 0.
  expect(asked[1]).toBeLessThanOrEqual(asked[0]!)
})

test('a project that moved on to the next page meanwhile is shown once', async () => {
  const { domain } = createHeldLibrary({ '': ['walk'] })
  const collections = domain.getCollectionContext()
  const { getCollections } = collections
  let isNextPageRead = false
  collections.getCollections = async (request) => {
    const currentPage = request?.page ?? 0
    const answer = await getCollections(request)
    // Set only after the answer is there, so the wait below does not end while page 1 is still
    // being read.
    isNextPageRead ||= currentPage === 1
    return { ...answer, currentPage, totalPages: 2 }
  }
  mountInScroller(domain)
  await expect.poll(() => isNextPageRead).toBe(true)
  // A few frames let the second page be drawn before the rows are counted.
  for (let frame = 0; frame < 5; frame += 1) await new Promise(requestAnimationFrame)
  expect(project('walk').elements()).toHaveLength(1)
})

test('a folder of projects that the list has not reached counts and shows them', async () => {
  localStorage.setItem('kavrix:sidebar-folders-open', '{}')
  const { domain } = createHeldLibrary({ '': ['walk'], Archive: ['sail', 'ski'] })
  const collections = domain.getCollectionContext()
  const { getCollections } = collections
  collections.getCollections = async (request) => {
    const answer = await getCollections(request)
    const isFolder = request?.libraryFolderId === 'Archive'
    // Splits the library in two: the general list returns only walk, and a request for the Archive
    // folder returns everything but walk. So sail and ski can come only from the folder's own
    // request.
    return { ...answer, elements: answer.elements.filter(({ id }) => isFolder !== (id === 'walk')) }
  }
  mountInScroller(domain)
  // The count is right while the folder is still closed and the general list has none of its
  // projects.
  await expect.element(folder('Archive')).toHaveTextContent('Archive2')
  await folder('Archive').click()
  await expect.element(project('ski')).toBeVisible()
})

test('a question gives the focus back to its menu, and does not outlast its page', async () => {
  await page.viewport(1200, 800)
  const { router } = mountInScroller(createHeldLibrary({ '': ['walk'] }).domain)
  const options = page.getByRole('button', { name: 'Project options' })
  const askForName = async () => {
    await project('walk').hover()
    await options.click()
    await page.getByRole('menuitem', { name: 'Rename' }).click()
    await expect.element(page.getByRole('textbox')).toHaveFocus()
  }
  await askForName()
  await userEvent.keyboard('{Escape}')
  // Escape closes the dialog, and focus must return to the options button although the menu entry
  // that opened the dialog is gone.
  await expect.element(options).toHaveFocus()

  await askForName()
  // Leaving by the router, without closing the dialog first, must take the dialog away too.
  await router.navigate('/elsewhere')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})
