/**
 * Limits a value to a range; crossed bounds give the maximum.
 */
export function clampRange(value: number, minimum: number, maximum: number): number {
  return Math.min(maximum, Math.max(minimum, value))
}
