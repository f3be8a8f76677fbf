/*
 * Shows the project's name, cut short when space runs out, followed by a slash and the children if
 * there are any. The high shrink factor makes it take nearly all of a shortfall before its
 * neighbours do.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

export function ProjectBreadcrumb(props: { projectName: string; children?: ReactNode }) {
  const { t } = useTranslation('workspace')
  return (
    <nav
      aria-label={t('project.breadcrumb')}
      className="flex min-w-44 shrink-99 items-center gap-2 text-body-2"
    >
      <span className="max-w-65 min-w-12 truncate text-on-surface-muted">{props.projectName}</span>
      {props.children && (
        <>
          <span aria-hidden className="text-on-surface-muted">
            /
          </span>
          <div className="flex min-w-25">{props.children}</div>
        </>
      )}
    </nav>
  )
}
