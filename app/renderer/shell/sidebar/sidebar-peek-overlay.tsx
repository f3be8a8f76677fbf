import { PanelLeftOpenIcon } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'

import {
  ExpandedSidebarScope,
  SidebarToggleButton,
  useSidebar,
  useSidebarPeek,
} from '../sidebar-state/index.ts'
import { useSidebarBesidePage } from './sidebar-frame.tsx'
import { Sidebar } from './sidebar.tsx'

/** For pages whose collapsed sidebar disappears; `SidebarExpandButton` in their header opens it. */
export function SidebarPeekOverlay() {
  useSidebarBesidePage('foldaway')
  const { isPeeking } = useSidebarPeek()
  const frame = usePeekFrame()
  if (!isPeeking) return null
  return (
    <ExpandedSidebarScope>
      <div ref={frame}>
        <Sidebar variant="peek" />
      </div>
    </ExpandedSidebarScope>
  )
}

/**
 * Keeps the peek open while the pointer is over it. The events are the browser's own: for React, a
 * menu that was opened from the peek lies inside it, and a pointer there would never leave.
 */
function usePeekFrame() {
  const { keepPeek, scheduleClosePeek } = useSidebarPeek()
  return useCallback(
    (frame: HTMLElement | null) => {
      if (!frame) return undefined
      const listening = new AbortController()
      const { signal } = listening
      frame.addEventListener('pointerenter', keepPeek, { signal })
      frame.addEventListener('pointerleave', scheduleClosePeek, { signal })
      // A drag silences the pointer's events.
      frame.addEventListener('dragover', keepPeek, { signal })
      frame.addEventListener('dragend', scheduleClosePeek, { signal })
      return () => listening.abort()
    },
    [keepPeek, scheduleClosePeek],
  )
}

export function SidebarExpandButton() {
  const { t } = useTranslation('layout')
  const { isCollapsed, setIsCollapsed } = useSidebar()
  const { openPeek, scheduleClosePeek } = useSidebarPeek()
  if (!isCollapsed) return null
  return (
    <div onPointerEnter={openPeek} onPointerLeave={scheduleClosePeek}>
      <SidebarToggleButton
        label={t('sidebar.expand')}
        icon={<PanelLeftOpenIcon />}
        onToggle={() => setIsCollapsed(false)}
      />
    </div>
  )
}
