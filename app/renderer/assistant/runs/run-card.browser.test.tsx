import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import {
  AssistantUploadsProvider,
  ConversationProvider,
} from '../../features/conversations/index.ts'
import type { AgentRun, Domain } from '../../foundation/api/index.ts'
import { agentRunQueryKey } from '../../foundation/live-events/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { CancelRunDialog } from './cancel-run-dialog.tsx'
import { RunCard } from './run-card.tsx'

function mountCard(get: () => Promise<Partial<AgentRun>>) {
  const domain = {
    getAgentRunsContext: () => ({ get }),
    getAssistantContext: () => ({ estimate: async () => ({}) }),
    getMediaContext: () => ({}),
  } as unknown as Domain
  return mountScreen(
    <AssistantUploadsProvider>
      <ConversationProvider conversationId="c">
        <RunCard runId="run" conversationId="c" isSuperseded={false} />
      </ConversationProvider>
    </AssistantUploadsProvider>,
    domain,
  )
}

test('a finished run stays on screen when it cannot be fetched anew', async () => {
  const get = vi
    .fn<() => Promise<Partial<AgentRun>>>()
    .mockRejectedValue(new Error('offline'))
    .mockResolvedValueOnce({ runId: 'run', status: 'SUCCEEDED', reasons: [], resources: [] })
  const { client } = mountCard(get)
  await expect.element(page.getByRole('heading', { name: 'Ready' })).toBeVisible()
  await client.refetchQueries({ queryKey: agentRunQueryKey('run') })
  expect(client.getQueryState(agentRunQueryKey('run'))?.status).toBe('error')
  await expect.element(page.getByRole('heading', { name: 'Ready' })).toBeVisible()
})

test('a run that never loaded says so', async () => {
  mountCard(() => Promise.reject(new Error('offline')))
  await expect.element(page.getByText("We couldn't load the edit status.")).toBeVisible()
})

test.each([
  ['asks for the original of a video that is lost', 'media', 1],
  ['has nothing against a video in which nothing answers the request', 'moments', 0],
])('a refused run %s', async (_, reason, buttons) => {
  const brief = { media: ['talk'] } as AgentRun['brief']
  mountCard(async () => ({ runId: 'run', status: 'REFUSED', reason, reasons: [], brief }))
  await expect.element(page.getByRole('heading', { name: "I didn't edit it" })).toBeVisible()
  expect(page.getByRole('button', { name: 'Upload the original' }).elements()).toHaveLength(buttons)
})

test('a double click on "Cancel edit" cancels once, and nothing is said to have failed', async () => {
  const cancel = vi.fn(async () => ({ runId: 'run' }))
  cancel.mockResolvedValueOnce({ runId: 'run' }).mockRejectedValue(new Error('finished already'))
  const domain = { getAgentRunsContext: () => ({ cancel }) } as unknown as Domain
  function Host() {
    const [isOpen, setOpen] = useState(true)
    return <CancelRunDialog runId="run" isOpen={isOpen} onOpenChange={setOpen} />
  }
  mountScreen(<Host />, domain)
  await page.getByRole('button', { name: 'Cancel edit' }).dblClick()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(cancel).toHaveBeenCalledOnce()
})
