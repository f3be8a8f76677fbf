import { useState } from 'react'

import { DesktopSignInScreen } from '../../account/sign-in/index.ts'
import { requireDesktopBridge } from '../../foundation/desktop/index.ts'

export function SignInRoute() {
  const [auth] = useState(() => requireDesktopBridge().auth)
  const [google] = useState(() => ({
    isAvailable: () => auth.canSignInWithGoogle,
    signIn: () => auth.signInWithGoogle(),
    cancel: () => auth.cancelGoogleSignIn(),
  }))
  return (
    <DesktopSignInScreen
      google={google}
      openSignInPage={auth.openSignIn}
      onHandoff={auth.onHandoff}
    />
  )
}
