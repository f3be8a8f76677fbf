import { readBuildEnv } from '../configuration/index.ts'

const HANDOFF_PATH = /^(?:\/[a-z]{2})?\/auth\/handoff\/?$/
const TOKEN_NAMES = ['t', 'accessToken', 'refreshToken']

/** Takes session tokens out of the address before a report or the router can read them. */
export function clearHandoffTokensFromUrl(
  { location, history }: Pick<Window, 'location' | 'history'> = window,
  relayBase = readBuildEnv('VITE_OAUTH_RELAY_BASE'),
): void {
  const { pathname, search, hash } = location
  if (!relayBase || !HANDOFF_PATH.test(pathname)) return
  const fragment = new URLSearchParams(hash.replace(/^#/, ''))
  if (!TOKEN_NAMES.some((name) => fragment.has(name))) return
  history.replaceState(history.state, '', pathname + search)
}
