/** Prints how many times its baseline a figure is. */
export function report(what: string, aim: string | number, value: number, baseline: number): void {
  const figures = `${value.toFixed(1)} against ${baseline.toFixed(1)}`
  console.log(`${(value / baseline).toFixed(2).padStart(6)} x (aim ${aim})  ${what}: ${figures}`)
}

export function medianOf(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1]!
}

export async function medianOfRuns(
  count: number,
  measure: (index: number) => Promise<number> | number,
): Promise<number> {
  const values: number[] = []
  for (let index = 0; index < count; index++) values.push(await measure(index))
  return medianOf(values)
}
