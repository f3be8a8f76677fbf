/**
 * Gives three kinds of cookie storage one synchronous interface: the document's cookies, a
 * request's header with the lines to answer, and a `Storage` for the desktop application. The
 * first two share the parser and the serializer, so values are encoded when written and decoded
 * when read. The desktop store keeps plain values under a prefix instead.
 */
export type CookieOptions = { path?: string; maxAge?: number }

export type CookieStore = {
  get: (name: string) => string | undefined
  getAll: () => Map<string, string>
  set: (name: string, value: string, options?: CookieOptions) => void
  remove: (name: string, options?: CookieOptions) => void
}

export type SetCookieCollector = CookieStore & { setCookieHeaders: () => string[] }

const DESKTOP_KEY_PREFIX = 'kavrix.cookie.'

function createDocumentCookieStore(document = globalThis.document): CookieStore {
  // Parses again at each read, so that changes made by other scripts or by an answer are seen.
  const getAll = () => parseCookieHeader(document.cookie)
  const set = (name: string, value: string, options?: CookieOptions) => {
    // oxlint-disable-next-line unicorn/no-document-cookie -- these cookies are read synchronously
    document.cookie = serializeCookie(name, value, options)
  }
  return {
    get: (name) => getAll().get(name),
    getAll,
    set,
    // An age of 0 makes the browser drop the cookie, but only under the path it was set with, so
    // pass the same `path` here.
    remove: (name, options) => set(name, '', { ...options, maxAge: 0 }),
  }
}

/** Reads a request's cookies and notes the lines its answer has to set. */
export function createSetCookieCollector(cookieHeader = ''): SetCookieCollector {
  const cookies = parseCookieHeader(cookieHeader)
  // Keyed by name, so a later change replaces the earlier line.
  const lines = new Map<string, string>()
  return {
    get: (name) => cookies.get(name),
    // A copy, so that callers cannot change the collected cookies without a line being noted.
    getAll: () => new Map(cookies),
    set: (name, value, options) => {
      cookies.set(name, value)
      lines.set(name, serializeCookie(name, value, options))
    },
    remove: (name, options) => {
      cookies.delete(name)
      // Deleting it here is not enough: the browser keeps its cookie until a line tells it to let
      // go.
      lines.set(name, serializeCookie(name, '', { ...options, maxAge: 0 }))
    },
    setCookieHeaders: () => [...lines.values()],
  }
}

/** The desktop application's page has no cookies of its own; its store never expires. */
export function createDesktopCookieStore(storage: Storage): CookieStore {
  return {
    get: (name) => storage.getItem(DESKTOP_KEY_PREFIX + name) ?? undefined,
    getAll: () => {
      // A missing key becomes the empty string, which the prefix filter then drops.
      const keys = Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '')
      const ours = keys.filter((key) => key.startsWith(DESKTOP_KEY_PREFIX))
      return new Map(
        ours.map((key) => [key.slice(DESKTOP_KEY_PREFIX.length), storage.getItem(key) ?? '']),
      )
    },
    // The options have no effect here: a `Storage` knows neither path nor age.
    set: (name, value) => storage.setItem(DESKTOP_KEY_PREFIX + name, value),
    remove: (name) => storage.removeItem(DESKTOP_KEY_PREFIX + name),
  }
}

export function defaultCookieStore(cookieHeader?: string): CookieStore {
  const hasDocument = typeof document !== 'undefined'
  // A given header wins even in a browser; with neither header nor document the collector starts
  // empty.
  return cookieHeader === undefined && hasDocument
    ? createDocumentCookieStore()
    : createSetCookieCollector(cookieHeader)
}

export function parseCookieHeader(header: string): Map<string, string> {
  const cookies = new Map<string, string>()
  for (const piece of header.split(';')) {
    const separator = piece.indexOf('=')
    // Without an equals sign the index is -1, which `Math.max` lifts to 0; the name is then empty
    // and the piece is skipped.
    const name = piece.slice(0, Math.max(separator, 0)).trim()
    if (name === '' || cookies.has(name)) continue
    cookies.set(name, decodedOrPlain(piece.slice(separator + 1).trim()))
  }
  return cookies
}

function serializeCookie(
  name: string,
  value: string,
  { path, maxAge }: CookieOptions = {},
): string {
  const parts = [`${name}=${encodeURIComponent(value)}`]
  if (path !== undefined) parts.push(`Path=${path}`)
  // Compared with undefined because 0 is a meaningful age, the one that removes.
  if (maxAge !== undefined) parts.push(`Max-Age=${maxAge}`)
  return parts.join('; ')
}

function decodedOrPlain(value: string): string {
  try {
    return decodeURIComponent(value)
  } catch {
    return value
  }
}
