import type { Page } from 'playwright-core'

type Change = { method: string; body: object }

/** Asks the service as the signed-in page does. */
export async function readerOf(page: Page) {
  const asked = page.waitForRequest((request) => /\/api\/collections/.test(request.url()))
  await page.reload()
  const request = await asked
  const api = request.url().replace(/collections.*/, '')
  const headers = {
    authorization: request.headers().authorization!,
    'content-type': 'application/json',
  }
  return <Answer>(path: string, change?: Change): Promise<Answer> =>
    page.evaluate(
      async ({ url, ...options }) => (await fetch(url, options)).json() as Promise<Answer>,
      path.startsWith('http')
        ? { url: path }
        : { url: api + path, headers, method: change?.method, body: JSON.stringify(change?.body) },
    )
}
