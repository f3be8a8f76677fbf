import { Outlet } from 'react-router'

import { UserMenu } from '../../account/user-menu/index.ts'
import { useIgnoreHandoffWhenSignedIn } from '../../foundation/api/index.ts'
import { WorkspaceShell } from '../../shell/page/index.ts'
import { SidebarFooterContext } from '../../shell/sidebar/index.ts'
import { SidebarProvider } from '../../shell/sidebar-state/index.ts'

/** What every screen of a signed-in user stands in; it stays while they move between screens. */
export function SignedInLayout() {
  useIgnoreHandoffWhenSignedIn()
  return (
    <SidebarProvider>
      <SidebarFooterContext value={UserMenu}>
        <WorkspaceShell>
          <Outlet />
        </WorkspaceShell>
      </SidebarFooterContext>
    </SidebarProvider>
  )
}
