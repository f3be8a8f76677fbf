/*
 * Checks, in a real browser, that the collection of the selected result decides where it is shown,
 * not that of its conversation.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mountConversation } from '../../assistant/testing/mount-conversation.tsx'
import type { Conversation } from '../../foundation/api/index.ts'
import { ConversationResultsRoute } from './assistant-workspace.tsx'

const projectOf = (projectId: string, collectionId: string | null) => ({
  projectId,
  collectionId,
  title: projectId,
  width: 90,
  height: 160,
  headRevision: 1,
  posterUrl: null,
  durationMs: null,
})

/**
 * The conversation lies in "first", while one project lies in "second" and the other in none, so a
 * fallback to the conversation's collection would show up in either test.
 */
function mountResults(clip: string) {
  const projects = { soup: projectOf('soup', null), tour: projectOf('tour', 'second') }
  const fields = { collectionId: 'first', projects } as unknown as Partial<Conversation>
  return mountConversation(<ConversationResultsRoute />, { search: `?clip=${clip}`, fields })
}

// The redirect happens after loading, so the path is polled.
test('a result is shown in its own collection', async () => {
  const { router } = mountResults('tour')
  await expect.poll(() => router.state.location.pathname).toBe('/collection/second')
})

test('a result without a collection is shown although its chat has one', async () => {
  mountResults('soup')
  await expect.element(page.getByRole('navigation', { name: 'Results' })).toBeVisible()
})
