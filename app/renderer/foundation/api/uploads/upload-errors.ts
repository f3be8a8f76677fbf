/**
 * Sorts failed uploads into codes that may be retried and codes that are final. A status is turned
 * into its code here, while failures without an answer get theirs, network or stalled, where the
 * request is sent.
 */
const RETRYABLE_CODES = ['network', 'stalled', 'server', 'out_of_order'] as const
const FINAL_CODES = ['session_expired', 'rejected', 'no_session_uri'] as const

export type ResumableUploadErrorCode =
  | (typeof RETRYABLE_CODES)[number]
  | (typeof FINAL_CODES)[number]

export class ResumableUploadError extends Error {
  override readonly name = 'ResumableUploadError'
  readonly code: ResumableUploadErrorCode
  /** 0 when no answer came. */
  readonly status: number

  constructor(code: ResumableUploadErrorCode, status: number, cause?: unknown) {
    super(`Resumable upload failed: ${code} (${status})`, { cause })
    this.code = code
    this.status = status
  }

  get isRetryable(): boolean {
    return RETRYABLE_CODES.some((code) => code === this.code)
  }
}

/**
 * Serves as the abort reason of a stalled request and so ends up as the cause of the
 * ResumableUploadError with the code stalled.
 */
export class UploadStalledError extends Error {
  override readonly name = 'UploadStalledError'

  constructor(stallMs: number) {
    super(`No upload progress for ${Math.round(stallMs / 1_000)} s`)
  }
}

export function resumableErrorOfStatus(status: number): ResumableUploadError {
  return new ResumableUploadError(codeOfStatus(status), status)
}

/**
 * A 503 gives server and is retried, a 403 gives rejected and is final. A 400 is read as a wrong
 * offset, which a retried chunk clears up by asking what is held.
 */
function codeOfStatus(status: number): ResumableUploadErrorCode {
  if (status === 404 || status === 410) return 'session_expired'
  if (status === 400) return 'out_of_order'
  return status === 408 || status === 429 || status >= 500 ? 'server' : 'rejected'
}
