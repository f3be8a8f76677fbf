/*
 * Runs one native Google sign-in from the click to the session and reports it as a phase. The
 * bridge returns an identity token, which is then exchanged through `createSocialSession`; success
 * calls `onSignedIn` and leaves the phase as it is. Leaving the screen marks the attempt as
 * abandoned and cancels it if Google is still being waited for.
 */
import type {
  DesktopGoogleSignInFailureCode,
  DesktopGoogleSignInResult,
} from '@kavrix/desktop-bridge'
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

import { domainLogger } from '../../foundation/api/index.ts'
import type { SessionValue } from '../../foundation/session/index.ts'

export type NativeGoogleSignIn = {
  isAvailable: () => boolean
  signIn: () => Promise<DesktopGoogleSignInResult>
  cancel: () => Promise<void>
}

/**
 * Cancelling is left out because it returns to idle, while `session-refused` is added for a
 * refusal by the backend, which the bridge cannot report.
 */
export type GoogleSignInFailure =
  | Exclude<DesktopGoogleSignInFailureCode, 'cancelled'>
  | 'session-refused'

export type GoogleSignInState =
  | { phase: 'idle' | 'waiting-for-google' | 'signing-in' }
  | { phase: 'failed'; failure: GoogleSignInFailure }

type Collaborators = {
  google: NativeGoogleSignIn
  createSocialSession: SessionValue['createSocialSession']
  onSignedIn: () => void
}

export function useNativeGoogleSignIn({ google, createSocialSession, onSignedIn }: Collaborators) {
  const [state, setState] = useState<GoogleSignInState>({ phase: 'idle' })
  const hasLeft = useRef(false)

  const signIn = async () => {
    setState({ phase: 'waiting-for-google' })
    try {
      const result = await google.signIn()
      // Stops before the token is exchanged, so an answer that comes after the screen has gone
      // creates no session.
      if (hasLeft.current) return
      if (result.kind === 'failed') {
        setState(stateAfterFailure(result.failure))
        return
      }
      setState({ phase: 'signing-in' })
      const { idToken, clientId } = result
      const request = { token: idToken, grantType: 'AUTHORIZATION_CODE', clientId } as const
      // `isAccepted` turns a rejection into false, which keeps a refused session apart from the
      // catch below and its `network` failure.
      if (await isAccepted(createSocialSession(request))) onSignedIn()
      else setState({ phase: 'failed', failure: 'session-refused' })
    } catch (error) {
      domainLogger.error('The native Google sign-in could not run', error)
      setState({ phase: 'failed', failure: 'network' })
    }
  }

  /** The running attempt then ends as cancelled, which is what changes the screen. */
  const cancel = async () => {
    try {
      await google.cancel()
    } catch (error) {
      domainLogger.error('Could not cancel the native Google sign-in', error)
    }
  }

  /** Whoever signed in another way must not become somebody else when Google's page is finished. */
  const leave = useEffectEvent(() => {
    hasLeft.current = true
    if (state.phase === 'waiting-for-google') void cancel()
  })
  // A layout effect cleans up in the same commit that removes the screen, so the mark is set
  // before a late answer can be handled. The reset matters when React runs the effect again on the
  // same instance, where the ref would still be true.
  useLayoutEffect(() => {
    hasLeft.current = false
    return () => leave()
  }, [])

  return { state, signIn, cancel }
}

function stateAfterFailure({
  code,
  message,
}: {
  code: DesktopGoogleSignInFailureCode
  message: string
}): GoogleSignInState {
  // Returns before the log line: cancelling is a choice, not an error.
  if (code === 'cancelled') return { phase: 'idle' }
  domainLogger.error(`The native Google sign-in failed (${code})`, message)
  return { phase: 'failed', failure: code }
}

async function isAccepted(session: Promise<unknown>): Promise<boolean> {
  try {
    await session
    return true
  } catch (error) {
    domainLogger.error('The backend refused the native Google sign-in', error)
    return false
  }
}
