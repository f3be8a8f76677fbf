export type HttpErrorCode = 'refused' | 'timeout' | 'cancelled' | 'network'

export type HttpErrorFacts = {
  method: string
  url: string
  status?: number
  code: HttpErrorCode
  body?: unknown
}

/**
 * A failed request. It reaches logs and error reports, so it keeps nothing of what was sent:
 * no headers, no body, no query.
 */
export class HttpError extends Error {
  override readonly name = 'HttpError'
  readonly method: string
  readonly url: string
  /** 0 when no answer came. */
  readonly status: number
  readonly code: HttpErrorCode
  readonly body: unknown

  constructor({ method, url, status = 0, code, body }: HttpErrorFacts) {
    const shownUrl = url.replace(/[?#].*$/s, '')
    super(`${method} ${shownUrl} failed: ${status === 0 ? code : status}`)
    this.method = method
    this.url = shownUrl
    this.status = status
    this.code = code
    this.body = body
  }
}
