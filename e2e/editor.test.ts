import type { EditorDocument } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'

const PATIENT = { timeout: 60_000 }

/** Reads from the service as the signed-in page does. */
async function readerOf(page: Page) {
  const asked = page.waitForRequest((request) => /\/api\/collections/.test(request.url()))
  await page.reload()
  const request = await asked
  const api = request.url().replace(/collections.*/, '')
  const authorization = request.headers().authorization!
  return <Answer>(path: string): Promise<Answer> =>
    page.evaluate(
      async ({ url, headers }) => (await fetch(url, { headers })).json() as Promise<Answer>,
      path.startsWith('http')
        ? { url: path, headers: {} }
        : { url: api + path, headers: { authorization } },
    )
}

async function splitAfterFrames(page: Page, frames: number): Promise<void> {
  const clips = page.locator('[data-clip-id]')
  const before = await clips.count()
  const readout = page.getByText(/^\d\d:\d\d:\d\d$/).first()
  for (let step = 0; step < frames; step++) {
    const time = await readout.textContent()
    await page.keyboard.press('ArrowRight')
    await expect.poll(() => readout.textContent(), PATIENT).not.toBe(time)
  }
  await page.keyboard.press('s')
  await expect.poll(() => clips.count(), PATIENT).toBeGreaterThan(before)
}

/** Of the drafts on this computer, each as the number of clips on its main row. */
const LOCAL_DRAFTS = `new Promise((resolve) => {
  indexedDB.open('kavrix-editor-drafts').onsuccess = ({ target: { result: database } }) => {
    database.transaction('drafts').objectStore('drafts').getAll().onsuccess = ({ target }) => {
      database.close()
      resolve(target.result.map(({ document }) => document.project.timeline.layers[0].clips.length))
    }
  }
})`

test('edits outlive a lost answer and a killed application', { timeout: 240_000 }, async () => {
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  let { page } = kavrix
  let read = await readerOf(page)
  const { projectId, headRevision } = (await read<ProjectsPage>('projects?limit=1')).projects[0]!
  const head = async () => {
    const project = await read<Project>(`projects/${projectId}`)
    const { timeline } = (await read<EditorDocument>(project.document.url)).project
    return { revision: project.headRevision, clips: timeline.layers[0]!.clips.length }
  }
  const { clips } = await head()
  const openEditor = () => page.goto(new URL(`/editor/${projectId}`, page.url()).href)
  const saved = () => page.getByRole('button', { name: 'Saved', disabled: false }).waitFor(PATIENT)

  await openEditor()
  await saved()
  await splitAfterFrames(page, 2)
  await kavrix.control('interruptions', { method: 'POST', path: '/promote', cutAfterBytes: 10_000 })
  await page.keyboard.press('Control+s')
  await expect.poll(head, PATIENT).toEqual({ revision: headRevision + 1, clips: clips + 1 })

  // The editor hears of a revision that it does not know for its own, and the question can wait.
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click(PATIENT)
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await splitAfterFrames(page, 2)
  await expect.poll(() => page.evaluate(LOCAL_DRAFTS), PATIENT).toEqual([clips + 2])

  page = await kavrix.killAndRestart()
  read = await readerOf(page)
  await openEditor()
  await page.getByRole('button', { name: 'Keep my version' }).click(PATIENT)
  await expect.poll(head, PATIENT).toEqual({ revision: headRevision + 2, clips: clips + 2 })
  await saved()
  await expect.poll(() => page.evaluate(LOCAL_DRAFTS), PATIENT).toEqual([])
})
