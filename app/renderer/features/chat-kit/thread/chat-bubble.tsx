import { type ReactNode, useEffect } from 'react'

import { cn } from '../../../design-system/index.ts'
import { useThreadScroller } from './chat-thread-layout.tsx'

export type ChatBubbleProps = {
  from: 'user' | 'ai'
  isNew: boolean
  isRevealed?: boolean
  children: ReactNode
}

/** One row of a chat. */
export function ChatBubble({ from, isNew, isRevealed = false, children }: ChatBubbleProps) {
  const showLatest = useThreadScroller()
  useEffect(() => {
    if (isRevealed) showLatest()
  }, [isRevealed, showLatest])
  return (
    <div
      className={cn(
        // Positioned rows are painted each on its own: while one grows, a long thread costs no more.
        'relative flex min-w-0 flex-col empty:hidden',
        from === 'user' ? 'items-end gap-2' : 'gap-3',
        isNew &&
          'duration-250 ease-out motion-safe:transition-[opacity,translate] starting:translate-y-2 starting:opacity-0',
      )}
    >
      {children}
    </div>
  )
}

export function UserChatBubble({ children }: { children: ReactNode }) {
  return (
    <p className="max-w-[85%] rounded-panel border border-outline bg-surface px-4 py-2.5 text-body-1 wrap-anywhere whitespace-pre-wrap text-on-surface select-text">
      {children}
    </p>
  )
}
