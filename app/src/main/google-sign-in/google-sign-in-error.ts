/*
 * Carries a failure code along with an error, and turns whatever was thrown into a plain result
 * that can be returned instead of thrown.
 */
import type {
  DesktopGoogleSignInFailure,
  DesktopGoogleSignInFailureCode,
} from '@kavrix/desktop-bridge'

export class GoogleSignInError extends Error {
  override readonly name = 'GoogleSignInError'
  readonly code: DesktopGoogleSignInFailureCode

  constructor(code: DesktopGoogleSignInFailureCode, message: string, options?: ErrorOptions) {
    super(message, options)
    this.code = code
  }
}

export const googleFailureOf = (
  error: unknown,
): { kind: 'failed'; failure: DesktopGoogleSignInFailure } => {
  // An error that is not a `GoogleSignInError`, such as a browser that would not open, is reported
  // as 'network' with its own message.
  const code = error instanceof GoogleSignInError ? error.code : 'network'
  const message = error instanceof Error ? error.message : String(error)
  return { kind: 'failed', failure: { code, message } }
}
