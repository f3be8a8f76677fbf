import { Readable } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'

import { type Answer, json, Refusal, refusalAnswer } from '../server/answer.ts'
import { type Fields, isFields, optionalNumberIn, optionalTextIn } from '../server/fields.ts'
import type { ServiceRequest } from '../server/request.ts'
import type { RequestHandler } from '../server/web-server.ts'

/** What happens to the next request whose method and path fit. */
type Interruption = {
  method?: string
  /** A part of the path. */
  path: string
  delayMs: number
  status: number | null
  code: string
  field?: string
  details?: Fields
  /** Cuts the connection once this many bytes of the request's body were taken in. */
  cutAfterBytes: number | null
}

export type Interruptions = {
  add: (fields: Fields) => Answer
  around: (handler: RequestHandler) => RequestHandler
}

export function createInterruptions(): Interruptions {
  const waiting: Interruption[] = []

  const take = ({ method, path }: ServiceRequest): Interruption | undefined => {
    if (path.startsWith('/control/')) return undefined
    const index = waiting.findIndex(
      (entry) => path.includes(entry.path) && (entry.method ?? method) === method,
    )
    return index < 0 ? undefined : waiting.splice(index, 1)[0]
  }

  return {
    add: (fields) => {
      waiting.push({
        method: optionalTextIn(fields, 'method'),
        path: optionalTextIn(fields, 'path') ?? '',
        delayMs: optionalNumberIn(fields, 'delayMs') ?? 0,
        status: optionalNumberIn(fields, 'status'),
        code: optionalTextIn(fields, 'code') ?? 'InterruptedException',
        field: optionalTextIn(fields, 'field'),
        details: isFields(fields.details) ? fields.details : undefined,
        cutAfterBytes: optionalNumberIn(fields, 'cutAfterBytes'),
      })
      return json({ waiting: waiting.length })
    },
    around: (handler) => async (request) => {
      const interruption = take(request)
      if (!interruption) return handler(request)
      await sleep(interruption.delayMs)
      const { status, code, field, details } = interruption
      if (status) return refusalAnswer(new Refusal(status, code, { field, details }))
      if (interruption.cutAfterBytes === null) return handler(request)
      const body = Readable.from(firstBytesOf(request.body, interruption.cutAfterBytes))
      await handler({ ...request, body }).catch(() => undefined)
      return null
    },
  }
}

async function* firstBytesOf(body: Readable, count: number): AsyncGenerator<Buffer> {
  let left = count
  for await (const piece of body.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    yield piece.subarray(0, left)
    left -= piece.length
    if (left <= 0) return
  }
}
