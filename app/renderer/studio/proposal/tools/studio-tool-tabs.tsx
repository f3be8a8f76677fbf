/*
 * Draws a row or column of tabs, one for each tool in items, with icons and labels looked up in
 * STUDIO_TOOLS. It keeps no state: the parent says which tab is active and learns of presses
 * through onSelect.
 */
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { STUDIO_TOOLS, type StudioTool } from './studio-tools.ts'

type StudioToolTabsProps = {
  items: readonly StudioTool[]
  /**
   * Null, undefined or a tool outside items leaves every tab unselected.
   */
  active: StudioTool | null | undefined
  /**
   * Puts a dot on the checks tab; without that tab in items, it shows nowhere.
   */
  hasWarning: boolean
  /** Along the bottom in place of down the side. */
  isBar?: boolean
  /**
   * Also called for the tab that is already active, so whether a second press closes the tool is
   * up to the caller.
   */
  onSelect: (tool: StudioTool) => void
}

export function StudioToolTabs({
  items,
  active,
  hasWarning,
  isBar,
  onSelect,
}: StudioToolTabsProps) {
  // No keyPrefix, since the labels are full keys from different branches, such as project.chat and
  // record_chat.tools.script.
  const { t } = useTranslation('workspace')
  return (
    <div
      role="tablist"
      aria-label={t('record_chat.tools.title')}
      aria-orientation={isBar ? 'horizontal' : 'vertical'}
      className={cn(
        'flex shrink-0 gap-1 border-outline bg-surface',
        isBar
          ? 'min-h-16 [scrollbar-width:none] overflow-x-auto border-t pb-[env(safe-area-inset-bottom)]'
          : 'flex-col border-l px-1 py-2',
      )}
    >
      {items.map((tool) => {
        // The capital letter matters: JSX would take a lowercase name for an HTML element.
        const { Icon, label } = STUDIO_TOOLS[tool]
        return (
          <button
            key={tool}
            type="button"
            role="tab"
            aria-selected={tool === active}
            className={cn(
              'group focus-ring flex cursor-pointer flex-col items-center justify-center gap-1 rounded-large py-1.5 text-small font-medium text-on-surface-muted hover:text-on-surface aria-selected:text-on-surface',
              isBar ? 'min-w-16 flex-1' : 'w-19',
            )}
            onClick={() => onSelect(tool)}
          >
            <span className="relative grid h-8 w-11 place-items-center rounded-field transition-colors group-hover:bg-surface-hovered group-aria-selected:bg-main-container group-aria-selected:text-main">
              <Icon className="size-5" />
              {tool === 'checks' && hasWarning && (
                <span className="absolute top-1 right-2 size-2 rounded-full bg-alert ring-2 ring-surface" />
              )}
            </span>
            <span className="max-w-full truncate tracking-tight">{t(label)}</span>
          </button>
        )
      })}
    </div>
  )
}
