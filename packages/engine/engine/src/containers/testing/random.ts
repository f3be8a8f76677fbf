/** Whole numbers below a limit, the same ones for the same seed. */
export const createRandom = (seed: number): ((below: number) => number) => {
  let state = seed * 7919
  return (below) => {
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
}
