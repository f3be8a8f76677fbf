import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BRIEF, ClipsCard, KEPT } from './testing/clips-card.tsx'

test('what was chosen is there again for whoever comes back to its message', async () => {
  const bread = page.getByRole('button', { name: /Number 2 bread/ })
  const chat = { path: '/chat', address: '/chat' }
  const { router } = mountScreen(<ClipsCard messageId="left" />, {} as Domain, chat)
  await bread.click()
  await expect.element(page.getByText('20 credits')).toBeVisible()
  await router.navigate('/home')
  await expect.element(bread).not.toBeInTheDocument()
  await router.navigate('/chat')
  await expect.element(bread).toHaveAttribute('aria-pressed', 'true')
  await expect.element(page.getByText('20 credits')).toBeVisible()
})

test('finished clips change places, and the keyboard stays with the one that moves', async () => {
  mountScreen(
    <ClipsCard messageId="sequence" proposed={{ ...BRIEF, clips: KEPT, outputs: 0 }} />,
    {} as Domain,
  )
  await page.getByRole('button', { name: 'Order of your clips' }).click()
  const list = page.getByRole('list', { name: 'Order of your clips' })
  const forward = list.getByRole('button', { name: 'Move “bread” forward' })
  await expect.element(list).toHaveTextContent('1soup2bread')
  forward.element().focus()
  await userEvent.keyboard(' ')
  await expect.element(list).toHaveTextContent('1bread2soup')
  await expect.element(forward).toHaveFocus()
  await expect.element(forward).toHaveAttribute('aria-disabled', 'true')
})

test('each clip tells its film where they come from several', async () => {
  const films = { soup: ['day'], bread: ['day', 'night'] }
  mountScreen(<ClipsCard messageId="films" films={films} />, {} as Domain)
  await expect.element(page.getByText(/^Square · Day one$/)).toBeVisible()
  await expect.element(page.getByText(/^Stays as it is · Day one, Video$/)).toBeVisible()
})

test('a row tells what a start makes: nothing comes twice, and its shape can still be chosen', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 32_400 }]
  const shown = { headline: '', score: null, aspect: '9:16' as const, parts }
  const soup = { ...shown, id: '1', projectId: 'soup', title: 'soup' }
  const goat = { ...shown, id: '2', title: 'Goat' }
  const salad = { ...shown, id: '3', projectId: 'salad', title: 'salad' }
  const clips = [...BRIEF.clips, { becomes: 'new' as const }]
  const results = [{ ...soup, aspect: '1:1' as const }, goat]
  const proposed = {
    ...BRIEF,
    format: { aspect: '9:16' as const },
    outputs: 2,
    clips: clips.map((each) =>
      each.becomes === 'changed' ? { ...each, aspect: '1:1' as const } : each,
    ),
    results,
    others: [],
    further: [salad],
  }
  mountScreen(<ClipsCard messageId="twice" proposed={proposed} />, {} as Domain)
  const row = (name: RegExp) => page.getByRole('button', { name })
  await expect.element(row(/^Goat/)).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '1 clip from before' }).click()
  await row(/^salad/).click()
  await expect.element(row(/^Goat Stays as it is/)).toHaveAttribute('aria-pressed', 'false')
  const soupShape = page.getByRole('listitem').filter({ hasText: /^1?soup/ })
  await soupShape.getByRole('radio', { name: 'Vertical' }).click()
  await expect.element(row(/soup .*Is taken out$/)).toHaveAttribute('aria-pressed', 'false')
  await soupShape.getByRole('radio', { name: 'Horizontal' }).click()
  await expect.element(row(/soup Horizontal/)).toHaveAttribute('aria-pressed', 'true')

  // Nor is anything lost by the order of the others.
  await page.getByRole('button', { name: 'Order of your clips' }).click()
  await page.getByRole('button', { name: 'Move “bread” forward' }).click()
  await row(/^salad/).click()
  await row(/^Goat/).click()
  await expect.element(row(/^Goat/)).toHaveAttribute('aria-pressed', 'true')
})

test('clips that are told in one go together by a click, and stay by another', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 9_000 }]
  const joins = ['soup', 'bread'].map((projectId) => ({ projectId, title: projectId, parts }))
  const film = { id: '1', title: 'Both', headline: '', score: null, aspect: '9:16' as const, parts }
  const proposed = {
    ...BRIEF,
    clips: [...KEPT, { becomes: 'joined' as const, joins }],
    results: [film],
    others: [],
  }
  mountScreen(<ClipsCard messageId="singles" proposed={proposed} />, {} as Domain)
  await page.getByRole('button', { name: 'Your 2 clips stay as they are' }).click()
  const box = page.getByRole('checkbox', { name: 'Take the single clips out' })
  await expect.element(box).not.toBeChecked()
  await box.click()
  await expect.element(box).toBeChecked()
  await expect
    .element(page.getByRole('button', { name: /Number 2 bread Is taken out/ }))
    .toBeVisible()
  await box.click()
  await expect.element(page.getByRole('button', { name: /Number 2 bread Stays/ })).toBeVisible()

  // Without the one that they were to go for, they can still be kept.
  await box.click()
  await page.getByRole('button', { name: /^Both/ }).click()
  await expect.element(box).toBeChecked()
  await box.click()
  await expect.element(page.getByRole('button', { name: /Number 2 bread Stays/ })).toBeVisible()
})
