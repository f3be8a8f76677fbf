/*
 * Takes the editor through one long scenario in a running application: splitting, reordering,
 * recording and typing, with one save that is interrupted and one kill before the last edits are
 * saved. The helpers act on the page and wait for it to show the result, so that the next step
 * starts from a settled timeline. The outcome is checked in two places: the project's head as the
 * service gives it, and the drafts that the page keeps in IndexedDB. The kill replaces both the
 * page and the reader, so both have to be fetched anew before anything else is done.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

const PATIENT = { timeout: 60_000 }
const VERY_PATIENT = { timeout: 180_000 }

/**
 * Steps the playhead and splits where it stands. Clips are counted over all layers, and a split
 * may add more than one, so the wait asks only for a larger number.
 */
async function splitAfterFrames(page: Page, frames: number): Promise<void> {
  const clips = page.locator('[data-clip-id]')
  const before = await clips.count()
  const readout = page.getByText(/^\d\d:\d\d:\d\d$/).first()
  for (let step = 0; step < frames; step++) {
    const time = await readout.textContent()
    await page.keyboard.press('ArrowRight')
    // Without this wait, key presses could outrun the editor and the cut would fall on an earlier
    // frame.
    await expect.poll(() => readout.textContent(), PATIENT).not.toBe(time)
  }
  await page.keyboard.press('s')
  await expect.poll(() => clips.count(), PATIENT).toBeGreaterThan(before)
}

/** Drags the main row's second clip in front of its first, and gives its id. */
async function dragSecondClipToStart(page: Page, firstId: string): Promise<string> {
  // Finding the row through a clip that it holds keeps the clips of other layers out of the
  // positions below.
  const row = page.locator('[data-layer-id]', { has: page.locator(`[data-clip-id="${firstId}"]`) })
  const clips = row.locator('[data-clip-id]')
  // The id is read before the drag, because `nth(1)` looks the clip up again on every use and
  // means another one after the drop.
  const id = (await clips.nth(1).getAttribute('data-clip-id'))!
  const { x, y, height } = (await clips.first().boundingBox())!
  await clips.nth(1).hover(PATIENT)
  await page.mouse.down()
  // The drop point is the left edge of the first clip at half its height. The steps send moves in
  // between, as a real drag would.
  await page.mouse.move(x, y + height / 2, { steps: 3 })
  await page.mouse.up()
  await expect.poll(() => clips.first().getAttribute('data-clip-id'), PATIENT).toBe(id)
  await page.keyboard.press('Escape')
  return id
}

async function recordVoiceOver(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'Voiceover' }).click(PATIENT)
  await page.getByRole('button', { name: /^Record from/ }).click(PATIENT)
  // The take ends with the video when a busy machine misses the moment to stop it.
  const clips = page.locator('[data-clip-id]')
  const before = await clips.count()
  // The lookahead turns down "Stop · 0:00" and takes "Stop · 0:01", so a take is not stopped
  // before it has lasted a second.
  const stop = page.getByRole('button', { name: /^Stop · (?!0:00)/ })
  await expect
    .poll(async () => {
      // The button may vanish between the look and the click. Such a failure is swallowed, since
      // the number of clips decides when the wait ends, whoever stopped the take.
      if (await stop.isVisible()) await stop.dispatchEvent('click').catch(() => {})
      return clips.count()
    }, VERY_PATIENT)
    .toBeGreaterThan(before)
}

/** Leaves the caret in the text. */
async function typeOverLastText(page: Page, title: string): Promise<void> {
  await page
    .getByRole('button', { name: /^Text “/ })
    .last()
    .dblclick(PATIENT)
  // Until the field is there, typed letters would go to the editor itself, where a key such as "s"
  // is a command.
  await page.locator('main [contenteditable]').waitFor(PATIENT)
  await page.keyboard.type(title)
}

/** Of the drafts on this computer, each as the number of clips on its main row and its last text. */
const LOCAL_DRAFTS = `new Promise((resolve) => {
  indexedDB.open('kavrix-editor-drafts').onsuccess = ({ target: { result: database } }) => {
    database.transaction('drafts').objectStore('drafts').getAll().onsuccess = ({ target }) => {
      database.close()
      const timelines = target.result.map(({ document }) => document.project.timeline)
      resolve(timelines.map(({ layers, mainLayerId }) => [
        layers.find(({ id }) => id === mainLayerId).clips.length,
        layers.flatMap(({ clips }) => clips).findLast(({ kind }) => kind === 'text').text.value,
      ]))
    }
  }
})`

