/*
 * Offers sign-in and authorization with Google as attempts that can be cancelled and that time
 * out. Both go through `runAttempt`, which owns the abort controller and the timer and turns
 * thrown errors into failure results. Signing in goes on to exchange the code for an identity
 * token, while authorizing returns the code and its verifier unspent. The one piece of shared
 * state is `running`, the controller of the current attempt.
 */
import type {
  DesktopGoogleAuthorizationRequest,
  DesktopGoogleAuthorizationResult,
  DesktopGoogleSignInResult,
} from '@kavrix/desktop-bridge'

import type { GoogleDesktopClient } from '../desktop-config.ts'
import type { GoogleConsent } from './authorization-url.ts'
import { askGoogleForConsent, type ConsentDependencies } from './consent.ts'
import { GoogleSignInError, googleFailureOf } from './google-sign-in-error.ts'
import { exchangeCodeForIdToken } from './token-exchange.ts'

/**
 * 300,000 milliseconds are five minutes. The limit spans the whole attempt, token exchange
 * included.
 */
const CONSENT_TIMEOUT_MS = 300_000

const SIGN_IN_CONSENT: GoogleConsent = {
  scopes: ['openid', 'email', 'profile'],
  accessType: 'online',
  prompt: 'select_account',
}

export type GoogleSignInDependencies = ConsentDependencies & {
  /** Absent where the build has none: then signing in with Google is not offered. */
  client: GoogleDesktopClient | undefined
  tokenUrl: string
  consentTimeoutMs?: number
}

export type GoogleSignIn = {
  readonly isAvailable: boolean
  signIn(): Promise<DesktopGoogleSignInResult>
  authorize(request: DesktopGoogleAuthorizationRequest): Promise<DesktopGoogleAuthorizationResult>
  cancel(): void
}

const consentOf = ({
  scopes,
  offline,
  prompt,
}: DesktopGoogleAuthorizationRequest): GoogleConsent => ({
  scopes,
  accessType: offline ? 'offline' : 'online',
  prompt,
})

export const createGoogleSignIn = (dependencies: GoogleSignInDependencies): GoogleSignIn => {
  const { client, tokenUrl, consentTimeoutMs = CONSENT_TIMEOUT_MS } = dependencies
  let running: AbortController | undefined

  // Does nothing when no attempt is running. The abort reason is itself the error that the attempt
  // later reports.
  const cancel = (): void =>
    running?.abort(
      new GoogleSignInError('cancelled', 'The Google consent was cancelled in the app'),
    )

  /** One attempt runs at a time: a new one takes the place of the one before. */
  const runAttempt = async <Result>(
    work: (client: GoogleDesktopClient, signal: AbortSignal) => Promise<Result>,
  ): Promise<Result | ReturnType<typeof googleFailureOf>> => {
    // Resolves to a failure rather than throwing, and leaves a running attempt alone.
    if (!client) {
      const message = 'The Google desktop client is not set up'
      return googleFailureOf(new GoogleSignInError('not-configured', message))
    }
    // Has to come before `running` is reassigned, or it would abort the new attempt instead of the
    // old one.
    cancel()
    const attempt = new AbortController()
    running = attempt
    const timer = setTimeout(() => {
      const message = 'Nobody finished the Google consent in 5 minutes'
      attempt.abort(new GoogleSignInError('timeout', message))
    }, consentTimeoutMs)
    try {
      return await work(client, attempt.signal)
    } catch (error) {
      return googleFailureOf(error)
    } finally {
      clearTimeout(timer)
      // A replaced attempt ends after its successor has registered. Without the comparison it
      // would erase the successor, and `cancel` could no longer reach it.
      if (running === attempt) running = undefined
    }
  }

  return {
    isAvailable: client !== undefined,
    signIn: () =>
      runAttempt(async ({ clientId, clientSecret }, signal) => {
        const granted = await askGoogleForConsent(clientId, SIGN_IN_CONSENT, dependencies, signal)
        // Passing the signal on lets a cancel or the timeout stop the token request too.
        const exchange = { ...granted, clientId, clientSecret, signal }
        const idToken = await exchangeCodeForIdToken(tokenUrl, exchange)
        return { kind: 'signed-in', idToken, clientId }
      }),
    authorize: (request) =>
      runAttempt(async ({ clientId }, signal) => {
        const consent = consentOf(request)
        const granted = await askGoogleForConsent(clientId, consent, dependencies, signal)
        // `granted` holds the code, the verifier and the redirect address, which are what a later
        // exchange needs besides the client.
        return { kind: 'authorized', ...granted, clientId }
      }),
    cancel,
  }
}
