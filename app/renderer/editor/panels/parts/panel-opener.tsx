/*
 * Draws a toolbar button that opens one side panel, going through `host.run`. The label serves as
 * accessible name and tooltip too, so the button stays named when its text is hidden by
 * `isIconOnly` or by a narrow window.
 */
import type { ReactNode } from 'react'

import type { EditorHost, SidePanelId } from '../../host/index.ts'
import { ToolbarLabel, ToolbarToggleButton } from '../../inspector/index.ts'

type PanelOpenerProps = {
  host: EditorHost
  panel: SidePanelId
  icon: ReactNode
  label: string
  isIconOnly?: boolean
}

/** A toolbar's way into a side panel. In a narrow window the icon stands alone. */
export function PanelOpener({ host, panel, icon, label, isIconOnly }: PanelOpenerProps) {
  return (
    <ToolbarToggleButton
      aria-label={label}
      title={label}
      className="gap-1"
      onClick={() => host.run(() => host.openPanel(panel))}
    >
      {icon}
      {!isIconOnly && (
        <span className="flex max-xl:hidden">
          <ToolbarLabel text={label} />
        </span>
      )}
    </ToolbarToggleButton>
  )
}