test(
  'edits, a take and a text that is being typed outlive a lost answer and a killed application',
  { timeout: 420_000 },
  async () => {
    await using kavrix = await openKavrix()
    await kavrix.signIn('alex@kavrix.test')
    // These two are variables because the kill makes them useless. The functions below read them
    // when called, so they follow the new page without being defined again.
    let { page } = kavrix
    let read = await readerOf(page)
    const { projectId, headRevision } = (await read<ProjectsPage>('projects?limit=1')).projects[0]!
    // Reduces the stored head to the few values that the scenario changes, so that one comparison
    // covers them all. A take is told from other sound by the name of its medium, which the clip
    // gives only by id.
    const head = async () => {
      const project = await read<Project>(`projects/${projectId}`)
      const document = await read<EditorDocument>(project.document.url)
      const { layers } = document.project.timeline
      const isTake = (assetId: string) =>
        document.media.some(({ id, name }) => id === assetId && name?.startsWith('voice-over-'))
      const takes = layers
        .flatMap(({ clips }) => clips)
        .filter((clip) => clip.kind === 'audio' && isTake(clip.audio.assetId)).length
      const texts = layers.flatMap(({ clips }) => clips).filter((clip) => clip.kind === 'text')
      const main = layers.find(({ id }) => id === document.project.timeline.mainLayerId)!
      return {
        revision: project.headRevision,
        clips: main.clips.length,
        first: main.clips[0]!.id,
        takes,
        text: texts.at(-1)!.text.value,
      }
    }
    // Read before the editor opens: later expectations count from these values.
    const { clips, first: firstBefore, text } = await head()
    const openEditor = () => page.goto(new URL(`/editor/${projectId}`, page.url()).href)
    const saved = () =>
      page.getByRole('button', { name: 'Saved', disabled: false }).waitFor(PATIENT)

    await openEditor()
    await saved()
    await splitAfterFrames(page, 2)
    const first = await dragSecondClipToStart(page, firstBefore)
    await recordVoiceOver(page)
    // Has to be set up before the save is started, so that it is in force when the request goes
    // out.
    await kavrix.control('interruptions', {
      method: 'POST',
      path: '/promote',
      cutAfterBytes: 10_000,
    })
    await page.keyboard.press('Control+s')
    // One split adds one clip to the main row and the drag adds none, hence `clips + 1`. The
    // revision may rise by exactly one, although the answer to the save was disturbed.
    await expect
      .poll(head, PATIENT)
      .toEqual({ revision: headRevision + 1, clips: clips + 1, first, takes: 1, text })

    // The editor hears of a revision that it does not know for its own, and the question can wait.
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click(PATIENT)
    await page.getByRole('dialog').waitFor({ state: 'detached' })
    // Wherever the take has ended, the cut is to go through this clip alone.
    await page.locator('[data-ruler]').click({ ...PATIENT, position: { x: 60, y: 28 } })
    // Shows that the click on the ruler has moved the playhead, to somewhere from 1 to just under
    // 5 seconds, before the steps start from there.
    await page.getByText(/^00:0[1-4]:\d\d$/).waitFor(PATIENT)
    await page.locator(`[data-clip-id="${first}"]`).click(PATIENT)
    await splitAfterFrames(page, 2)
    await typeOverLastText(page, 'Typed until the end')
    // The kill must not come before the draft is written. The poll waits for a single draft that
    // holds both the second split and the whole text.
    await expect
      .poll(() => page.evaluate(LOCAL_DRAFTS), PATIENT)
      .toEqual([[clips + 2, 'Typed until the end']])

    page = await kavrix.killAndRestart()
    read = await readerOf(page)
    await openEditor()
    await page.getByRole('button', { name: 'Keep my version' }).click(PATIENT)
    // The version that is kept becomes one more revision on top of the first save. The order of
    // the clips and the single take have to come through unchanged.
    await expect.poll(head, PATIENT).toEqual({
      revision: headRevision + 2,
      clips: clips + 2,
      first,
      takes: 1,
      text: 'Typed until the end',
    })
    await saved()
    // Once the service has the edits, no draft may stay behind.
    await expect.poll(() => page.evaluate(LOCAL_DRAFTS), PATIENT).toEqual([])
  },
)
