import { CheckIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Badge } from '../../../design-system/index.ts'
import type { AgentBrief, Conversation } from '../../../foundation/api/index.ts'
import { useRunQuery } from '../../run-state/index.ts'

const FORMAT_NAMES = { '9:16': 'vertical', '16:9': 'horizontal', '1:1': 'square' } as const
const OUTPUT_NAMES = { EDIT: 'videos', CLIPS: 'clips', TEASER: 'teaser' } as const

type BriefHeaderProps = {
  brief: AgentBrief
  projects: Conversation['projects']
  startedRunId?: string | null
}

export function BriefHeader({
  brief: { baseProject, goal, outputs, format, clips },
  projects,
  startedRunId,
}: BriefHeaderProps) {
  const { t } = useTranslation('assistant')
  const result = baseProject
    ? t('brief.new_version', {
        title: projects?.[baseProject.projectId]?.title || t('result.untitled'),
      })
    : t(`brief.line.outputs.${OUTPUT_NAMES[goal]}`, { count: outputs })
  // Finished clips of several formats that only become longer or shorter keep theirs.
  const isOfSeveral = clips?.some(({ aspect }) => aspect && aspect !== format.aspect)
  const replaced = replacedIn(clips ?? [], projects).map((title) => title ?? t('result.untitled'))
  const formatName = isOfSeveral ? 'own' : FORMAT_NAMES[format.aspect]
  return (
    <header className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 px-5 py-4">
      <dl className="flex min-w-0 gap-8">
        <Fact label={t('brief.facts.result')} value={result} />
        {replaced.length > 0 && (
          <Fact label={t('brief.facts.replaced')} value={replaced.join(', ')} />
        )}
        <Fact label={t('brief.facts.format')} value={t(`brief.format_short.${formatName}`)} />
      </dl>
      {startedRunId && <BriefRunTag runId={startedRunId} />}
    </header>
  )
}

/** The titles of the clips that give way to others, but for those that were deleted before. */
const replacedIn = (
  clips: NonNullable<AgentBrief['clips']>,
  projects: Conversation['projects'] = {},
): (string | null)[] =>
  clips.flatMap(({ projectId, becomes }) => {
    const project = projects[projectId]
    return project && becomes === 'replaced' ? project.title || null : []
  })

function Fact({ label, value }: { label: string; value: string }) {
  return (
    <div className="min-w-0 last:shrink-0">
      <dt className="text-caption text-on-surface-muted">{label}</dt>
      <dd title={value} className="truncate text-body-1 font-semibold">
        {value}
      </dd>
    </div>
  )
}

function BriefRunTag({ runId }: { runId: string }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  const status = useRunQuery(runId).data?.status
  if (status === 'CANCELLED' || status === 'FAILED') {
    return <Badge variant="tinted">{t(status === 'FAILED' ? 'failed' : 'cancelled')}</Badge>
  }
  return (
    <Badge variant="tinted" intent="success">
      <CheckIcon aria-hidden />
      {t(status === 'SUCCEEDED' ? 'done' : 'started')}
    </Badge>
  )
}
