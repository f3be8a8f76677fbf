/**
 * Holds a value between two limits; if they cross, `highest` wins.
 */
export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(highest, Math.max(lowest, value))
}
