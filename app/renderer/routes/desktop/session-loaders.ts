import { redirect } from 'react-router'

import { isDesktopSignedIn } from '../../foundation/api/index.ts'
import { featureHomePath } from '../../foundation/configuration/index.ts'

export const SIGN_IN_PATH = '/sign-in'

export function desktopIndexClientLoader() {
  return redirect((isDesktopSignedIn() && featureHomePath()) || SIGN_IN_PATH)
}

/** Looks at the stored session only; whether the service still accepts it shows at the first request. */
export function signedInLayoutClientLoader() {
  return isDesktopSignedIn() ? null : redirect(SIGN_IN_PATH)
}
