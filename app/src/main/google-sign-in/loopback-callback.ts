/**
 * Classifies a request to the loopback server from its target and the expected state alone,
 * without touching the attempt.
 */
const CALLBACK_PATH = '/'
const USER_DENIED_ERROR = 'access_denied'

/** What a request to the loopback server says about the attempt that waits there. */
export type LoopbackCallback =
  | { kind: 'authorized'; code: string }
  | { kind: 'denied' }
  | { kind: 'refused'; error: string }
  | { kind: 'state-mismatch' }
  | { kind: 'unrelated' }

export type ReceivedCallback = Exclude<LoopbackCallback, { kind: 'unrelated' }>

export const loopbackCallbackOf = (target: string, expectedState: string): LoopbackCallback => {
  const url = URL.parse(target, 'http://127.0.0.1')
  const code = url?.searchParams.get('code')
  const error = url?.searchParams.get('error')
  // A browser also asks for things such as '/favicon.ico'; those must not end the attempt.
  if (url?.pathname !== CALLBACK_PATH || (!code && !error)) return { kind: 'unrelated' }
  // Checked before the error or the code is read, so a return from another attempt decides nothing
  // here.
  if (url.searchParams.get('state') !== expectedState) return { kind: 'state-mismatch' }
  if (error) return error === USER_DENIED_ERROR ? { kind: 'denied' } : { kind: 'refused', error }
  return code ? { kind: 'authorized', code } : { kind: 'unrelated' }
}
