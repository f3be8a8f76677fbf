/*
 * Sends people who are signed in already from the sign-in route to their home path; returning null
 * lets the page render.
 */
import { redirect } from 'react-router'

import { isDesktopSignedIn } from '../../foundation/api/index.ts'
import { featureHomePath } from '../../foundation/configuration/index.ts'

export function desktopSignInLoader() {
  const home = isDesktopSignedIn() && featureHomePath()
  return home ? redirect(home) : null
}
