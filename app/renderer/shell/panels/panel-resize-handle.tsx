/*
 * Draws a focusable separator on a panel's edge and turns presses, double clicks and keys into
 * calls on the panels context. It keeps no width of its own: the current one comes from the
 * context and returns changed with the next render. A press only begins a drag; the provider
 * follows the pointer from there.
 */
import type { KeyboardEvent } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import { useWorkspacePanels } from './workspace-panels-provider.tsx'
import {
  PANEL_WIDTH_FIELDS,
  type PanelId,
  panelWidthAfterKey,
  WORKSPACE_PANEL_BOUNDS,
} from './workspace-panels.ts'

/**
 * `side` only places the handle on an edge. Which way the panel grows is decided by `panel`.
 */
export type PanelResizeHandleProps = { panel: PanelId; side?: 'left' | 'right'; label: string }

export function PanelResizeHandle({ panel, side = 'right', label }: PanelResizeHandleProps) {
  const { t } = useTranslation('workspace')
  const { draggingPanel, startDrag, resetWidth, setWidth, ...panels } = useWorkspacePanels()
  // The rest of the context value still holds the three width fields, and the table picks the one
  // for this panel.
  const width = panels[PANEL_WIDTH_FIELDS[panel]]
  const { min, max } = WORKSPACE_PANEL_BOUNDS[panel]

  function resizeByKey(event: KeyboardEvent): void {
    const next = panelWidthAfterKey(panel, width, event.key)
    if (next === undefined) return
    // Only keys that resize are cancelled: Home does not scroll the page as well, and Tab still
    // moves on.
    event.preventDefault()
    setWidth(panel, next)
  }

  return (
    <div
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-label={label}
      aria-valuenow={width}
      aria-valuemin={min}
      aria-valuemax={max}
      title={t('panels.resize_hint')}
      className={cn(
        'group/handle absolute inset-y-0 z-10 w-2 cursor-col-resize touch-none outline-none',
        side === 'right' ? '-right-2' : '-left-2',
      )}
      onPointerDown={(event) => {
        // Other buttons keep their usual effect, such as the context menu.
        if (event.button !== 0) return
        // The pointer keeps the handle's cursor wherever it goes.
        event.currentTarget.setPointerCapture(event.pointerId)
        startDrag(panel, event)
      }}
      onDoubleClick={() => resetWidth(panel)}
      onKeyDown={resizeByKey}
    >
      <span
        className={cn(
          'absolute inset-y-0 left-[3px] w-0.5 bg-transparent transition-colors duration-150 group-hover/handle:bg-main group-focus-visible/handle:bg-main',
          draggingPanel === panel && 'bg-main',
        )}
      />
    </div>
  )
}
