import { Outlet } from 'react-router'

import { UserMenu } from '../../account/user-menu/index.ts'
import { useIgnoreHandoffWhenSignedIn } from '../../foundation/api/index.ts'

/** What every screen of a signed-in user stands in; it stays while they move between screens. */
export function SignedInLayout() {
  useIgnoreHandoffWhenSignedIn()
  return (
    <>
      <Outlet />
      <div className="fixed bottom-4 left-4 w-60">
        <UserMenu isCollapsed={false} />
      </div>
    </>
  )
}
