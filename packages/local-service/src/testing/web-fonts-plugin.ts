import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'

import type { Plugin } from 'vite'

import { FONT_ROUTES } from '../fonts/web-fonts.ts'
import { Refusal, refusalAnswer } from '../server/answer.ts'
import { createRouteTable } from '../server/route-table.ts'

const table = createRouteTable(FONT_ROUTES)

/** Lets the server of the Chromium tests answer for fonts as the service does. */
export const webFontsPlugin = (): Plugin => ({
  name: 'web-fonts',
  configureServer: ({ middlewares }) => {
    middlewares.use(async (request, response, next) => {
      if (!(await serveFont(request, response))) next()
    })
  },
})

async function serveFont(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const { method = 'GET', headers, url = '/' } = request
  const { origin, pathname: path, searchParams: query } = new URL(`http://${headers.host}${url}`)
  const match = table.find(method, path)
  if (!match) return false
  const addresses = { service: origin, storage: origin }
  const question = { method, path, query, headers, addresses, params: match.params, body: request }
  const answer = await Promise.resolve(match.route.answer(question)).catch((error: unknown) => {
    if (error instanceof Refusal) return refusalAnswer(error)
    throw error
  })
  response.writeHead(answer.status, answer.headers)
  if (answer.body instanceof Readable) answer.body.pipe(response)
  else response.end(answer.body)
  return true
}
