import { Navigate, useLocation } from 'react-router'

import { useAppPaths } from '../../foundation/locale/index.ts'

/** An old address of the home page; whatever it carried goes along. */
export function FreeRedirectRoute() {
  const { home } = useAppPaths()
  const { search, hash } = useLocation()
  return <Navigate replace to={{ pathname: home, search, hash }} />
}
