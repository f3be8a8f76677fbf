/*
 * Takes one attempt through the browser, from fresh secrets to the authorization code. The
 * loopback server opens first because its port is part of the redirect address that the consent
 * URL carries. Then the attempt waits for the browser's return or for the signal, whichever comes
 * first, and the server closes on every way out. The verifier is handed back with the code, since
 * the exchange needs both.
 */
import { authorizationUrlOf, type GoogleConsent } from './authorization-url.ts'
import { GoogleSignInError } from './google-sign-in-error.ts'
import type { ReceivedCallback } from './loopback-callback.ts'
import { openLoopbackServer } from './loopback-server.ts'
import { codeChallengeOf, createCodeVerifier, createState } from './pkce.ts'

export type GrantedConsent = { code: string; codeVerifier: string; redirectUri: string }

export type ConsentDependencies = {
  authorizationUrl: string
  openBrowser(url: string): Promise<void>
  /** Brings the application to the front. */
  focusApp(): void
}

/**
 * Turns each outcome other than a code into a `GoogleSignInError`, so the caller handles one kind
 * of failure.
 */
const authorizationCodeOf = (callback: ReceivedCallback): string => {
  switch (callback.kind) {
    case 'authorized':
      return callback.code
    case 'denied':
      throw new GoogleSignInError('cancelled', 'The user declined the Google consent')
    case 'refused':
      throw new GoogleSignInError('google-refused', `Google answered ${callback.error}`)
    case 'state-mismatch':
      throw new GoogleSignInError('state-mismatch', 'The browser came back from another attempt')
  }
}

const abortOf = (signal: AbortSignal): Promise<never> =>
  new Promise((_resolve, reject) => {
    const fail = (): void => reject(signal.reason)
    // An abort may have come while the server or the browser was opening. Its event is over by
    // then, and a listener alone would wait forever.
    if (signal.aborted) fail()
    else signal.addEventListener('abort', fail, { once: true })
  })

export const askGoogleForConsent = async (
  clientId: string,
  consent: GoogleConsent,
  { authorizationUrl, openBrowser, focusApp }: ConsentDependencies,
  signal: AbortSignal,
): Promise<GrantedConsent> => {
  const codeVerifier = createCodeVerifier()
  const state = createState()
  const server = await openLoopbackServer(state)
  try {
    const { redirectUri } = server
    const codeChallenge = codeChallengeOf(codeVerifier)
    const request = { clientId, redirectUri, codeChallenge, state, consent }
    await openBrowser(authorizationUrlOf(authorizationUrl, request))
    const callback = await Promise.race([server.callback, abortOf(signal)])
    // Comes before the callback is judged, so the application also comes to the front after a
    // refusal.
    focusApp()
    return { code: authorizationCodeOf(callback), codeVerifier, redirectUri }
  } finally {
    server.close()
  }
}
