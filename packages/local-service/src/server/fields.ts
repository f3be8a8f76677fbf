import { MOST_LISTED } from '@kavrix/service-records'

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

/** Whoever sends more than anybody writes keeps all others waiting. */
const MOST_LETTERS = 100_000

const isText = (value: unknown): value is string =>
  typeof value === 'string' && value.length <= MOST_LETTERS

export function textIn(fields: Fields, name: string): string {
  const value = fields[name]
  if (!isText(value) || value.trim() === '') throw invalid(name, 'a text')
  return value
}

export function optionalTextIn(fields: Fields, name: string): string | undefined {
  const value = fields[name] ?? undefined
  if (value !== undefined && !isText(value)) throw invalid(name, 'a text')
  return value
}

export function numberIn(fields: Fields, name: string): number {
  const value = fields[name]
  if (typeof value !== 'number' || !Number.isFinite(value)) throw invalid(name, 'a number')
  return value
}

export const optionalNumberIn = (fields: Fields, name: string): number | null =>
  fields[name] === undefined || fields[name] === null ? null : numberIn(fields, name)

function listIn<Entry>(
  fields: Fields,
  name: string,
  isEntry: (value: unknown) => value is Entry,
  expected: string,
): Entry[] {
  const value = fields[name]
  if (Array.isArray(value) && value.length <= MOST_LISTED && value.every(isEntry)) return value
  throw invalid(name, `a list of ${expected}`)
}

export const textsIn = (fields: Fields, name: string): string[] =>
  listIn(fields, name, isText, 'texts')

export const recordsIn = (fields: Fields, name: string): Fields[] =>
  listIn(fields, name, isFields, 'records')

export const numbersIn = (fields: Fields, name: string): number[] =>
  listIn(fields, name, Number.isFinite as (value: unknown) => value is number, 'numbers')
