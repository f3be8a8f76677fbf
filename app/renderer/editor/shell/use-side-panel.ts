import { type ComponentType, useCallback, useState } from 'react'

import { FramingLayoutsPanel } from '../framing/index.ts'
import {
  hiddenToolsFor,
  isProjectMode,
  type SidePanelId,
  type SidePanelProps,
  useEditorServices,
} from '../host/index.ts'
import { LibraryMediaPanel } from '../media/library/index.ts'

type SidePanels = Partial<Record<SidePanelId, ComponentType<SidePanelProps>>>

const EDITOR_PANELS: SidePanels = { layout: FramingLayoutsPanel }
const PROJECT_PANELS: SidePanels = { ...EDITOR_PANELS, media: LibraryMediaPanel }

/** Which panel stands beside the preview, and which ones may. */
export function useSidePanel(initialPanel: string | undefined) {
  const isInProject = isProjectMode(useEditorServices())
  const panels = isInProject ? PROJECT_PANELS : EDITOR_PANELS
  const hidden = hiddenToolsFor(isInProject)
  const [openId, setOpenId] = useState(() =>
    initialPanel && Object.hasOwn(panels, initialPanel) ? (initialPanel as SidePanelId) : undefined,
  )
  const canOpenPanel = useCallback(
    (id: SidePanelId) => id in panels && !hidden.has(id),
    [panels, hidden],
  )
  const openPanel = useCallback(
    (id: SidePanelId) => {
      if (hidden.has(id)) return
      if (!(id in panels)) throw new Error(`No editor panel ${id}`)
      setOpenId(id)
    },
    [panels, hidden],
  )
  const closePanel = useCallback(() => setOpenId(undefined), [])
  return { openId, OpenPanel: openId && panels[openId], openPanel, canOpenPanel, closePanel }
}
