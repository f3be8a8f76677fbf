import type { IncomingHttpHeaders } from 'node:http'
import type { Readable } from 'node:stream'

import type { Addresses } from './addresses.ts'
import { Refusal } from './answer.ts'
import { type Fields, isFields } from './fields.ts'

export type ServiceRequest = {
  method: string
  /** Still percent-encoded, without the query. */
  path: string
  params: Record<string, string>
  query: URLSearchParams
  headers: IncomingHttpHeaders
  body: Readable
  addresses: Addresses
}

const MAX_BODY_BYTES = 32 * 1_048_576

/** The body, piece by piece: a longer one would keep all others waiting where it is read. */
export async function* piecesOf({ body }: ServiceRequest): AsyncGenerator<Buffer> {
  let size = 0
  for await (const piece of body as AsyncIterable<Buffer>) {
    size += piece.length
    // What is left unread would hold up the next request of its connection.
    if (size <= MAX_BODY_BYTES) yield piece
  }
  if (size > MAX_BODY_BYTES) throw new Refusal(413, 'RequestTooLargeException')
}

const readText = async (request: ServiceRequest): Promise<string> =>
  Buffer.concat(await Array.fromAsync(piecesOf(request))).toString('utf8')

/** What lies deeper can be read, but not written again: the record would be saved no more, whoever asks for it. */
const MOST_LEVELS = 100

const isWritable = (value: unknown, levels = MOST_LEVELS): boolean =>
  typeof value !== 'object' ||
  value === null ||
  (levels > 0 && Object.values(value).every((inner) => isWritable(inner, levels - 1)))

/** The JSON object of the body; no body counts as an empty one. */
export async function readFields(request: ServiceRequest): Promise<Fields> {
  const text = await readText(request)
  if (text === '') return {}
  const value = parseJson(text)
  if (!isFields(value) || !isWritable(value)) throw new Refusal(400, 'InvalidRequestException')
  return value
}

export async function readForm(request: ServiceRequest): Promise<URLSearchParams> {
  return new URLSearchParams(await readText(request))
}

/** What the text holds, or undefined when it is no JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
