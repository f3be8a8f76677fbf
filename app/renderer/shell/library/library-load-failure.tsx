import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'

/** Stands in the place of the projects while the service cannot tell them. */
export function LibraryLoadFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.projects' })
  return (
    <div
      role="alert"
      className="flex flex-col items-center gap-3 py-16 text-body-2 text-on-surface-muted"
    >
      <p>{t('load_failed')}</p>
      <Button variant="tinted" intent="basic" size="sm" onClick={onRetry}>
        {t('retry')}
      </Button>
    </div>
  )
}
