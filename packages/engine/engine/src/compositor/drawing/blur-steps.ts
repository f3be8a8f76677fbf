/**
 * The spacing of the taps in each round of a blur, relative to that of as many equal rounds with
 * the same result. Equal ones would all read the same few pixels, and leave a grid.
 */
export const blurSteps = (rounds: number): number[] => {
  const steps = Array.from({ length: rounds }, (_, round) => 2 ** -round)
  const scale = Math.sqrt(rounds) / Math.hypot(...steps)
  return steps.map((step) => step * scale)
}
