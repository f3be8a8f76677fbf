import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BRIEF, ClipsCard } from './testing/clips-card.tsx'

test('a clip from before comes back by a click, and stays away by another one', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 32_400 }]
  const own = { id: '1', projectId: 'salad', title: 'salad', headline: '', score: null, parts }
  const further = [{ ...own, aspect: '9:16' as const }]
  mountScreen(<ClipsCard messageId="former" proposed={{ ...BRIEF, further }} />, {} as Domain)
  const salad = page.getByRole('button', { name: /^salad/ })
  await expect.element(salad).not.toBeInTheDocument()
  await page.getByRole('button', { name: '1 clip from before' }).click()
  await expect.element(salad).toHaveAccessibleName('salad Vertical · 32 s')
  await salad.click()
  await expect.element(salad).toHaveAttribute('aria-pressed', 'true')
  await expect.element(salad).toHaveAccessibleName(/Comes back/)
  await expect.element(page.getByText('10 credits')).toBeVisible()
  const shape = (name: string) =>
    page.getByRole('listitem').filter({ hasText: 'salad' }).getByRole('radio', { name })
  await shape('Horizontal').click()
  await expect.element(salad).toHaveAccessibleName(/Comes back · Horizontal/)
  await expect.element(page.getByText('20 credits')).toBeVisible()
  await shape('Vertical').click()
  await expect.element(page.getByText('10 credits')).toBeVisible()
  salad.element().focus()
  await userEvent.keyboard(' ')
  await expect.element(salad).toHaveAttribute('aria-pressed', 'false')
})

test('a clip from before has its shapes to choose where it can come in them', async () => {
  mountScreen(<ClipsCard messageId="former-as-it-is" />, {} as Domain)
  await page.getByRole('button', { name: '1 clip from before' }).click()
  await page.getByRole('button', { name: /^salad/ }).click()
  await expect.element(page.getByRole('button', { name: /^salad Comes back/ })).toBeVisible()
  await expect.element(page.getByRole('radio')).not.toBeInTheDocument()
})
