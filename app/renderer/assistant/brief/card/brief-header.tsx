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
  const made = clips?.filter(({ becomes }) => becomes === 'changed' || becomes === 'new') ?? []
  // Some clips may have a format of their own.
  const formats = Array.from({ length: outputs }, (_, at) => made[at]?.aspect ?? format.aspect)
  const formatNames = [...new Set(formats)].map((aspect) =>
    t(`brief.format_short.${FORMAT_NAMES[aspect]}`),
  )
  const replaced = (clips ?? [])
    .filter(({ becomes }) => becomes === 'replaced')
    // Those that were deleted before make room, and lose nobody anything.
    .flatMap(({ projectId = '' }) => projects?.[projectId] ?? [])
  const replacedName =
    replaced.length === 1
      ? replaced[0]!.title || t('result.untitled')
      : t('brief.line.outputs.clips', { count: replaced.length })
  return (
    <header className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 px-5 py-4">
      <dl className="flex min-w-0 gap-8">
        <Fact label={t('brief.facts.result')} value={result} isWhole={replaced.length > 0} />
        {replaced.length > 0 && <Fact label={t('brief.facts.replaced')} value={replacedName} />}
        <Fact label={t('brief.facts.format')} value={formatNames.join(', ')} />
      </dl>
      {startedRunId && <BriefRunTag runId={startedRunId} />}
    </header>
  )
}

type FactProps = { label: string; value: string; isWhole?: boolean }

function Fact({ label, value, isWhole = false }: FactProps) {
  return (
    <div className={isWhole ? 'shrink-0' : 'min-w-0 last:shrink-0'}>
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
