import { NuqsAdapter } from 'nuqs/adapters/react-router/v8'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { drag } from '../../shell/testing/drag.ts'
import { createHeldLibrary, type LibraryContents } from '../../shell/testing/held-library.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ProjectsLibrary } from './projects-library.tsx'
import { LONG_PRESS_MS } from './use-long-press.ts'

const mountLibrary = (domain: Domain) =>
  mountScreen(
    <NuqsAdapter>
      <div style={{ height: 700 }}>
        <ProjectsLibrary />
      </div>
    </NuqsAdapter>,
    domain,
  )

async function mountPage(contents: LibraryContents) {
  await page.viewport(1200, 800)
  const library = createHeldLibrary(contents)
  const { router } = mountLibrary(library.domain)
  const askedFor = () => library.changes.map(({ name }) => name)
  return { ...library, askedFor, path: () => router.state.location.pathname }
}

const project = (name: string) => page.getByRole('link', { name: new RegExp(`^${name} ?Edited`) })
const check = (name: string) => page.getByRole('checkbox', { name: `Select “${name}”` })
const folder = (name: string) => page.getByRole('button', { name: new RegExp(`^${name} ?\\d`) })
const selection = page.getByRole('toolbar', { name: 'Selection actions' })

test('the top shows what lies in no folder, a search looks into all of them', async () => {
  await mountPage({ '': ['walk'], Travel: ['train', 'boat'] })
  await expect.element(project('walk')).toBeVisible()
  expect(project('train').query()).toBeNull()

  const search = page.getByRole('textbox', { name: 'Search projects…' })
  await userEvent.fill(search, 'TRA')
  await expect.element(project('train')).toBeVisible()
  await expect.element(project('walk')).not.toBeInTheDocument()
  await userEvent.clear(search)

  await folder('Travel').click()
  await expect.element(project('boat')).toBeVisible()
  expect(project('walk').query()).toBeNull()
  await page.getByRole('button', { name: 'Projects', exact: true }).click()
  await expect.element(project('walk')).toBeVisible()
})

test('an empty folder does not blame filters that nobody has set', async () => {
  await mountPage({ '': ['walk'], Travel: [] })
  await folder('Travel').click()
  await expect.element(page.getByText('No projects here yet.')).toBeVisible()
  const search = page.getByRole('textbox', { name: 'Search projects…' })
  await userEvent.fill(search, 'tra')
  await expect.element(page.getByText('No projects match these filters.')).toBeVisible()
  await userEvent.clear(search)
  await expect.element(page.getByText('No projects here yet.')).toBeVisible()
})

test('projects that cannot be loaded are reported, and come as soon as the service is back', async () => {
  const { domain } = createHeldLibrary({ '': ['walk'] })
  const collections = domain.getCollectionContext()
  const { getCollections } = collections
  collections.getCollections = () => Promise.reject(new Error('The service is away'))
  mountLibrary(domain)
  await expect.element(page.getByText("We couldn't load your projects.")).toBeVisible()

  collections.getCollections = getCollections
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect.element(project('walk')).toBeVisible()
  expect(page.getByRole('alert').query()).toBeNull()
})

test('the next projects are there before the last one comes into view', async () => {
  await mountPage({ '': Array.from({ length: 20 }, (_, index) => `walk ${30 - index}`) })
  await expect.element(project('walk 23')).toBeInTheDocument()
  project('walk 23').element().scrollIntoView({ block: 'end' })
  await expect.element(project('walk 18')).toBeInTheDocument()
  await expect.element(project('walk 19')).not.toBeInViewport()
})

test('by name, projects show only once all of them are known; a search asks for all at once', async () => {
  const names = Array.from({ length: 150 }, (_, index) => `walk ${999 - index}`)
  const { domain } = createHeldLibrary({ '': names })
  const collections = domain.getCollectionContext()
  const { getCollections } = collections
  const isAllowed = Promise.withResolvers<void>()
  const asked: number[] = []
  collections.getCollections = async (query = {}) => {
    asked.push(query.limit!)
    if (query.limit === 100) await isAllowed.promise
    return getCollections(query)
  }
  mountLibrary(domain)
  await expect.element(project('walk 999')).toBeVisible()

  const search = page.getByRole('textbox', { name: 'Search projects…' })
  await userEvent.fill(search, '99')
  await expect.element(project('walk 998')).toBeVisible()
  await expect.element(page.getByText('Loading projects...')).toBeVisible()
  await userEvent.clear(search)
  await page.getByRole('button', { name: 'View' }).click()
  await page.getByRole('menuitemradio', { name: 'Name (A-Z)' }).click()
  await expect.element(project('walk 999')).not.toBeInTheDocument()

  isAllowed.resolve()
  await expect.element(project('walk 850')).toBeVisible()
  const shown = page
    .getByRole('listitem')
    .elements()
    .map(({ textContent }) => textContent)
  expect(shown.map((text) => text.slice(0, 8))).toEqual(names.toReversed())
  expect(asked.filter((limit) => limit === 100)).toHaveLength(2)
})

