import { PanelLeftOpenIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  ExpandedSidebarScope,
  SidebarToggleButton,
  useSidebar,
  useSidebarPeek,
} from '../sidebar-state/index.ts'
import { Sidebar } from './sidebar.tsx'

/** For pages whose collapsed sidebar disappears; `SidebarExpandButton` in their header opens it. */
export function SidebarPeekOverlay() {
  const { isPeeking, keepPeek, scheduleClosePeek } = useSidebarPeek()
  return (
    <>
      <Sidebar variant="foldaway" />
      {isPeeking && (
        <ExpandedSidebarScope>
          <div
            onPointerEnter={keepPeek}
            onPointerLeave={scheduleClosePeek}
            // A drag silences the pointer's own events.
            onDragOver={keepPeek}
            onDragEnd={scheduleClosePeek}
          >
            <Sidebar variant="peek" />
          </div>
        </ExpandedSidebarScope>
      )}
    </>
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
