import { Outlet } from 'react-router'

import { useIgnoreHandoffWhenSignedIn } from '../../foundation/api/index.ts'

/** What every screen of a signed-in user stands in; it stays while they move between screens. */
export function SignedInLayout() {
  useIgnoreHandoffWhenSignedIn()
  return <Outlet />
}
