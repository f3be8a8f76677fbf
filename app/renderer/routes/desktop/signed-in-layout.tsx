import { Outlet } from 'react-router'

import { SidebarDemos } from '../../account/demos/index.ts'
import { SettingsDialogProvider } from '../../account/settings-dialog/index.ts'
import { UserMenu } from '../../account/user-menu/index.ts'
import { AssistantUploadsProvider } from '../../features/conversations/index.ts'
import { useIgnoreHandoffWhenSignedIn } from '../../foundation/api/index.ts'
import { WorkspaceShell } from '../../shell/page/index.ts'
import { SidebarExtrasContext } from '../../shell/sidebar/index.ts'
import { SidebarProvider } from '../../shell/sidebar-state/index.ts'

const SIDEBAR_EXTRAS = { ListEnd: SidebarDemos, Footer: UserMenu }

/** What every screen of a signed-in user stands in; it stays while they move between screens. */
export function SignedInLayout() {
  useIgnoreHandoffWhenSignedIn()
  return (
    <SidebarProvider>
      <SettingsDialogProvider connections={null}>
        <SidebarExtrasContext value={SIDEBAR_EXTRAS}>
          <WorkspaceShell>
            <AssistantUploadsProvider>
              <Outlet />
            </AssistantUploadsProvider>
          </WorkspaceShell>
        </SidebarExtrasContext>
      </SettingsDialogProvider>
    </SidebarProvider>
  )
}
