import type { EditorDocument } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

const PATIENT = { timeout: 60_000 }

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

async function recordVoiceOver(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'Voiceover' }).click(PATIENT)
  await page.getByRole('button', { name: /^Record from/ }).click(PATIENT)
  // The take ends with the video when a busy machine misses the moment to stop it.
  const clips = page.locator('[data-clip-id]')
  const before = await clips.count()
  const stop = page.getByRole('button', { name: /^Stop · (?!0:00)/ })
  await expect
    .poll(async () => {
      await stop.click({ timeout: 1000 }).catch(() => {})
      return clips.count()
    }, PATIENT)
    .toBeGreaterThan(before)
}

/** Of the drafts on this computer, each as the number of clips on its main row. */
const LOCAL_DRAFTS = `new Promise((resolve) => {
  indexedDB.open('kavrix-editor-drafts').onsuccess = ({ target: { result: database } }) => {
    database.transaction('drafts').objectStore('drafts').getAll().onsuccess = ({ target }) => {
      database.close()
      const timelines = target.result.map(({ document }) => document.project.timeline)
      resolve(timelines.map(({ layers, mainLayerId }) => layers.find(({ id }) => id === mainLayerId).clips.length))
    }
  }
})`

test(
  'edits and a take outlive a lost answer and a killed application',
  { timeout: 240_000 },
  async () => {
    await using kavrix = await openKavrix()
    await kavrix.signIn('alex@kavrix.test')
    let { page } = kavrix
    let read = await readerOf(page)
    const { projectId, headRevision } = (await read<ProjectsPage>('projects?limit=1')).projects[0]!
    const head = async () => {
      const project = await read<Project>(`projects/${projectId}`)
      const document = await read<EditorDocument>(project.document.url)
      const { layers } = document.project.timeline
      const isTake = (assetId: string) =>
        document.media.some(({ id, name }) => id === assetId && name?.startsWith('voice-over-'))
      const takes = layers
        .flatMap(({ clips }) => clips)
        .filter((clip) => clip.kind === 'audio' && isTake(clip.audio.assetId)).length
      const main = layers.find(({ id }) => id === document.project.timeline.mainLayerId)!
      return { revision: project.headRevision, clips: main.clips.length, takes }
    }
    const { clips } = await head()
    const openEditor = () => page.goto(new URL(`/editor/${projectId}`, page.url()).href)
    const saved = () =>
      page.getByRole('button', { name: 'Saved', disabled: false }).waitFor(PATIENT)

    await openEditor()
    await saved()
    await splitAfterFrames(page, 2)
    await recordVoiceOver(page)
    await kavrix.control('interruptions', {
      method: 'POST',
      path: '/promote',
      cutAfterBytes: 10_000,
    })
    await page.keyboard.press('Control+s')
    await expect
      .poll(head, PATIENT)
      .toEqual({ revision: headRevision + 1, clips: clips + 1, takes: 1 })

    // The editor hears of a revision that it does not know for its own, and the question can wait.
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click(PATIENT)
    await page.getByRole('dialog').waitFor({ state: 'detached' })
    await splitAfterFrames(page, 2)
    await expect.poll(() => page.evaluate(LOCAL_DRAFTS), PATIENT).toEqual([clips + 2])

    page = await kavrix.killAndRestart()
    read = await readerOf(page)
    await openEditor()
    await page.getByRole('button', { name: 'Keep my version' }).click(PATIENT)
    await expect
      .poll(head, PATIENT)
      .toEqual({ revision: headRevision + 2, clips: clips + 2, takes: 1 })
    await saved()
    await expect.poll(() => page.evaluate(LOCAL_DRAFTS), PATIENT).toEqual([])
  },
)
