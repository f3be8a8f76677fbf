export type Pick = <Value>(values: readonly Value[]) => Value

/** Picks at random, and the same again for the same seed. */
export function pickerOf(seed: number): Pick {
  let state = Math.imul(seed, 0x9e_37_79_b1)
  return <Value>(values: readonly Value[]) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return values[Math.floor((state / 2 ** 32) * values.length)] as Value
  }
}
