import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { AgentBrief, Conversation, Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BriefClips } from './brief-clips.tsx'

const BRIEF = {
  outputs: 1,
  format: { aspect: '1:1' },
  clips: [
    { projectId: 'soup', becomes: 'changed' },
    { projectId: 'bread', becomes: 'kept' },
  ],
} as unknown as AgentBrief
const project = (projectId: string, number: number) => ({
  projectId,
  number,
  title: projectId,
  width: 9,
  height: 16,
  posterUrl: null,
})

function Card() {
  const [brief, choose] = useState(BRIEF)
  const projects = { soup: project('soup', 1), bread: project('bread', 2) }
  return (
    <BriefClips
      original={BRIEF}
      brief={brief}
      projects={projects as unknown as Conversation['projects']}
      cost={10 * brief.outputs}
      isUpdating={false}
      onChange={choose}
    />
  )
}

test('finished clips are taken into a plan and out of it, by the keyboard, too, but never all', async () => {
  mountScreen(<Card />, {} as Domain)
  const clip = (name: RegExp) => page.getByRole('button', { name })
  await expect.element(clip(/Number 1 soup Square/)).toHaveAttribute('aria-pressed', 'true')
  await clip(/Number 2 bread Stays/).click()
  await expect.element(clip(/bread Square/)).toHaveAttribute('aria-pressed', 'true')
  await expect.element(page.getByText('20 credits')).toBeVisible()
  await userEvent.tab({ shift: true })
  await userEvent.keyboard(' ')
  await expect.element(clip(/soup Stays/)).toHaveAttribute('aria-pressed', 'false')
  await expect
    .element(clip(/bread Square: the last one left/))
    .toHaveAttribute('aria-disabled', 'true')
  await expect.element(page.getByText('10 credits')).toBeVisible()
})
