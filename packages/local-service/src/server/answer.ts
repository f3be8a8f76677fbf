import type { Readable } from 'node:stream'

export type Answer = {
  status: number
  headers?: Record<string, string>
  body?: string | Readable
}

export const json = (value: unknown, status = 200): Answer => ({
  status,
  headers: { 'content-type': 'application/json' },
  body: JSON.stringify(value),
})

export const page = (html: string, status = 200): Answer => ({
  status,
  headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
  body: html,
})

export const NO_CONTENT: Answer = { status: 204 }

export type RefusalDetails = {
  message?: string
  field?: string
  details?: Record<string, unknown>
}

/** Thrown anywhere in an area to answer with an error body. */
export class Refusal extends Error {
  override readonly name = 'Refusal'
  readonly status: number
  readonly code: string
  readonly more: RefusalDetails

  constructor(status: number, code: string, more: RefusalDetails = {}) {
    super(more.message ?? code)
    this.status = status
    this.code = code
    this.more = more
  }
}

export const refusalAnswer = ({ status, code, message, more }: Refusal): Answer =>
  json(
    {
      code,
      field: more.field,
      errors: [{ code, message, field: more.field, details: more.details }],
    },
    status,
  )
