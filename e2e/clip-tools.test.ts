import { type EditorDocument, ticksToSeconds, type VideoClip } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

const PATIENT = { timeout: 90_000 }
const TEASER_ID = 'collection-hook-teaser'

const LOCAL_DRAFTS = `new Promise((resolve) => {
  indexedDB.open('kavrix-editor-drafts').onsuccess = ({ target: { result: database } }) => {
    database.transaction('drafts').objectStore('drafts').getAll().onsuccess = ({ target }) => {
      database.close()
      resolve(target.result.map(({ document }) => document))
    }
  }
})`

function editsOf({ project: { timeline } }: EditorDocument) {
  const clips = timeline.layers.find(({ id }) => id === timeline.mainLayerId)!.clips as VideoClip[]
  const scenes = clips.filter(({ id }) => id !== TEASER_ID)
  return {
    hasTeaser: clips[0]!.id === TEASER_ID,
    layoutId: scenes[0]!.layout?.presetId,
    seconds: ticksToSeconds(scenes.reduce((sum, { durationTicks }) => sum + durationTicks, 0)),
  }
}

const localEdits = async (page: Page) =>
  (await page.evaluate<EditorDocument[]>(LOCAL_DRAFTS)).map(editsOf)

const openTool = (page: Page, name: string) => page.getByRole('tab', { name }).click(PATIENT)

/** Never the first, so that the first scene stays; never a pause. */
async function cutSentence(page: Page): Promise<void> {
  const kept = page.getByRole('checkbox', { name: 'Cut', checked: true })
  const rows = page.getByRole('listitem').filter({ has: kept, hasText: /\d:\d\d/ })
  await rows.nth(1).getByRole('checkbox').click(PATIENT)
}

test(
  'clip edits outlive a lost answer and a killed application',
  { timeout: 360_000 },
  async () => {
    await using kavrix = await openKavrix()
    await kavrix.signIn('alex@kavrix.test')
    let { page } = kavrix
    let read = await readerOf(page)
    const { projects } = await read<ProjectsPage>('projects?limit=100')
    const { projectId, collectionId } = projects.find(
      ({ title }) => title === 'Cut the first ten minutes',
    )!
    const head = async () => {
      const { document } = await read<Project>(`projects/${projectId}`)
      return editsOf(await read<EditorDocument>(document.url))
    }
    const openClip = () =>
      page.goto(new URL(`/collection/${collectionId}?clip=${projectId}`, page.url()).href)
    const untouched = await head()

    await openClip()
    await openTool(page, 'Hook')
    await page.getByRole('switch', { name: 'Moment teaser' }).click(PATIENT)
    await expect.poll(head, PATIENT).toEqual({ ...untouched, hasTeaser: true })
    await openTool(page, 'Framing')
    const layouts = page.getByRole('region').getByRole('button', { pressed: false })
    await layouts.and(page.locator('[aria-pressed]:has(canvas)')).first().click(PATIENT)
    await expect.poll(async () => (await head()).layoutId, PATIENT).not.toBe(untouched.layoutId)
    await expect.poll(() => localEdits(page), PATIENT).toEqual([])
    const reframed = await head()

    // One more save arrives, unanswered. A retry would find that out, so none gets through.
    let saves = 0
    await page.route(/\/revisions$/, (route) =>
      route.request().method() === 'POST' && ++saves > 1 ? route.abort() : route.continue(),
    )
    await kavrix.control('interruptions', {
      method: 'POST',
      path: '/commit',
      cutAfterBytes: 10_000,
    })
    await openTool(page, 'Adjust')
    await cutSentence(page)
    await expect.poll(async () => (await head()).seconds, PATIENT).toBeLessThan(reframed.seconds)
    const cutOnce = await head()
    await cutSentence(page)
    await expect
      .poll(async () => (await localEdits(page))[0]?.seconds, PATIENT)
      .toBeLessThan(cutOnce.seconds)
    const [cutTwice] = await localEdits(page)

    page = await kavrix.killAndRestart()
    read = await readerOf(page)
    await openClip()
    await page.getByRole('button', { name: 'Keep my version' }).click(PATIENT)
    await expect.poll(head, PATIENT).toEqual({ ...reframed, seconds: cutTwice!.seconds })
    await expect.poll(() => localEdits(page), PATIENT).toEqual([])

    // A phone's sheet is a step in the history, and its tool a part of the address.
    await page.setViewportSize({ width: 390, height: 800 })
    await openTool(page, 'Quality')
    await page.waitForURL(/tool=quality/, PATIENT)
    await page.getByRole('button', { name: 'Done' }).click(PATIENT)
    await page.waitForURL(({ searchParams }) => !searchParams.has('tool'), PATIENT)
    await page.getByRole('dialog').waitFor({ state: 'detached', ...PATIENT })
    await page.setViewportSize({ width: 1280, height: 800 })

    // Opened straight after a change, the editor has it and asks nothing.
    await openTool(page, 'Hook')
    await page.getByRole('switch', { name: 'Moment teaser' }).click(PATIENT)
    await page.getByText('Editor', { exact: true }).click(PATIENT)
    await page.locator('[data-clip-id]').first().waitFor(PATIENT)
    expect((await head()).hasTeaser).toBe(false)
    expect(await page.locator(`[data-clip-id="${TEASER_ID}"]`).count()).toBe(0)
    expect(await page.getByRole('dialog').count()).toBe(0)
  },
)
