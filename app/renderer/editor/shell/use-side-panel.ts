/*
 * Holds the id of the open side panel and looks its component up in a table that depends on
 * project mode. The opening check and the opening call use the same table and the same hidden set.
 */
import { useCallback, useState } from 'react'

import {
  hiddenToolsFor,
  isProjectMode,
  type SidePanelId,
  useEditorServices,
} from '../host/index.ts'
import { LibraryMediaPanel } from '../media/library/index.ts'
import { type SidePanels, sidePanels } from '../panels/index.ts'

const PROJECT_PANELS: SidePanels = { ...sidePanels, media: LibraryMediaPanel }

/** Which panel stands beside the preview, and which ones may. */
export function useSidePanel(initialPanel: string | undefined) {
  const isInProject = isProjectMode(useEditorServices())
  const panels = isInProject ? PROJECT_PANELS : sidePanels
  const hidden = hiddenToolsFor(isInProject)
  // `Object.hasOwn` rejects names that are merely inherited, such as `toString`, so an unknown
  // string starts with no panel.
  const [openId, setOpenId] = useState(() =>
    initialPanel && Object.hasOwn(panels, initialPanel) ? (initialPanel as SidePanelId) : undefined,
  )
  const canOpenPanel = useCallback(
    (id: SidePanelId) => id in panels && !hidden.has(id),
    [panels, hidden],
  )
  const openPanel = useCallback(
    (id: SidePanelId) => {
      // A hidden tool is ignored quietly, whereas an unknown id throws.
      if (hidden.has(id)) return
      if (!(id in panels)) throw new Error(`No editor panel ${id}`)
      setOpenId(id)
    },
    [panels, hidden],
  )
  const closePanel = useCallback(() => setOpenId(undefined), [])
  return { openId, OpenPanel: openId && panels[openId], openPanel, canOpenPanel, closePanel }
}
