import { DEEP_LINK_SCHEME } from '../shared/app-origin.ts'

const DEEP_LINK_PREFIX = `${DEEP_LINK_SCHEME}://`
const AUTH_HOST = 'auth'

export const deepLinkIn = (argv: readonly string[]): string | undefined =>
  argv.find((argument) => argument.startsWith(DEEP_LINK_PREFIX))

/** The one-time code that the website's sign-in page hands to the application. */
export const handoffCodeOf = (link: string): string | undefined => {
  const url = URL.parse(link)
  if (url?.protocol !== `${DEEP_LINK_SCHEME}:` || url.host !== AUTH_HOST) return undefined
  return url.searchParams.get('code') || undefined
}