test('what could not be deleted stays checked, and the question stays open', async () => {
  const { answerNext, askedFor, path } = await mountPage({ '': ['walk', 'swim', 'run'] })
  await check('walk').click()
  // A click opens nothing while something is checked.
  await project('swim').click()
  await expect.element(check('swim')).toBeChecked()
  expect(path()).toBe('/')

  await selection.getByRole('button', { name: 'Delete' }).click()
  const question = page.getByRole('dialog', { name: 'Delete 2 projects?' })
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect.poll(askedFor).toEqual(['delete walk', 'delete swim'])
  await answerNext('accept')
  await answerNext('refuse')

  const smallerQuestion = page.getByRole('dialog', { name: 'Delete 1 project?' })
  await smallerQuestion.getByRole('button', { name: 'Delete' }).click()
  await expect.poll(askedFor).toEqual(['delete swim'])
  await answerNext('accept')
  await expect.element(selection).not.toBeInTheDocument()
  await expect.element(project('run')).toBeVisible()
  expect(project('swim').query()).toBeNull()
})

test('what is deleted elsewhere is checked no longer', async () => {
  const { domain, answerNext } = await mountPage({ '': ['walk', 'swim'] })
  await check('walk').click()
  void domain.getCollectionContext().deleteCollection('walk')
  await answerNext('accept')
  expect(selection.query()).not.toBeNull()

  // The page asks for the list again after a change of its own.
  const swim = page.getByRole('listitem').filter({ hasText: 'swim' })
  await swim.getByRole('button', { name: 'Project options' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await answerNext('accept')
  await expect.element(selection).not.toBeInTheDocument()
  await expect.element(page.getByText('No projects yet')).toBeVisible()
})

test('a deletion whose answer is lost shows what has become of the project', async () => {
  const { domain, answerNext, askedFor } = await mountPage({ '': ['walk'] })
  await page.getByRole('button', { name: 'Project options' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  void domain.getCollectionContext().deleteCollection('walk')
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect.poll(askedFor).toHaveLength(2)
  await answerNext('accept')
  await answerNext('refuse')
  await expect.element(page.getByText('No projects yet')).toBeVisible()
})

test('the keyboard opens a project’s menu at its first entry', async () => {
  await mountPage({ '': ['walk'] })
  await expect.element(project('walk')).toBeVisible()
  project('walk').element().focus()
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(page.getByRole('menuitem', { name: 'Rename' })).toHaveFocus()
})

test('checked projects are dragged together; two loose ones share a new folder', async () => {
  const { answerNext, askedFor } = await mountPage({ '': ['walk', 'swim', 'run'], Sport: ['row'] })
  await check('walk').click()
  await check('swim').click()
  await userEvent.dragAndDrop(project('swim'), folder('Sport'))
  for (const name of ['walk', 'swim']) {
    await expect.poll(askedFor).toEqual([`move ${name} to Sport`])
    await answerNext('accept')
  }
  await expect.element(page.getByText('2 projects moved to Sport')).toBeVisible()
  await expect.element(selection).not.toBeInTheDocument()

  await folder('Sport').click()
  await drag(project('walk'), page.getByRole('button', { name: 'Projects', exact: true }))
  await expect.poll(askedFor).toEqual(['move walk to null'])
  await answerNext('accept')
  await page.getByRole('button', { name: 'Projects', exact: true }).click()

  await drag(project('run'), project('walk'))
  await userEvent.fill(page.getByRole('textbox', { name: 'Folder name' }), ' Legs ')
  await userEvent.keyboard('{Enter}')
  await expect.poll(askedFor).toEqual(['create Legs'])
  await answerNext('accept')
  await expect.poll(askedFor).toEqual(['move walk to Legs'])
})

test('all that is checked moves into a folder that is made on the way', async () => {
  const { answerNext, askedFor } = await mountPage({ '': ['walk', 'swim', 'run'] })
  await check('walk').click()
  await check('swim').click()
  await selection.getByRole('button', { name: 'Move to folder' }).click()
  const picker = page.getByRole('dialog', { name: 'Move to folder' })
  await picker.getByRole('button', { name: 'New folder' }).click()
  const folderName = page.getByRole('textbox', { name: 'Folder name' })
  await userEvent.fill(folderName, 'Sport')
  await userEvent.keyboard('{Enter}')
  await answerNext('refuse')
  // The name is still there for another try.
  await expect.element(folderName).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await answerNext('accept')
  const sport = picker.getByRole('button', { name: 'Sport' })
  await expect.element(sport).toHaveAttribute('aria-pressed', 'true')
  await picker.getByRole('button', { name: 'Move', exact: true }).click()
  for (const name of ['walk', 'swim']) {
    await expect.poll(askedFor).toEqual([`move ${name} to Sport`])
    await answerNext('accept')
  }
  await expect.element(selection).not.toBeInTheDocument()
})

test('a finger that rests on a project checks it; one that moves on does not', async () => {
  await mountPage({ '': ['walk', 'swim'] })
  await expect.element(project('walk')).toBeVisible()
  const touch = (name: string, type: string, clientX: number) =>
    project(name)
      .element()
      .dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'touch', clientX }))
  touch('walk', 'pointerdown', 100)
  touch('walk', 'pointermove', 111)
  await new Promise((resolve) => setTimeout(resolve, 2 * LONG_PRESS_MS))
  expect(selection.query()).toBeNull()

  // The finger slides away before it lifts, so that no click ends the press; the next one counts.
  const nextClicks = [() => project('swim').click(), () => userEvent.keyboard('{Enter}')]
  for (const click of nextClicks) {
    touch('swim', 'pointerdown', 100)
    touch('swim', 'pointermove', 109)
    await expect.element(check('swim')).toBeChecked()
    await click()
    await expect.element(check('swim')).not.toBeChecked()
  }
})
