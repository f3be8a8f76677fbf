import { PassThrough } from 'node:stream'

import type { Answer } from './answer.ts'

export type ServerEvent = { id?: number; event: string; data: unknown }

export type EventStream = {
  answer: Answer
  send: (event: ServerEvent) => void
  end: () => void
  /** Called once, when either side has ended the stream. */
  onClose: (listener: () => void) => void
}

export function openEventStream(): EventStream {
  const body = new PassThrough()
  // The first bytes carry the headers out, so that the other side knows the stream is open.
  body.write(': open\n\n')
  return {
    answer: {
      status: 200,
      headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-store' },
      body,
    },
    send: ({ id, event, data }) => {
      if (!body.writable) return
      const idLine = id === undefined ? '' : `id: ${id}\n`
      body.write(`${idLine}event: ${event}\ndata: ${JSON.stringify(data)}\n\n`)
    },
    end: () => body.end(),
    onClose: (listener) => body.once('close', listener),
  }
}
