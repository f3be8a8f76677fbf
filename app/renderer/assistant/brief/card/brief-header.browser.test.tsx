import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { AgentBrief, Conversation, Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BriefHeader } from './brief-header.tsx'

test('a plan names the clips that it replaces, and every format of those that it makes', async () => {
  const projects = { soup: { title: 'Soup' }, bread: { title: 'Bread' } }
  const clips = [
    { projectId: 'soup', becomes: 'replaced' },
    { projectId: 'gone', becomes: 'replaced' },
    { projectId: 'bread', becomes: 'kept' },
    { becomes: 'new', aspect: '1:1' },
  ]
  const brief = { goal: 'CLIPS', outputs: 2, format: { aspect: '9:16' }, clips }
  mountScreen(
    <BriefHeader
      brief={brief as unknown as AgentBrief}
      projects={projects as unknown as Conversation['projects']}
    />,
    {} as Domain,
  )
  await expect.element(page.getByRole('term').nth(1)).toHaveTextContent('Replaces')
  await expect.element(page.getByRole('definition').nth(1)).toHaveTextContent('Soup')
  await expect.element(page.getByRole('definition').nth(2)).toHaveTextContent('Square, Vertical')
})
