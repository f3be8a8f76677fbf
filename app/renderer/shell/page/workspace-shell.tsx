/*
 * Wraps a screen in the shared providers and the sidebar's frame, and places the command palette
 * beside that frame, within reach of the same providers.
 */
import type { ReactNode } from 'react'

import { useOptionalWorkspacePanels, WorkspacePanelsProvider } from '../panels/index.ts'
import { CommandPalette, WorkspaceSearchProvider } from '../search/index.ts'
import { SidebarPeekStateProvider } from '../sidebar-state/index.ts'
import { SidebarFrame } from '../sidebar/index.ts'

/** What signed-in screens share: panels, peek and search. One frame inside another adds nothing. */
export function WorkspaceShell({ children }: { children: ReactNode }) {
  // The optional hook is needed because the outermost shell has no provider above it. A nested
  // shell returns its children bare; otherwise it would start separate panel state and draw a
  // second frame.
  const isInsideAnother = useOptionalWorkspacePanels() !== undefined
  if (isInsideAnother) return children
  return (
    <WorkspacePanelsProvider>
      <SidebarPeekStateProvider>
        <WorkspaceSearchProvider>
          <SidebarFrame>{children}</SidebarFrame>
          <CommandPalette />
        </WorkspaceSearchProvider>
      </SidebarPeekStateProvider>
    </WorkspacePanelsProvider>
  )
}
