import { useTranslation } from 'react-i18next'

import { HydrateFallback } from '../hydrate-fallback.tsx'

/** The start's spinner, which after a few seconds says what it waits for. */
export function WaitingForService() {
  const { t } = useTranslation('common')
  return (
    <HydrateFallback>
      <div
        role="status"
        className="absolute top-1/2 mt-10 max-w-sm px-6 text-center text-balance transition-opacity delay-4000 duration-300 starting:opacity-0"
      >
        <p className="text-body-1 font-semibold">{t('service_unreachable.title')}</p>
        <p className="mt-1 text-body-2 text-on-surface-muted">
          {t('service_unreachable.description')}
        </p>
      </div>
    </HydrateFallback>
  )
}
