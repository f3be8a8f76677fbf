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

async function readText(request: ServiceRequest): Promise<string> {
  const pieces: Buffer[] = []
  let size = 0
  for await (const piece of request.body as AsyncIterable<Buffer>) {
    size += piece.length
    if (size > MAX_BODY_BYTES) throw new Refusal(413, 'RequestTooLargeException')
    pieces.push(piece)
  }
  return Buffer.concat(pieces).toString('utf8')
}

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
