/*
 * Frames a chat with a header and passes messages and footer on to the thread layout. Window
 * width, split and sidebar state together decide which buttons the header shows; the column keeps
 * no state of its own.
 */
import { ArrowLeftIcon, PanelLeftCloseIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton, useIsDesktopWidth } from '../../design-system/index.ts'
import { useSidebar } from '../../shell/sidebar-state/index.ts'
import { SidebarExpandButton } from '../../shell/sidebar/index.ts'
import { ChatThreadLayout } from './thread/chat-thread-layout.tsx'

export type ChatColumnProps = {
  /**
   * Not shown beside something else, where the header carries the general word for chat instead.
   */
  title: ReactNode
  /** Given while the chat stands beside something else. */
  split: { onHide: () => void } | null
  /** Names the way back where the sidebar has none; otherwise only small windows show one. */
  backLabel?: string
  /**
   * Called by the back button alone; hiding a split chat goes through `split.onHide`.
   */
  onClose: () => void
  isLoading?: boolean
  messages: ReactNode
  footer: ReactNode
}

export function ChatColumn({
  title,
  split,
  backLabel,
  onClose,
  isLoading,
  messages,
  footer,
}: ChatColumnProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const isWide = useIsDesktopWidth()
  // On a wide window, a collapsed sidebar narrows the header's left inset and, in a split, adds a
  // divider.
  const { isCollapsed } = useSidebar()
  // Wide windows lead back only with a label, split or not. Small ones do so unless split, and
  // without a label the button is named after home.
  const leadsBack = isWide ? backLabel !== undefined : !split
  return (
    <div className="flex h-full min-h-0 flex-col">
      <header
        className={cn(
          'flex h-14 shrink-0 items-center gap-2 pr-3',
          isWide && !isCollapsed && !leadsBack ? 'pl-6' : 'pl-3',
        )}
      >
        {isWide && <SidebarExpandButton />}
        {isWide && split && isCollapsed && <span aria-hidden className="h-4 w-px bg-outline" />}
        {leadsBack && (
          <IconButton
            size="sm"
            variant="ghost"
            aria-label={backLabel ?? t('home')}
            title={backLabel}
            onClick={onClose}
          >
            <ArrowLeftIcon />
          </IconButton>
        )}
        <h1 className="min-w-0 flex-1 truncate text-body-2 font-semibold">
          {split ? t('chat') : title}
        </h1>
        {isWide && split && (
          <IconButton size="sm" variant="ghost" aria-label={t('hide')} onClick={split.onHide}>
            <PanelLeftCloseIcon />
          </IconButton>
        )}
      </header>
      <ChatThreadLayout
        layout={split ? 'column' : 'page'}
        isLoading={isLoading}
        messages={messages}
        footer={footer}
      />
    </div>
  )
}
