import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { EditorDocument } from '@kavrix/editor-document'
import type { ProjectRender, ProjectsPage } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf, reviseProject } from './service-reader.ts'

const PATIENT = { timeout: 120_000 }

/** Renders are drawn in software here: the clip becomes a small one without its title. */
const shrunk = ({ project }: EditorDocument) => ({
  project: {
    ...project,
    display: { ...project.display, width: 90, height: 160 },
    timeline: { ...project.timeline, layers: project.timeline.layers.slice(0, 1) },
  },
})

test('a sample’s clips are deleted, watched and downloaded', { timeout: 360_000 }, async () => {
  await using kavrix = await openKavrix()
  await kavrix.signIn('ana@example.com')
  const { page } = kavrix
  page.setDefaultTimeout(PATIENT.timeout)
  const read = await readerOf(page)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const storedTitles = async () =>
    (await read<ProjectsPage>('projects?limit=100')).projects.map(({ title }) => title)

  const { projects } = await read<ProjectsPage>('projects?limit=100')
  const { collectionId } = projects.find(({ title }) => title === 'The one-euro breakfast')!
  const [kept, unwanted] = projects
    .filter((project) => project.collectionId === collectionId)
    .toSorted((a, b) => a.durationMs! - b.durationMs!)
  await reviseProject(page, read, kept!, shrunk)
  await read(`projects/${kept!.projectId}`, { method: 'PATCH', body: { title: 'Open 24/7' } })
  await page
    .getByRole('link', { name: /^The one-euro breakfast/ })
    .first()
    .click()

  const results = page.getByRole('navigation', { name: 'Results' })
  const cardOf = (title: string) => results.getByRole('listitem').getByTitle(title, { exact: true })
  async function choose(title: string, action: string): Promise<void> {
    await cardOf(title).click()
    await button(`Options for ${title}`).click()
    await page.getByRole('menuitem', { name: action }).click()
  }

  // A toast stays for as long as the pointer rests on it, however slow the machine.
  await choose(unwanted!.title, 'Delete')
  await button('Undo').hover({ force: true })
  await button('Undo').click()
  await cardOf(unwanted!.title).waitFor()
  expect(await storedTitles()).toContain(unwanted!.title)
  await choose(unwanted!.title, 'Delete')
  await expect.poll(storedTitles, PATIENT).not.toContain(unwanted!.title)
  expect(await cardOf(unwanted!.title).count()).toBe(0)

  await cardOf('Open 24/7').click()
  const isFullScreen = () => page.evaluate('document.fullscreenElement !== null')
  for (const expected of [true, false]) {
    await button('Full screen').click()
    await expect.poll(isFullScreen, PATIENT).toBe(expected)
  }

  const requested = page.waitForResponse(
    (answer) =>
      answer.request().method() === 'POST' && new URL(answer.url()).pathname.endsWith('/renders'),
  )
  await choose('Open 24/7', 'Download')
  const { id } = (await (await requested).json()) as ProjectRender
  await page.getByText('Video saved in Downloads').waitFor()
  await choose('Open 24/7', 'Download')
  await expect.poll(() => page.getByText('Video saved in Downloads').count(), PATIENT).toBe(2)
  expect(await readdir(kavrix.downloadsFolder)).toEqual(['Open 24-7 (1).mp4', 'Open 24-7.mp4'])

  const { videoUrl } = await read<ProjectRender>(`projects/${kept!.projectId}/renders/${id}`)
  const storedHash = await page.evaluate(async (url) => {
    const digest = await crypto.subtle.digest('SHA-256', await (await fetch(url)).arrayBuffer())
    return [...new Uint8Array(digest)]
  }, videoUrl!)
  const saved = await readFile(join(kavrix.downloadsFolder, 'Open 24-7.mp4'))
  expect([...new Uint8Array(await crypto.subtle.digest('SHA-256', saved))]).toEqual(storedHash)
  expect(kavrix.complaints).toEqual([])
})
