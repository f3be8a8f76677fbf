import { Refusal } from './answer.ts'

/** A JSON object as it came in: nothing about its members is known yet. */
export type Fields = Record<string, unknown>

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The records in a list; of anything else there are none. */
export const recordsOf = (value: unknown): Fields[] =>
  Array.isArray(value) ? value.filter(isFields) : []

const invalid = (name: string, expected: string): Refusal =>
  new Refusal(400, 'InvalidRequestException', {
    field: name,
    message: `${name} must be ${expected}`,
  })

export function textIn(fields: Fields, name: string): string {
  const value = fields[name]
  if (typeof value !== 'string' || value.trim() === '') throw invalid(name, 'a text')
  return value
}

export function optionalTextIn(fields: Fields, name: string): string | undefined {
  const value = fields[name] ?? undefined
  if (value !== undefined && typeof value !== 'string') throw invalid(name, 'a text')
  return value
}

export function numberIn(fields: Fields, name: string): number {
  const value = fields[name]
  if (typeof value !== 'number' || !Number.isFinite(value)) throw invalid(name, 'a number')
  return value
}

export const optionalNumberIn = (fields: Fields, name: string): number | null =>
  fields[name] === undefined || fields[name] === null ? null : numberIn(fields, name)

export function textsIn(fields: Fields, name: string): string[] {
  const value = fields[name]
  if (!Array.isArray(value) || !value.every((entry) => typeof entry === 'string')) {
    throw invalid(name, 'a list of texts')
  }
  return value
}

export function recordsIn(fields: Fields, name: string): Fields[] {
  const value = fields[name]
  if (!Array.isArray(value) || !value.every(isFields)) throw invalid(name, 'a list of records')
  return value
}
