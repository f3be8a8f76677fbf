/*
 * Puts Google's sign-in provider around its children once a client id is known, and reports a
 * failed script to the session. It has to stand inside SessionProvider, because useSession throws
 * elsewhere.
 */
import { GoogleOAuthProvider } from '@react-oauth/google'
import type { ComponentProps } from 'react'

import { useDomain } from '../api/index.ts'
import { useSession } from './session-provider.tsx'

type GoogleOAuthProviderProps = ComponentProps<typeof GoogleOAuthProvider>

/** Without a client id there is nothing to sign in to, so Google's script stays away. */
export function ConfiguredGoogleOAuthProvider({
  clientId,
  onScriptLoadError,
  children,
  ...rest
}: Omit<GoogleOAuthProviderProps, 'clientId'> & { clientId?: string }) {
  const { domain } = useDomain()
  const { setGoogleOAuthClientFailed } = useSession()
  // An id passed as a property goes before the configured one.
  const usedClientId = clientId ?? domain.config.GOOGLE_CLIENT_ID
  if (!usedClientId) return children

  return (
    <GoogleOAuthProvider
      {...rest}
      clientId={usedClientId}
      onScriptLoadError={() => {
        // The failure is recorded for users of the session first; the caller's own handler still
        // runs afterwards.
        setGoogleOAuthClientFailed(true)
        onScriptLoadError?.()
      }}
    >
      {children}
    </GoogleOAuthProvider>
  )
}
