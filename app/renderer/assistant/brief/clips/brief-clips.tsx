import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { AgentBrief, Conversation } from '../../../foundation/api/index.ts'
import { choosableClips, withClipToggled } from './chosen-clips.ts'
import { FinishedClips } from './finished-clips.tsx'
import { NewMoments } from './new-moments.tsx'

type BriefClipsProps = {
  /** As it was proposed */
  original: AgentBrief
  /** As it is chosen now */
  brief: AgentBrief
  projects: Conversation['projects']
  media?: Conversation['media']
  /** What it costs as it is chosen now, in credits */
  cost?: number | null
  isUpdating: boolean
  onChange: (brief: AgentBrief) => void
}

/** The clips of a plan to choose from: finished ones that it changes, and what its new ones show. */
export function BriefClips({
  original,
  brief,
  projects = {},
  media,
  cost,
  isUpdating,
  onChange,
}: BriefClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  // Fewer moments let finished clips stay that were to be replaced; with as many again, they go after all.
  const [finished, setFinished] = useState(brief.clips)
  const listed = choosableClips(original, projects)
  const hasFinished = listed.length > 0
  const isOpen = listed.some(({ projectId }) =>
    withClipToggled(brief, projectId, original, projects),
  )
  const hint = listed.length === 1 ? t('said.hint') : isOpen && t('hint')
  const hasMoments = original.others !== undefined
  if (!hasFinished && !hasMoments) return null
  return (
    <section aria-label={t('title')} className="@container border-t border-outline px-5 py-4">
      <div className="mb-3 flex items-baseline gap-4 text-caption text-on-surface-muted">
        <p className="min-w-0 flex-1">{hasFinished ? hint : t('moments_hint')}</p>
        <p
          aria-live="polite"
          className={cn(
            'font-semibold text-on-surface tabular-nums transition-opacity',
            isUpdating && 'opacity-dim-2',
          )}
        >
          {typeof cost === 'number' && t('cost', { count: cost })}
        </p>
      </div>
      {hasFinished && (
        <FinishedClips
          original={original}
          brief={brief}
          projects={projects}
          onChange={(next) => {
            setFinished(next.clips)
            onChange(next)
          }}
        />
      )}
      {hasFinished && hasMoments && (
        <p className="mt-5 mb-3 text-caption text-on-surface-muted">{t('moments_hint')}</p>
      )}
      {hasMoments && (
        <NewMoments
          original={original}
          brief={brief}
          finished={finished}
          media={media}
          onChange={onChange}
        />
      )}
    </section>
  )
}
