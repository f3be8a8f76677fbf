import { page } from 'vitest/browser'

import { useChosenBrief } from '../../../../features/conversations/index.ts'
import type { AgentBrief, Conversation } from '../../../../foundation/api/index.ts'
import { BriefClips } from '../brief-clips.tsx'

/** One of two finished clips is to be square. */
export const BRIEF = {
  goal: 'CLIPS',
  request: '',
  outputs: 1,
  format: { aspect: '1:1' },
  language: 'en',
  platforms: [],
  media: [],
  tier: 'standard',
  clips: [
    { projectId: 'soup', becomes: 'changed' },
    { projectId: 'bread', becomes: 'kept' },
  ],
} satisfies AgentBrief
export const KEPT = ['soup', 'bread'].map((projectId) => ({ projectId, becomes: 'kept' as const }))
export const project = (projectId: string, number?: number) => ({
  projectId,
  number,
  title: projectId,
  width: 9,
  height: 16,
  posterUrl: null,
})

type CardProps = { proposed?: AgentBrief; messageId: string; films?: Record<string, string[]> }

/** The clips of a plan, to choose from as on its card */
export function ClipsCard({ proposed = BRIEF, messageId, films = {} }: CardProps) {
  const { chosen: brief = proposed, choose } = useChosenBrief(messageId)
  const projects = {
    soup: { ...project('soup', 1), films: films.soup },
    bread: { ...project('bread', 2), films: films.bread },
    salad: { ...project('salad'), durationMs: 32_400 },
  }
  return (
    <BriefClips
      original={proposed}
      brief={brief}
      projects={projects as unknown as Conversation['projects']}
      media={{ day: { fileName: 'Day one.mp4' } } as unknown as Conversation['media']}
      sets={[
        ['soup', 'salad', 'bread'],
        ['soup', 'bread'],
      ]}
      cost={10 * brief.outputs}
      isUpdating={false}
      onChange={choose}
    />
  )
}

/** What takes a clip out */
export const cross = (title: string) => page.getByRole('button', { name: `Take “${title}” out` })
