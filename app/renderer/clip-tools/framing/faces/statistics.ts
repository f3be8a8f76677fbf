/** Of an even count, the upper of the two middle values; 0 of none. */
export function upperMedian(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0
}

export function meanOf(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length
}

/** Of values that are never negative; 0 of none. */
export function greatestOf(values: readonly number[]): number {
  return values.reduce((greatest, value) => Math.max(greatest, value), 0)
}

/** The population's standard deviation. */
export function spreadOf(values: readonly number[]): number {
  const mean = meanOf(values)
  return Math.sqrt(meanOf(values.map((value) => (value - mean) ** 2)))
}

/** How far values stray from the straight line that fits them best. */
export function residualSpreadOf(times: readonly number[], values: readonly number[]): number {
  const meanTime = meanOf(times)
  const meanValue = meanOf(values)
  const offsets = times.map((time) => time - meanTime)
  const variance = meanOf(offsets.map((offset) => offset ** 2))
  const covariance = meanOf(offsets.map((offset, index) => offset * (values[index]! - meanValue)))
  const slope = variance === 0 ? 0 : covariance / variance
  return spreadOf(values.map((value, index) => value - slope * offsets[index]!))
}
