/*
 * Runs the clip list in a browser and joins two planned clips with the keyboard alone. A small
 * stateful card feeds each changed brief back into BriefClips, as the real surroundings would have
 * to. Order, focus and cost are read from the page, so the test covers the whole way from the menu
 * to the new plan.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { AgentBrief, Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BriefClips } from './brief-clips.tsx'

/**
 * Starts at the given minute and lasts 32 seconds, which is the “32 s” in the menu: Goat runs from
 * 60000 to 92000 ms. Its one sentence fills the whole part.
 */
const story = (title: string, at: number) => ({
  id: title,
  title,
  headline: '',
  score: null,
  aspect: '9:16' as const,
  parts: [{ mediaId: 'film', startMs: at * 60_000, endMs: at * 60_000 + 32_000 }],
  story: {
    sentences: [{ text: title, startMs: at * 60_000, endMs: at * 60_000 + 32_000, isSaid: true }],
  },
})
const BRIEF: AgentBrief = {
  goal: 'CLIPS',
  request: '',
  outputs: 2,
  format: { aspect: '9:16' },
  language: 'en',
  platforms: [],
  media: ['film'],
  tier: 'standard',
  results: [story('Goat', 1), story('Ferry', 2)],
  others: [story('Storm', 3)],
}

/**
 * The original stays BRIEF while the brief changes, so that the list can tell what was chosen.
 */
function Card() {
  const [brief, setBrief] = useState(BRIEF)
  // Ten credits for each output let the test read the number of clips from the cost.
  const cost = 10 * brief.outputs
  const plan = { original: BRIEF, brief, projects: {}, cost }
  return <BriefClips {...plan} isUpdating={false} onChange={setBrief} />
}

test('another clip is put behind one by the keyboard, and is its last part from then on', async () => {
  mountScreen(<Card />, {} as Domain)
  const add = page.getByRole('button', { name: /Add a part to “Goat/ })
  const order = page.getByRole('list', { name: 'Order' })
  await expect.element(add).toBeVisible()
  add.element().focus()
  await userEvent.keyboard('{Enter}')
  const group = page.getByRole('group', { name: 'Other moments' })
  await expect.element(group.getByRole('menuitem', { name: 'Storm 32 s' })).toBeVisible()
  // Planned clips come before other moments in the menu, so Ferry has the focus and the next Enter
  // takes it.
  await expect.element(page.getByRole('menuitem', { name: 'Ferry 32 s' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(order.getByRole('listitem').nth(1)).toHaveTextContent('2Ferry')
  // Focus must return to the button, or keyboard users would lose their place.
  await expect.element(add).toHaveFocus()
  // Ferry is now a part of Goat and no clip of its own, so one output is left.
  await expect.element(page.getByText('10 credits')).toBeVisible()

  const ferry = page.getByRole('button', { name: /^Ferry/ })
  await expect.element(ferry).toHaveAttribute('aria-pressed', 'false')
  // Clicking it in again makes it a clip of its own as well; Goat keeps both parts.
  await ferry.click()
  await expect.element(page.getByText('20 credits')).toBeVisible()
  expect(order.getByRole('listitem').elements()).toHaveLength(2)
})
