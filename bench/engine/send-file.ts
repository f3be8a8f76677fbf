/*
 * Answers a request with a file, either whole or as the one byte range that its header names.
 */
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'

export const sendFile = async (
  path: string,
  { headers }: IncomingMessage,
  response: ServerResponse,
): Promise<void> => {
  const { size } = await stat(path)
  const range = /^bytes=(\d+)-(\d+)?$/.exec(headers.range ?? '')
  const start = Number(range?.[1] ?? 0)
  // Both ends are inclusive: for a file of 1,000 bytes, a range from 100 without an end stops at
  // 999 and has a length of 900.
  const end = Math.min(Number(range?.[2] ?? Infinity), size - 1)
  response.writeHead(range ? 206 : 200, {
    'Content-Length': end - start + 1,
    ...(range && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
  })
  createReadStream(path, { start, end, highWaterMark: 1_048_576 }).pipe(response)
}
