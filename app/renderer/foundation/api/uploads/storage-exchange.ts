export type StorageRequest = {
  method: string
  url: string
  headers: Readonly<Record<string, string>>
  body?: Blob
  signal: AbortSignal
  /** Hears how many bytes of the body are sent. */
  onSent: (bytes: number) => void
}

export type StorageAnswer = { status: number; location: string | null; range: string | null }

/**
 * One request to storage; every status is an answer. Only XMLHttpRequest reports the progress of
 * an upload without turning its body into a stream.
 */
export function exchangeWithStorage(request: StorageRequest): Promise<StorageAnswer> {
  const { method, url, headers, body, signal, onSent } = request
  return new Promise((resolve, reject) => {
    signal.throwIfAborted()
    const exchange = new XMLHttpRequest()
    const abort = () => {
      exchange.abort()
      reject(signal.reason)
    }
    exchange.open(method, url)
    for (const [name, value] of Object.entries(headers)) exchange.setRequestHeader(name, value)
    exchange.upload.addEventListener('progress', ({ loaded }) => onSent(loaded))
    exchange.addEventListener('load', () =>
      resolve({
        status: exchange.status,
        location: exchange.getResponseHeader('location') || null,
        range: exchange.getResponseHeader('range') || null,
      }),
    )
    exchange.addEventListener('error', () => reject(new Error('Storage gave no answer')))
    exchange.addEventListener('loadend', () => signal.removeEventListener('abort', abort))
    signal.addEventListener('abort', abort)
    exchange.send(body ?? null)
  })
}
