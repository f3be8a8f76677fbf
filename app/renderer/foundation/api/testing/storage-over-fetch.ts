import type { exchangeWithStorage } from '../uploads/storage-exchange.ts'

/** Storage requests where there is no XMLHttpRequest. */
export const exchangeOverFetch: typeof exchangeWithStorage = async (request) => {
  const { url, method, headers, body, signal, onSent } = request
  const answer = await fetch(url, { method, headers, body, signal })
  onSent(body?.size ?? 0)
  return {
    status: answer.status,
    location: answer.headers.get('location'),
    range: answer.headers.get('range'),
  }
}
