import { useTranslation } from 'react-i18next'

import { ShimmerText } from '../../design-system/index.ts'
import type { ProjectEntryProps } from './project-entry.ts'

/** The name of a project over the time of its last edit. */
export function ProjectName({ item, edited }: Pick<ProjectEntryProps, 'item' | 'edited'>) {
  const { t } = useTranslation('workspace')
  return (
    <span className="flex min-w-0 flex-col">
      {item.name ? (
        // Where nothing hovers, no tooltip shows the rest of a long name.
        <span className="line-clamp-2 text-body-2 font-semibold wrap-anywhere sm:line-clamp-1">
          {item.name}
        </span>
      ) : (
        <ShimmerText className="mx-0 truncate text-body-2">{t('project.naming')}</ShimmerText>
      )}
      <span className="truncate text-caption text-on-surface-muted">
        {t('projects.edited', { when: edited })}
      </span>
    </span>
  )
}
