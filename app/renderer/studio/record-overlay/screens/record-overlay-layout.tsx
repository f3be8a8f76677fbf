/*
 * Gives the overlay's screens a shared frame: a header with a back button, a middle that takes the
 * remaining height, and an optional footer.
 */
import { ArrowLeftIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../../design-system/index.ts'

type RecordOverlayLayoutProps = {
  onBack: () => void
  controls?: ReactNode
  /**
   * Left out, the whole bar goes, border and padding included.
   */
  footer?: ReactNode
  children: ReactNode
}

export function RecordOverlayLayout({
  onBack,
  controls,
  footer,
  children,
}: RecordOverlayLayoutProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  // A fragment, so the parent has to be a flex column for the middle to fill the height. The
  // heading's id is fixed, so only one such frame may be on the page at a time.
  return (
    <>
      <header className="flex h-15 shrink-0 items-center gap-2 border-b border-outline bg-surface px-3">
        <IconButton
          size="sm"
          variant="ghost"
          intent="neutral"
          aria-label={t('back')}
          onClick={onBack}
        >
          <ArrowLeftIcon />
        </IconButton>
        <h1 id="record-overlay-title" className="min-w-0 flex-1 truncate text-body-1 font-semibold">
          {t('page_title')}
        </h1>
        {controls}
      </header>
      <div className="relative flex min-h-0 flex-1 flex-col items-center justify-center gap-4 overflow-clip">
        {children}
      </div>
      {footer && (
        <footer className="shrink-0 border-t border-outline bg-surface pt-3 pb-2">{footer}</footer>
      )}
    </>
  )
}
