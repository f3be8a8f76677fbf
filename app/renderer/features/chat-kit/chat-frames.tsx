import { motion, useReducedMotion } from 'motion/react'
import { type ReactNode, type Ref, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import { PanelResizeHandle } from '../../shell/panels/index.ts'
import { SidebarPeekOverlay } from '../../shell/sidebar/index.ts'

export function ChatPageFrame({ children }: { children: ReactNode }) {
  return (
    <main className="flex h-dvh min-w-0 flex-1 overflow-hidden">
      <SidebarPeekOverlay />
      {children}
    </main>
  )
}

export type ChatPanelFrameProps = {
  isSplit: boolean
  isHidden: boolean
  width: number
  label?: string
  ref?: Ref<HTMLElement>
  children: ReactNode
}

export function ChatPanelFrame({
  isSplit,
  isHidden,
  width,
  label,
  ref,
  children,
}: ChatPanelFrameProps) {
  const { t } = useTranslation('workspace')
  const isStill = useReducedMotion()
  const mode = isHidden ? 'hidden' : isSplit ? 'split' : 'full'
  const [settledMode, setSettledMode] = useState(mode)
  const isSettled = mode === settledMode
  return (
    <motion.section
      ref={ref}
      aria-label={label ?? t('record_chat.label')}
      inert={isHidden}
      initial={false}
      animate={{
        width: { hidden: 0, split: width, full: '100%' }[mode],
        opacity: isHidden ? 0 : 1,
      }}
      // Once settled, the width follows the handle without delay.
      transition={{ duration: isSettled || isStill ? 0 : 0.45, ease: [0.22, 1, 0.36, 1] }}
      onAnimationComplete={() => setSettledMode(mode)}
      className={cn(
        'relative flex min-w-0 shrink-0 flex-col',
        isSplit && 'max-lg:hidden',
        (isHidden || !isSettled) && 'overflow-hidden',
      )}
    >
      {children}
      {mode === 'split' && isSettled && (
        <PanelResizeHandle panel="chat" label={t('panels.chat_width')} />
      )}
    </motion.section>
  )
}
