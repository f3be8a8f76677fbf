import { type ReactNode, Suspense, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import {
  CloseButton,
  Dialog,
  DialogContent,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
} from '../../design-system/index.ts'
import { useOnPageChange } from '../../shell/use-on-page-change.ts'
import { HelpCenter } from '../help-center.tsx'
import { type SettingsPage, trackSettingsViewed } from '../settings-kit/index.ts'
import { AccountSection } from './account-section.tsx'
import { SettingsNavigation } from './settings-navigation.tsx'

export type SettingsModalProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  initialTab?: SettingsPage
  /** The page of the social networks, which belongs to publishing. */
  connections: ReactNode
}

export function SettingsModal({
  open,
  onOpenChange,
  initialTab = 'account',
  connections,
}: SettingsModalProps) {
  const { t } = useTranslation('common')
  useOnPageChange(() => onOpenChange(false))
  // The dialog gives its place in the history back before another page takes one.
  const leave = () => flushSync(() => onOpenChange(false))
  const panel = useRef<HTMLDivElement>(null)
  // The first entry is another page's, and its focus ring would make it look like the open one.
  const activeEntry = () => panel.current?.querySelector<HTMLElement>('[aria-current]')
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPortal>
        <DialogOverlay />
        <DialogContent
          ref={panel}
          initialFocus={activeEntry}
          size="xl"
          className="h-[min(620px,100dvh-4rem)] flex-row overflow-hidden p-0 not-has-data-dialog-footer:pb-0"
        >
          <SettingsColumns key={initialTab} {...{ initialTab, connections }} onLeave={leave} />
          <CloseButton aria-label={t('close')} className="bg-surface-variant-2" />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

/** Mounted anew with every opening, and so on the page that was asked for. */
function SettingsColumns({
  initialTab,
  connections,
  onLeave,
}: {
  initialTab: SettingsPage
  connections: ReactNode
  onLeave: () => void
}) {
  const { t } = useTranslation('settings')
  const [page, setPage] = useState(initialTab)
  const select = (next: SettingsPage) => {
    if (next === page) return
    setPage(next)
    trackSettingsViewed(next)
  }
  return (
    <>
      <div className="flex w-72 shrink-0 flex-col gap-4 overflow-y-auto border-r border-outline p-4 pt-5">
        <DialogTitle className="px-2.5 font-semibold">{t('modal.sidebar_title')}</DialogTitle>
        <SettingsNavigation activePage={page} onSelectPage={select} />
      </div>
      <div
        key={page}
        className="min-w-0 flex-1 overflow-y-auto px-14 pt-5 pb-[calc(var(--toast-room,0px)+2rem)] [scrollbar-gutter:stable]"
      >
        {page === 'account' && <AccountSection onLeave={onLeave} />}
        {page === 'connections' && <Suspense>{connections}</Suspense>}
        {page === 'help' && <HelpCenter />}
      </div>
    </>
  )
}
