/*
 * Tells the user that a page is opening in the browser, and starts that opening merely by being
 * mounted. The work and the failure state lie in `useOpenWebPage`; this component shows its result
 * and offers two ways on, back or another try. The alert comes and goes with `hasFailed`, while
 * the rest of the page stays.
 */
import { GlobeIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { AlertBanner, Button } from '../../design-system/index.ts'
import { AppPageLayout } from './app-page-layout.tsx'
import { useOpenWebPage } from './use-open-web-page.ts'

/**
 * `webPath` goes to the desktop app as it is given; `description` is shown under the heading and
 * must already be translated.
 */
export type WebPageFallbackProps = { webPath: string; description: ReactNode }

/** Stands in for a page that only the website has, and opens that in the system browser. */
export function WebPageFallback({ webPath, description }: WebPageFallbackProps) {
  const { t } = useTranslation('desktop')
  // Back means one step in the router's history, not a fixed route.
  const navigate = useNavigate()
  // `open` catches a failed opening itself, so the button below can drop its promise without
  // leaving a rejection unhandled.
  const { hasFailed, open } = useOpenWebPage(webPath)
  return (
    <AppPageLayout fillContent>
      <div className="grid h-full place-items-center">
        <section className="flex w-full max-w-md flex-col items-center gap-6 rounded-card border border-outline bg-surface-variant-2 p-8 text-center">
          <span className="grid size-12 place-items-center rounded-full bg-neutral-container">
            <GlobeIcon aria-hidden className="size-5" />
          </span>
          <div className="flex flex-col gap-2">
            <h1 className="text-headline-1">{t('web_page.title')}</h1>
            <p className="text-body-1 text-on-surface-muted">{description}</p>
          </div>
          {hasFailed && <AlertBanner intent="danger">{t('web_page.open_failed')}</AlertBanner>}
          <div className="flex gap-2">
            <Button variant="ghost" intent="neutral" onClick={() => void navigate(-1)}>
              {t('web_page.back')}
            </Button>
            <Button onClick={() => void open()}>{t('web_page.open_again')}</Button>
          </div>
        </section>
      </div>
    </AppPageLayout>
  )
}
