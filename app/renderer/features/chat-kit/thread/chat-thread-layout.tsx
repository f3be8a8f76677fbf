import { MotionConfig } from 'motion/react'
import { createContext, type ReactNode, useContext } from 'react'

import { cn } from '../../../design-system/index.ts'
import { useStickToBottom } from './use-stick-to-bottom.ts'

const ThreadScrollerContext = createContext(() => {})

/** Brings the end of the enclosing thread into view. */
export const useThreadScroller = () => useContext(ThreadScrollerContext)

export type ChatThreadLayoutProps = {
  layout: 'page' | 'column'
  isLoading?: boolean
  messages: ReactNode
  footer: ReactNode
}

export function ChatThreadLayout({ layout, isLoading, messages, footer }: ChatThreadLayoutProps) {
  const { scrollerRef, contentRef, showLatest } = useStickToBottom(isLoading)
  const isPage = layout === 'page'
  const column = cn('mx-auto flex w-full max-w-3xl flex-col', isPage ? 'px-6' : 'px-3')
  return (
    <MotionConfig reducedMotion="user">
      <ThreadScrollerContext value={showLatest}>
        <div
          ref={scrollerRef}
          className="relative min-h-0 flex-1 overflow-x-hidden overflow-y-auto overscroll-contain  [scrollbar-gutter:stable_both-edges] scrollbar-thin"
        >
          <div ref={contentRef} className={cn(column, 'gap-6 pt-4 pb-6')}>
            {messages}
            {isPage && <div aria-hidden className="-mt-6 h-(--toast-room) shrink-0" />}
          </div>
        </div>
        <div
          className={cn(
            column,
            'shrink-0 gap-2',
            isPage
              ? 'toasts-above pb-[max(1.5rem,env(safe-area-inset-bottom))]'
              : 'pb-[max(0.75rem,env(safe-area-inset-bottom))]',
          )}
        >
          {footer}
        </div>
      </ThreadScrollerContext>
    </MotionConfig>
  )
}
