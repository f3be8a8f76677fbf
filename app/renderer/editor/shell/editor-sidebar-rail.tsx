import {
  CaptionsIcon,
  FolderOpenIcon,
  LayoutPanelTopIcon,
  MusicIcon,
  ShapesIcon,
  SparklesIcon,
  TypeIcon,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { moveAlongRail } from '../../shell/rail-keys.ts'
import type { SidePanelId } from '../host/index.ts'
import { FilledPathIcon, PANEL_TITLE_ID, RecordMarkIcon } from '../parts/index.ts'

// The ids "text" and "stock" are older than their labels; addresses still carry them.
const TABS = [
  { id: 'media', label: 'sidebar.my_media', Icon: FolderOpenIcon },
  { id: 'text', label: 'sidebar.assets', Icon: ShapesIcon },
  { id: 'stock', label: 'sidebar.text', Icon: TypeIcon },
  { id: 'audio', label: 'sidebar.audio', Icon: MusicIcon },
  { id: 'subtitles', label: 'sidebar.captions', Icon: CaptionsIcon },
  { id: 'voiceOver', label: 'sidebar.voice_over', Icon: RecordMarkIcon },
  { id: 'layout', label: 'sidebar.framing', Icon: LayoutPanelTopIcon },
  { id: 'transitions', label: 'sidebar.transitions', Icon: FilledPathIcon },
  { id: 'effects', label: 'sidebar.effects', Icon: SparklesIcon },
] as const

const tabIdOf = (id: SidePanelId) => `editor-tab-${id}`

type EditorSidebarRailProps = {
  activeItemKey: SidePanelId | undefined
  is9x16Display: boolean
  canOpen: (id: SidePanelId) => boolean
  onItemClick: (id: SidePanelId) => void
  /** The open panel. */
  children?: ReactNode
}

export function EditorSidebarRail(props: EditorSidebarRailProps) {
  const { t } = useTranslation('editor')
  const tabs = TABS.filter(
    ({ id }) => props.canOpen(id) && (id !== 'layout' || props.is9x16Display),
  )
  // The panels of a picked clip have no tab.
  const openTab = tabs.find(({ id }) => id === props.activeItemKey)
  return (
    // The keyboard goes on from a panel's tab into the panel, which stands on the other side.
    <aside data-component="editor-sidebar" className="flex shrink-0 flex-row-reverse bg-surface">
      <div
        role="tablist"
        aria-orientation="vertical"
        onKeyDown={moveAlongRail}
        className="flex flex-col gap-0.5 overflow-y-auto border-l border-outline px-1 py-2 [scrollbar-width:none]"
      >
        {tabs.map(({ id, label, Icon }) => (
          <button
            key={id}
            type="button"
            role="tab"
            id={tabIdOf(id)}
            tabIndex={openTab && id !== openTab.id ? -1 : 0}
            aria-selected={id === openTab?.id}
            className="group focus-ring flex w-19 shrink-0 cursor-pointer flex-col items-center gap-1 rounded-field py-1.5 text-small font-medium text-on-surface-muted transition-colors hover:text-on-surface aria-selected:text-on-surface"
            onClick={() => props.onItemClick(id)}
          >
            <span className="grid h-8 w-11 place-items-center rounded-field transition-colors group-hover:bg-wash/6 group-aria-selected:bg-main-container group-aria-selected:text-on-main-container">
              <Icon className="size-4.5" />
            </span>
            <span className="max-w-full truncate">{t(label)}</span>
          </button>
        ))}
      </div>
      {props.children && (
        <div
          role={openTab ? 'tabpanel' : 'region'}
          aria-labelledby={openTab ? tabIdOf(openTab.id) : PANEL_TITLE_ID}
          className="flex w-82 flex-col overflow-hidden border-l border-outline"
        >
          {props.children}
        </div>
      )}
    </aside>
  )
}
