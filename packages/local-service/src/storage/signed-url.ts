import { createHmac, timingSafeEqual } from 'node:crypto'

import { Refusal } from '../server/answer.ts'
import type { ServiceRequest } from '../server/request.ts'

export type UrlSigner = {
  /** The address with a signature that lets one method through until it expires. */
  sign: (base: string, path: string, method?: string) => SignedUrl
  /** Refuses a request whose address carries no valid signature for its method. */
  check: (request: ServiceRequest) => void
}

export type SignedUrl = { url: string; issuedAt: string; expiresAt: string }

const LIFETIME_S = 6 * 3_600
/** Addresses signed within one window are equal, so that pictures stay in the browser's cache. */
const READ_WINDOW_MS = 3_600_000

export function createUrlSigner(secret: string, now: () => number): UrlSigner {
  const signatureOf = (method: string, path: string, date: string, lifetime: string): string =>
    createHmac('sha256', secret).update([method, path, date, lifetime].join('\n')).digest('hex')

  return {
    sign: (base, path, method = 'GET') => {
      const issued = method === 'GET' ? now() - (now() % READ_WINDOW_MS) : now()
      const date = compactDateOf(issued)
      const query = new URLSearchParams({
        'X-Goog-Date': date,
        'X-Goog-Expires': String(LIFETIME_S),
        'X-Goog-Signature': signatureOf(method, path, date, String(LIFETIME_S)),
      })
      return {
        url: `${base}${path}?${query}`,
        issuedAt: new Date(issued).toISOString(),
        expiresAt: new Date(issued + LIFETIME_S * 1_000).toISOString(),
      }
    },
    check: ({ method, path, query }) => {
      const [date, lifetime, signature] = ['Date', 'Expires', 'Signature'].map(
        (name) => query.get(`X-Goog-${name}`) ?? '',
      ) as [string, string, string]
      const expected = signatureOf(method === 'HEAD' ? 'GET' : method, path, date, lifetime)
      if (!isSameText(signature, expected)) throw new Refusal(403, 'AccessDenied')
      if (now() > timeOf(date) + Number(lifetime) * 1_000) throw new Refusal(403, 'ExpiredToken')
    },
  }
}

/** "20250301T170000Z" */
const compactDateOf = (time: number): string =>
  `${new Date(time).toISOString().slice(0, 19).replace(/[-:]/g, '')}Z`

const timeOf = (date: string): number =>
  Date.parse(date.replace(/^(....)(..)(..)T(..)(..)(..)Z$/, '$1-$2-$3T$4:$5:$6Z'))

function isSameText(left: string, right: string): boolean {
  const [a, b] = [Buffer.from(left), Buffer.from(right)]
  return a.length === b.length && timingSafeEqual(a, b)
}
