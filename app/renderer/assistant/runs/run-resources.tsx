import { ChevronDownIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Badge,
  Button,
  cn,
  Collapsible,
  CollapsibleContent,
  CollapsibleTrigger,
  formatDurationText,
} from '../../design-system/index.ts'
import type { AgentRun } from '../../foundation/api/index.ts'
import { ResourcePreviewThumbnail } from '../resources/index.ts'

export function RunResources({ resources }: Pick<AgentRun, 'resources'>) {
  const { t } = useTranslation('assistant', { keyPrefix: 'resources' })
  const unused = resources.filter(({ used }) => !used)
  return (
    <Collapsible>
      <ul>
        {unused.map((resource) => (
          <ResourceRow
            key={resource.mediaId}
            {...resource}
            why={resource.why?.trim() || t('no_moment')}
          />
        ))}
      </ul>
      <CollapsibleTrigger asChild>
        <Button size="sm" variant="ghost" intent="neutral" className="group -ml-3">
          {t('run_summary', { used: resources.length - unused.length, count: resources.length })}
          <ChevronDownIcon
            aria-hidden
            className="transition-transform group-aria-expanded:rotate-180"
          />
        </Button>
      </CollapsibleTrigger>
      <CollapsibleContent>
        <ul>
          {resources.map((resource) => (
            <ResourceRow key={resource.mediaId} {...resource} />
          ))}
        </ul>
      </CollapsibleContent>
    </Collapsible>
  )
}

function ResourceRow({ mediaId, used, piece, at, why }: AgentRun['resources'][number]) {
  const { t } = useTranslation('assistant', { keyPrefix: 'resources' })
  return (
    <li className="flex items-center gap-3 py-1.5">
      <div className={cn('shrink-0', !used && 'opacity-dim-2')}>
        <ResourcePreviewThumbnail mediaId={mediaId} />
      </div>
      <div className="flex min-w-0 flex-col gap-1 text-caption">
        <p className="flex flex-wrap items-center gap-2 tabular-nums">
          <Badge variant="tinted" intent={used ? 'success' : 'basic'}>
            {t(used ? 'used' : 'not_used')}
          </Badge>
          {used && typeof piece === 'number' && <span>{t('piece', { number: piece + 1 })}</span>}
          {used && <span>{at?.map(formatDurationText).join(', ')}</span>}
        </p>
        {why && <p className="text-on-surface-muted">{why}</p>}
      </div>
    </li>
  )
}
