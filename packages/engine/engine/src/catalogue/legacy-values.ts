/*
 * Small checks and conversions for values read from older projects, whose types are not known in
 * advance.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'

/**
 * Arrays and null are excluded because typeof calls them objects too.
 */
export const isPlainObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const objectOrEmpty = (value: unknown): Record<string, unknown> =>
  isPlainObject(value) ? value : {}

/**
 * Null and undefined count as 0 seconds; text that is no number gives NaN, not an error.
 */
export const legacySecondsToTicks = (seconds: unknown): number =>
  Math.round(Number(seconds ?? 0) * TICKS_PER_SECOND)

export function assertKnownFields(record: object, allowed: Iterable<string>, what: string): void {
  const known = new Set(allowed)
  // All the unknown keys are gathered first, so that one error names them together.
  const unknown = Object.keys(record).filter((key) => !known.has(key))
  if (unknown.length > 0) throw new Error(`Unrecognized ${what} fields: ${unknown.join(', ')}`)
}

/** A quotient that gives the dividend back when multiplied, where a neighbouring number does. */
export function exactQuotient(dividend: number, divisor: number): number {
  const quotient = dividend / divisor
  const [bits] = new BigUint64Array(Float64Array.of(quotient).buffer)
  // Adding or taking 1 from the bit pattern of a double gives the next representable number on
  // either side. The plain quotient is tried first and is also the result when none of the three
  // multiplies back exactly.
  const neighbours = new Float64Array(BigUint64Array.of(bits! + 1n, bits! - 1n).buffer)
  return [quotient, ...neighbours].find((candidate) => candidate * divisor === dividend) ?? quotient
}
