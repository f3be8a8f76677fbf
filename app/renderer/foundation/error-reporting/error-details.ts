/**
 * Reduces anything thrown to a flat record of facts, and that record to one line of text or an
 * Error. The first matching case builds the record, in this order: the HTTP client's error, other
 * errors, strings, responses, and at last JSON or a type name. Fields that are not known stay
 * undefined, and the line of text leaves them out.
 */
export type ErrorDetails = {
  message: string
  name?: string
  status?: number
  code?: string
  method?: string
  url?: string
  /** At most `MAX_REPORTED_BODY_CHARS` long. */
  body?: string
  stack?: string
}

const MAX_REPORTED_BODY_CHARS = 500

/** The HTTP client's error, known by its name: the client itself reports through this folder. */
type HttpError = Error & {
  method: string
  url: string
  status: number
  code: string
  body: unknown
}

/** What is known of anything that was thrown. */
export function errorDetails(thrown: unknown): ErrorDetails {
  // This check goes first because an HttpError is an Error too, and the next case would lose its
  // status, method, address and body.
  if (isHttpError(thrown)) return httpErrorDetails(thrown)
  if (thrown instanceof Error) {
    const { message, name, stack } = thrown
    // Only a text code is kept; a numeric one, such as the 20 of an aborted DOMException, is left
    // out.
    const code = 'code' in thrown && typeof thrown.code === 'string' ? thrown.code : undefined
    return { message, name, code, stack }
  }
  if (typeof thrown === 'string') return { message: thrown }
  if (typeof Response !== 'undefined' && thrown instanceof Response) {
    const { status, statusText, url } = thrown
    return {
      message: `${status} ${statusText}`.trim(),
      name: 'Response',
      status,
      url: url || undefined,
    }
  }
  return { message: plainText(thrown) }
}

/** One line of text for anything that was thrown. */
export function describeError(thrown: unknown): string {
  const { message, name, status, code, method, url, body } = errorDetails(thrown)
  // An address is told even without a method, as for a Response. Empty strings are filtered out
  // along with undefined.
  const facts = [
    name === 'Error' ? undefined : name,
    status === undefined ? undefined : `status=${status}`,
    code && `code=${code}`,
    method && url ? `${method} ${url}` : url,
    body && `body=${body}`,
  ].filter(Boolean)
  return facts.length === 0 ? message : `${message} (${facts.join(' ')})`
}

export function toError(thrown: unknown): Error {
  return thrown instanceof Error ? thrown : new Error(`Non-Error thrown: ${describeError(thrown)}`)
}

/** JSON cut to a reportable length; nothing for values that have none. */
export function safeStringify(value: unknown): string | undefined {
  if (value === null || value === undefined) return undefined
  if (typeof value === 'string') return value.slice(0, MAX_REPORTED_BODY_CHARS)
  // Remembers the objects already visited, so that a cycle ends in '[Circular]' instead of making
  // `JSON.stringify` throw.
  const seen = new WeakSet()
  try {
    const text: string | undefined = JSON.stringify(value, (_key, entry: unknown) => {
      if (typeof entry === 'bigint') return entry.toString()
      if (typeof entry !== 'object' || entry === null) return entry
      if (seen.has(entry)) return '[Circular]'
      seen.add(entry)
      return entry
    })
    // A function or a symbol has no JSON form and gives undefined, which passes through the
    // optional call.
    return text?.slice(0, MAX_REPORTED_BODY_CHARS)
  } catch {
    // A getter or `toJSON` that throws ends here, and `plainText` then falls back on the type
    // name.
    return undefined
  }
}

/**
 * A status of 0 becomes undefined, so the line of text does not show 'status=0'.
 */
function httpErrorDetails(error: HttpError): ErrorDetails {
  return {
    message: error.message || 'Request failed',
    name: error.name,
    status: error.status || undefined,
    code: error.code,
    method: error.method.toUpperCase(),
    url: error.url,
    body: safeStringify(error.body),
    stack: error.stack,
  }
}

function isHttpError(thrown: unknown): thrown is HttpError {
  return thrown instanceof Error && thrown.name === 'HttpError' && 'method' in thrown
}

function plainText(value: unknown): string {
  const text = safeStringify(value)
  // '{}' from a Map or another class instance tells nothing of it, so the type name is given
  // instead; a literal `{}` stays '{}'.
  const isOpaque = text === undefined || (text === '{}' && !isPlainRecord(value))
  if (!isOpaque) return text
  const typeName = typeof value === 'object' && value !== null && value.constructor?.name
  return typeName ? `[object ${typeName}]` : String(value)
}

function isPlainRecord(value: unknown): boolean {
  const prototype: unknown = typeof value === 'object' && value && Object.getPrototypeOf(value)
  // An object created with a null prototype counts as plain too.
  return prototype === Object.prototype || prototype === null
}
