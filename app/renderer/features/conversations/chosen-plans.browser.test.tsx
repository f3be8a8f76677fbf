/*
 * Checks which plan a message speaks of when two windows share one storage but choose differently.
 * A card chooses in this window, direct writes to localStorage play the other window, and
 * planChosenIn is then asked for what it would send.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { AgentBrief, Conversation, Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { planChosenIn, useChosenBrief } from './chosen-plans.ts'

const BRIEF: AgentBrief = {
  goal: 'CLIPS',
  request: '',
  outputs: 3,
  format: { aspect: '9:16' },
  language: 'en',
  platforms: [],
  media: [],
  tier: 'standard',
}

/**
 * Shows the proposed brief until something is chosen. A click chooses one clip fewer, so 3 becomes
 * 2.
 */
function Card({ messageId }: { messageId: string }) {
  const { chosen = BRIEF, choose } = useChosenBrief(messageId)
  return (
    <button type="button" onClick={() => choose({ ...chosen, outputs: chosen.outputs - 1 })}>
      {chosen.outputs} clips
    </button>
  )
}

/** What another window of this application leaves behind, which has the same storage */
const chooseElsewhere = (messageId: string, outputs: number) =>
  localStorage.setItem(
    'kavrix.chosen-briefs',
    JSON.stringify({ [messageId]: { ...BRIEF, outputs } }),
  )

const spokenOf = (messageId: string): number | undefined => {
  const messages = [{ messageId, parts: [{ type: 'brief', brief: BRIEF }] }]
  return planChosenIn({ messages } as unknown as Conversation)?.brief.outputs
}

test('a message speaks of the plan as its own window shows it, whatever another one has chosen since', async () => {
  mountScreen(
    <>
      <Card messageId="chosen" />
      <Card messageId="untouched" />
    </>,
    {} as Domain,
  )
  await page.getByRole('button').first().click()
  await expect.element(page.getByText('2 clips')).toBeVisible()
  // Storage says 1 from here on, while this window still remembers the 2 that was clicked.
  chooseElsewhere('chosen', 1)
  expect(spokenOf('chosen')).toBe(2)
  // Showing the card has already noted that nothing was chosen. That counts as an answer too, so
  // storage is not read again for this message.
  chooseElsewhere('untouched', 1)
  expect(spokenOf('untouched')).toBeUndefined()
  // A card that this window has not shown yet is there as it was chosen last.
  chooseElsewhere('unseen', 1)
  expect(spokenOf('unseen')).toBe(1)
})
