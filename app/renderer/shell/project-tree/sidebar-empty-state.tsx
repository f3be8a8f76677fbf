/*
 * Shows a translated title and description, which SidebarTree puts in place of the rows when there
 * are none.
 */
import { useTranslation } from 'react-i18next'

export function SidebarEmptyState() {
  const { t } = useTranslation('workspace')
  return (
    <div className="px-2 py-3">
      <p className="text-body-2 font-medium">{t('sidebar.empty.title')}</p>
      <p className="mt-1 text-caption text-on-surface-muted">{t('sidebar.empty.description')}</p>
    </div>
  )
}
