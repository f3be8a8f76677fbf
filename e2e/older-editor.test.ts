/*
 * Walks through the editor with projects stored by an older editor and checks when they are
 * written. "Weekend recap" is opened, left, edited, saved and restored, while "With a shape" must
 * refuse every change tried on it. The records read at the start stay as they were and serve as
 * the reference: current asks the service again, and the two are compared. Each visit that changes
 * nothing ends with leaveUnchanged, which looks for traces both on the service and in the page's
 * own database.
 */
import { join } from 'node:path'

import { type EditorDocument, TICKS_PER_SECOND, walkItems } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

const PATIENT = { timeout: 90_000 }
const REFUSAL = 'Cannot edit an incomplete project import: sdk-only-shape'
const PICTURE = join(import.meta.dirname, '../app/renderer/assistant/edit-styles/posters/bold.jpg')

/**
 * Evaluated as text in the page, where evaluate waits for the promise. The database is closed
 * before the count is given, so that no open connection lingers in the editor's page.
 */
const LOCAL_DRAFT_COUNT = `new Promise((resolve) => {
  indexedDB.open('kavrix-editor-drafts').onsuccess = ({ target: { result: database } }) => {
    database.transaction('drafts').objectStore('drafts').count().onsuccess = ({ target }) => {
      database.close()
      resolve(target.result)
    }
  }
})`

/**
 * Hovering scrolls the handle into view and puts the pointer at its middle, so the box is measured
 * only afterwards. The target counts from the left edge: a handle 8 pixels wide, dragged by 40,
 * moves the pointer 44.
 */
async function dragLeft(page: Page, handle: Locator, pixels: number): Promise<void> {
  await handle.hover()
  const { x, y, height } = (await handle.boundingBox())!
  await page.mouse.down()
  await page.mouse.move(x - pixels, y + height / 2, { steps: 3 })
  await page.mouse.up()
}

/**
 * A drag of a file begins outside the page, where the page's mouse cannot reach, so the three drag
 * events are sent through the debugging protocol. They go to the middle of the target, in the
 * order of a real drag.
 */
async function dropFile(page: Page, target: Locator, path: string): Promise<void> {
  await target.hover()
  const { x, y, width, height } = (await target.boundingBox())!
  const session = await page.context().newCDPSession(page)
  const data = { items: [], files: [path], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await session.send('Input.dispatchDragEvent', {
      type,
      x: x + width / 2,
      y: y + height / 2,
      data,
    })
  }
}

test(
  'an older project is written only once it is edited, and never when part of it would be lost',
  { timeout: 420_000 },
  async () => {
    await using kavrix = await openKavrix()
    await kavrix.signIn('alex@kavrix.test')
    const { page } = kavrix
    page.setDefaultTimeout(PATIENT.timeout)
    const read = await readerOf(page)
    const { projects } = await read<ProjectsPage>('projects?limit=100')
    const [recap, withShape] = ['Weekend recap', 'With a shape'].map((name) =>
      projects.find(({ title }) => title === name),
    ) as [Project, Project]
    const current = ({ projectId }: Project) => read<Project>(`projects/${projectId}`)
    const button = (name: string) => page.getByRole('button', { name, exact: true })
    const clip = (id: string) => page.locator(`[data-clip-id="${id}"]`).first()
    // Matches only an enabled button with that name, so it waits until the editor has settled.
    const saved = () => page.getByRole('button', { name: 'Saved', disabled: false }).waitFor()
    const visit = (path: string) => page.goto(new URL(path, page.url()).href)

    // Leaving the editor gives it the chance to write, so the checks come after the move to the
    // home page. The revision must be the one from the start, with no draft on the service and
    // none in the page.
    async function leaveUnchanged(project: Project): Promise<void> {
      await page.getByRole('link', { name: 'Home' }).click()
      await page.waitForURL(/\/home$/)
      const { headRevision, drafts = [] } = await current(project)
      expect([headRevision, drafts]).toEqual([project.headRevision, []])
      expect(await page.evaluate(LOCAL_DRAFT_COUNT)).toBe(0)
    }

    await visit(`/collection/${recap.collectionId}`)
    await page.getByRole('button', { name: /^Weekend recap/ }).click()
    await page.getByRole('heading', { name: 'Weekend recap' }).waitFor()
    await page.getByRole('link', { name: 'Open in the editor' }).click()
    await saved()
    for (const id of ['morning', 'lake', 'evening', 'title', 'photo', 'badge', 'star']) {
      await clip(id).waitFor()
    }
    await button('Play').click()
    const readout = page.getByText(/^\d\d:\d\d:\d\d$/).first()
    // A readout that leaves zero shows that the older project really plays, and playing must not
    // count as an edit.
    await expect.poll(() => readout.textContent(), PATIENT).not.toBe('00:00:00')
    await leaveUnchanged(recap)

    await visit(`/editor/${recap.projectId}`)
    await saved()
    // Taken before the trim, to be compared with the width after the original is restored.
    const { width } = (await clip('evening').boundingBox())!
    await clip('badge').click()
    await button('Palettes Styles').click()
    await button('Shuffle colors').click()
    // Selecting another clip first moves the selection away from the badge, so that the trim
    // handle belongs to "evening".
    await clip('morning').click()
    await clip('evening').click()
    await dragLeft(page, clip('evening').locator('[data-trim-edge=end]'), 40)
    await page.keyboard.press('Control+s')
    await expect
      .poll(async () => (await current(recap)).headRevision, PATIENT)
      .toBeGreaterThan(recap.headRevision)
    await saved()
    // Reads the newest document from storage, so the checks below are on what was saved and not on
    // what the editor shows.
    const { project } = await read<EditorDocument>((await current(recap)).document.url)
    const items = [...walkItems(project.timeline.layers.flatMap(({ clips }) => clips))]
    const itemOf = (id: string) => items.find(({ item }) => item.id === id)!.item
    // The clip lasts six seconds in the stored project, so anything shorter comes from the trim.
    expect(itemOf('evening').durationTicks).toBeLessThan(6 * TICKS_PER_SECOND)
    // Shuffling keeps the preset but changes its colors, so the id must still match while the two
    // slots must not.
    expect(itemOf('badge')).toHaveProperty('palette.presetId', '103')
    expect(itemOf('badge')).not.toMatchObject({
      palette: { slots: { 1: '#12355b', 2: '#ffd166' } },
    })
    // The address from the start still leads to the old document without a format, so the edit was
    // written beside it and not over it.
    expect(await read(recap.document.url)).not.toHaveProperty('format')

    // Restoring has to bring back the old document itself, equal in content to the first one, and
    // the clip its former width.
    await button('Restore original edit').click()
    await button('Restore edit').click()
    await expect
      .poll(async () => read((await current(recap)).document.url), PATIENT)
      .toEqual(await read(recap.document.url))
    await expect.poll(async () => (await clip('evening').boundingBox())?.width, PATIENT).toBe(width)
    await saved()

    await visit(`/editor/${withShape.projectId}`)
    await saved()
    await page.getByRole('tab', { name: 'My Media' }).click()
    // Adding and deleting are both tried, since each could save a project whose shape was not
    // imported.
    await dropFile(page, button('weekend.mp4'), PICTURE)
    await page.getByText("You can't add anything to this project").waitFor()
    await clip('cut').click()
    await button('Delete selected item').click()
    await page.getByText(REFUSAL).waitFor()
    // The refused deletion must leave the clip in place, not take it away and then show the
    // message.
    expect(await clip('cut').isVisible()).toBe(true)
    await leaveUnchanged(withShape)
  },
)
