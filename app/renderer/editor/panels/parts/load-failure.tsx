import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'

/** Stands in the place of a list that could not be read. */
export function LoadFailure({ onRetry }: { onRetry: () => unknown }) {
  const { t } = useTranslation('editor')
  return (
    <div
      role="alert"
      className="flex flex-col items-center gap-2 rounded-field bg-wash/4 p-4 text-center text-body-2 text-on-surface-muted"
    >
      {t('assets_sidebar.fetch_error')}
      <Button variant="tinted" intent="neutral" size="sm" onClick={() => void onRetry()}>
        {t('text_sidebar.retry')}
      </Button>
    </div>
  )
}
