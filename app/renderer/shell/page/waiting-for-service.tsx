/*
 * Shows the start's fallback at once and adds an explanation when the wait lasts longer than four
 * seconds. Unmounting earlier clears the timer, so a quick start never shows the text.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { HydrateFallback } from '../hydrate-fallback.tsx'

const USUAL_WAIT_MS = 4000

/** The start's spinner, which after a few seconds says what it waits for. */
export function WaitingForService() {
  const { t } = useTranslation('common')
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    // The third argument is handed to `setLate`, which thus receives `true`.
    const timer = setTimeout(setLate, USUAL_WAIT_MS, true)
    return () => clearTimeout(timer)
  }, [])
  // The status element is there from the start, since screen readers announce text that appears
  // inside an existing one more reliably.
  return (
    <HydrateFallback>
      <div role="status" className="absolute top-1/2 mt-10 max-w-sm px-6 text-center text-balance">
        {isLate && (
          <>
            <p className="text-body-1 font-semibold">{t('service_unreachable.title')}</p>
            <p className="mt-1 text-body-2 text-on-surface-muted">
              {t('service_unreachable.description')}
            </p>
          </>
        )}
      </div>
    </HydrateFallback>
  )
}
