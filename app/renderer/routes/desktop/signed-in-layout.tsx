import { Outlet } from 'react-router'

import { useIgnoreHandoffWhenSignedIn } from '../../foundation/api/index.ts'
import { WorkspaceShell } from '../../shell/page/index.ts'
import { SidebarProvider } from '../../shell/sidebar-state/index.ts'

/** What every screen of a signed-in user stands in; it stays while they move between screens. */
export function SignedInLayout() {
  useIgnoreHandoffWhenSignedIn()
  return (
    <SidebarProvider>
      <WorkspaceShell>
        <Outlet />
      </WorkspaceShell>
    </SidebarProvider>
  )
}
