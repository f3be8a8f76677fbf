import { randomBytes } from 'node:crypto'

/**
 * Chromium knows no schemes of ours. The page lives at a fixed web address, and this record
 * translates between the addresses that the application uses and those that the browser sees.
 */
export type PageAddresses = {
  readonly pageHost: string
  readonly pageOrigin: string
  /** Host names that must lead to the local server. They stand on a command line, so hold no secret. */
  readonly hostPatterns: readonly string[]
  toBrowser(url: string): string
  fromBrowser(url: string): string
  /** Translates every address and scheme that a header's value mentions. */
  headerToBrowser(value: string): string
  /** The application's address for a request, or nothing for a host that is not served. */
  ofRequest(host: string, path: string): string | undefined
}

export type PageAddressOptions = {
  page: { scheme: string; host: string }
  /** Schemes whose hosts get host names of their own, known only to this run's page. */
  separateSchemes: readonly string[]
}

export const pageHostOf = (host: string): string => `${host}.localhost`

export const createPageAddresses = ({
  page,
  separateSchemes,
}: PageAddressOptions): PageAddresses => {
  const applicationOrigin = `${page.scheme}://${page.host}`
  const pageHost = pageHostOf(page.host)
  const pageOrigin = `http://${pageHost}`
  const secret = randomBytes(16).toString('hex')
  const suffixes = new Map(
    separateSchemes.map((scheme) => [scheme, `.${secret}.${scheme}.localhost`]),
  )

  const isWithin = (url: string, origin: string): boolean =>
    url.startsWith(origin) && (url.length === origin.length || url[origin.length] === '/')

  const toBrowser = (url: string): string => {
    if (isWithin(url, applicationOrigin)) return pageOrigin + url.slice(applicationOrigin.length)
    for (const [scheme, suffix] of suffixes) {
      const match = url.startsWith(`${scheme}://`) && /^[^:]+:\/\/([^/?#]+)(.*)$/s.exec(url)
      if (match) return `http://${match[1]}${suffix}${match[2]}`
    }
    return url
  }

  const ofRequest = (host: string, path: string): string | undefined => {
    if (host === pageHost) return applicationOrigin + path
    for (const [scheme, suffix] of suffixes) {
      if (host.endsWith(suffix)) return `${scheme}://${host.slice(0, -suffix.length)}${path}`
    }
    return undefined
  }

  const fromBrowser = (url: string): string => {
    const match = /^http:\/\/([^/?#]+)(.*)$/s.exec(url)
    return (match && ofRequest(match[1] ?? '', match[2] ?? '')) ?? url
  }

  const headerToBrowser = (value: string): string => {
    let text = value.replaceAll(applicationOrigin, pageOrigin)
    for (const [scheme, suffix] of suffixes) {
      text = text.replaceAll(`${scheme}:`, `http://*${suffix}`)
    }
    return text
  }

  return {
    pageHost,
    pageOrigin,
    hostPatterns: [pageHost, ...separateSchemes.map((scheme) => `*.${scheme}.localhost`)],
    toBrowser,
    fromBrowser,
    headerToBrowser,
    ofRequest,
  }
}
