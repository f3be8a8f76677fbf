import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'

test('in a narrow window a person renames, files and deletes projects, and a reload keeps it', async () => {
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  const { page } = kavrix
  await page.setViewportSize({ width: 390, height: 800 })
  await page.getByRole('link', { name: 'Projects' }).click()
  const project = (name: string) => page.getByRole('listitem').filter({ hasText: name })
  const choose = async (name: string, action: string) => {
    await project(name).hover()
    await project(name).getByRole('button', { name: 'Project options' }).click()
    await page.getByRole('menuitem', { name: action }).click()
  }
  // A closed dialog still takes its step out of the history, which would stop a reload.
  const reload = async () => {
    await page.waitForFunction('history.state?.dialogId === undefined')
    await page.reload()
  }

  await choose('Studio tour 2026', 'Rename')
  await page.getByRole('textbox', { name: 'Display name' }).fill('Studio tour 2027')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })

  await choose('Studio tour 2027', 'Move to folder')
  await page.getByRole('dialog').getByRole('button', { name: 'Podcast' }).click()
  await page.getByRole('button', { name: 'Move', exact: true }).click()
  await project('Studio tour 2027').waitFor({ state: 'hidden' })

  await reload()
  await page.getByRole('button', { name: /^Podcast ?2/ }).click()
  await choose('Episode 12', 'Delete')
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await project('Episode 12').waitFor({ state: 'hidden' })

  await reload()
  await page.getByRole('button', { name: /^Podcast ?1/ }).click()
  await project('Studio tour 2027').waitFor()
  expect(await project('Episode 12').count()).toBe(0)
  expect(kavrix.complaints).toEqual([])
})
