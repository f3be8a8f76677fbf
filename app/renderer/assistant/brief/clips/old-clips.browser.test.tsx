/*
 * Checks the checkbox that keeps finished clips beside their new versions, in a plan that shows it
 * from the beginning and in one where it comes only with the first change. What became of the
 * choice is read from the names of the clip buttons.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BRIEF, ClipsCard, KEPT } from './testing/clips-card.tsx'

test('the old clip stays beside its new version for whoever says so on the card', async () => {
  mountScreen(<ClipsCard messageId="old" />, {} as Domain)
  const soup = (end: RegExp) => page.getByRole('button', { name: end })
  const keep = page.getByRole('checkbox', { name: 'Keep the old version as well' })
  await expect.element(keep).not.toBeChecked()
  await page.getByText('Keep the old version as well').click()
  await expect.element(soup(/soup Square, beside this one/)).toBeVisible()
  await expect.element(page.getByText('10 credits')).toBeVisible()
  // The clip goes to staying as it is and back to its new shape. The choice to keep the old one
  // must outlast that round.
  await soup(/soup Square/).click()
  await soup(/soup Stays/).click()
  await expect.element(soup(/soup Square, beside this one/)).toBeVisible()
  await keep.click()
  // The pattern ends right after the shape, so it fails while the name still says that the old one
  // stays.
  await expect.element(soup(/soup Square$/)).toBeVisible()
})

test('where all clips are there to choose from, the old one of the first that changes can stay, too', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 9_000 }]
  const bread = { projectId: 'bread', title: 'bread', headline: '', score: null, parts }
  const joining = [{ ...bread, aspect: '9:16' as const }]
  // Nothing is made at first, so there is no old version to ask about until bread changes.
  const proposed = { ...BRIEF, clips: KEPT, outputs: 0, results: [], joining }
  mountScreen(<ClipsCard messageId="by-hand" proposed={proposed} />, {} as Domain)
  const keep = page.getByRole('checkbox', { name: 'Keep the old version as well' })
  await expect.element(page.getByRole('button', { name: /bread Stays/ })).toBeVisible()
  await expect.element(keep).not.toBeInTheDocument()
  await page.getByRole('button', { name: /bread Stays/ }).click()
  await keep.click()
  await expect.element(page.getByRole('button', { name: /bread .*beside this one/ })).toBeVisible()
})
