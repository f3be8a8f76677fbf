/**
 * Describes the results of two Google flows, signing in and authorizing scopes. Both are told
 * apart by their kind and share one failure shape, so the same handling of codes, including
 * 'cancelled', serves either of them.
 */
export type DesktopGoogleSignInFailureCode =
  | 'not-configured'
  | 'cancelled'
  | 'timeout'
  | 'state-mismatch'
  | 'google-refused'
  | 'network'

export type DesktopGoogleSignInFailure = { code: DesktopGoogleSignInFailureCode; message: string }

export type DesktopGoogleSignInResult =
  | { kind: 'signed-in'; idToken: string; clientId: string }
  | { kind: 'failed'; failure: DesktopGoogleSignInFailure }

export type DesktopGoogleAuthorizationRequest = {
  scopes: string[]
  offline: boolean
  prompt?: 'consent'
}

export type DesktopGoogleAuthorizationResult =
  | {
      kind: 'authorized'
      code: string
      codeVerifier: string
      redirectUri: string
      clientId: string
    }
  | { kind: 'failed'; failure: DesktopGoogleSignInFailure }
