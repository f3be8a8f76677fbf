/*
 * Drives the conversation page in a browser with one brief message that plans two new clips and
 * offers two more moments, and checks what a start hands on. The domain is wrapped so that the
 * estimate depends on the number of outputs alone, which makes the credits on the card a measure
 * of how many clips are chosen. The test is one long path: each step starts from the choice that
 * the one before it left.
 */
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  type AgentBrief,
  type Conversation,
  type Domain,
  DomainProvider,
  useDomain,
} from '../../../foundation/api/index.ts'
import { fixtures } from '../../../testing/media-fixtures.ts'
import { ConversationPage } from '../../conversation/index.ts'
import { mountConversation } from '../../testing/mount-conversation.tsx'

/**
 * The title doubles as the id, and each moment lasts 32 s, so the labels differ only in title and
 * start.
 */
const moment = (title: string, startMs: number) => ({
  id: title,
  title,
  headline: '',
  score: null,
  aspect: '9:16' as const,
  parts: [{ mediaId: 'harbour', startMs, endMs: startMs + 32_000 }],
})
/**
 * Goat stands before Ferry though it starts later in the film, so the rows must follow the plan
 * and not the time. No result has a projectId, which is what makes them new clips.
 */
const BRIEF: AgentBrief = {
  goal: 'CLIPS',
  request: 'Clips',
  format: { aspect: '9:16' },
  outputs: 2,
  language: 'en',
  platforms: [],
  media: ['harbour'],
  tier: 'standard',
  results: [moment('Goat', 252_000), moment('Ferry', 60_000)],
  others: [moment('Soup', 100_000), moment('Storm', 500_000)],
}

/** Each clip costs 10 credits and takes a minute. */
function Priced({ children }: { children: ReactNode }) {
  const { domain } = useDomain()
  const estimate = async ({ outputs }: AgentBrief) => {
    const time = { minutesMin: outputs, minutesMax: outputs, prepared: true }
    const basic = { ...time, creditsExpected: 10 * outputs }
    return { basic, advanced: null }
  }
  // Only the estimate is there, hence the cast: all else of the domain stays as it was mounted.
  const priced = { ...domain, getAgentRunsContext: () => ({ estimate }) } as unknown as Domain
  return <DomainProvider domain={priced}>{children}</DomainProvider>
}

test('the moments of new clips are chosen on the card, and a start makes just these', async () => {
  const url = await fixtures.videoFixture({ seconds: 1 })
  const harbour = { mediaId: 'harbour', status: 'READY', contentKind: 'VIDEO', playback: { url } }
  const parts = [{ type: 'brief', brief: BRIEF, summary: 'The goat, and the ferry.' }]
  const message = { messageId: 'moments', seq: 1, role: 'ASSISTANT', parts, createdAt: '' }
  const fields = { messages: [message], media: { harbour } } as unknown as Conversation
  const { start: started } = mountConversation(
    <Priced>
      <ConversationPage />
    </Priced>,
    { fields },
  )
  const list = page.getByRole('list', { name: 'New clips' })
  const button = (name: string | RegExp) => list.getByRole('button', { name })
  // The middle dot is in the names of the moments but not in that of the fold button, so this
  // gives the moments alone, in the order of the page.
  const namesNow = () =>
    button(/·/)
      .elements()
      .map(({ textContent }) => textContent)
  await expect.element(page.getByText('20 credits')).toBeVisible()
  expect(namesNow()).toEqual(['Goat4:12 · 32 s', 'Ferry1:00 · 32 s'])
  await expect
    .poll(() => button(/^Goat/).element().querySelector('img')?.src)
    .toMatch(/^data:image\/jpeg/)

  // What is taken out stays under the hand, though what was told of it goes.
  const placeOf = (name: RegExp) => button(name).element().getBoundingClientRect().top
  // Measured before the click, as the row must be at exactly the same height after it.
  const before = placeOf(/^Goat/)
  await button(/^Goat/).click()
  await expect.element(button(/^Goat/)).toHaveAttribute('aria-pressed', 'false')
  await expect.element(page.getByText('The goat, and the ferry.')).not.toBeVisible()
  expect(placeOf(/^Goat/)).toBe(before)
  await expect.element(page.getByText('10 credits')).toBeVisible()
  await expect.element(page.getByText('1 clip', { exact: true })).toBeVisible()

  // With none left, nothing starts until another one is chosen.
  const start = page.getByRole('button', { name: 'Start', exact: true })
  // Goat is out already, so this takes out the last one and leaves a plan of no clips.
  await button(/^Ferry/).click()
  await expect.element(page.getByText('Choose a clip to start')).toBeVisible()
  await expect.element(start).toBeDisabled()
  await button(/^Ferry/).click()
  await expect.element(start).toBeEnabled()

  await button('Other moments (2)').click()
  // Goat and Ferry keep the first two rows, so whatever follows them came out of the fold. 500,000
  // ms is 8 min 20 s.
  expect(namesNow().slice(2)).toEqual(['Soup1:40 · 32 s', 'Storm8:20 · 32 s'])
  ;(button(/^Storm/).element() as HTMLElement).focus()
  await userEvent.keyboard(' ')
  await expect.element(button(/^Storm/)).toHaveAttribute('aria-pressed', 'true')
  await expect.element(button(/^Storm/)).toHaveFocus()
  await expect.element(button('Other moments (1)')).toBeVisible()
  // Storm joins the end of the rows, ahead of Soup, which is still in the fold. Goat keeps its row
  // though it is no longer planned.
  expect(namesNow().map((name) => name.slice(0, 4))).toEqual(['Goat', 'Ferr', 'Stor', 'Soup'])
  await expect.element(page.getByText('20 credits')).toBeVisible()

  await start.click()
  // Goat went out and Storm came in, so the count is 2 again: Ferry and Storm are made. Goat was
  // not among the others at first and therefore stands behind Soup.
  const { results, others } = BRIEF as Required<AgentBrief>
  const chosen = { outputs: 2, results: [results[1], others[1]], others: [others[0], results[0]] }
  expect(started).toHaveBeenCalledWith('c', 'moments', expect.objectContaining(chosen))
})
