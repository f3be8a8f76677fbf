/**
 * Computes the movement of animated captions from elapsed time alone, keeping no state, so any
 * moment can be drawn by itself.
 */
const POP_START_SCALE = 0.6
const POP_PEAK_SCALE = 1.1
const POP_GROW_SHARE = 0.55
const POP_BUMP = 0.08

export type Pop = { scale: number; alpha: number }

/** Grows past its size and settles. */
export function popInCurve(elapsed: number, duration: number): Pop {
  if (elapsed <= 0) return { scale: POP_START_SCALE, alpha: 0 }
  // Together with the check above, this keeps a duration of zero from reaching the division.
  if (elapsed >= duration) return { scale: 1, alpha: 1 }
  const share = elapsed / duration
  if (share < POP_GROW_SHARE) {
    const grown = share / POP_GROW_SHARE
    const eased = 1 - (1 - grown) ** 3
    // The sine is zero at both ends of the growth, so the bump leaves no jump where the settling
    // takes over at 1.1.
    const bump = POP_BUMP * Math.sin(grown * Math.PI)
    return {
      scale: POP_START_SCALE + (POP_PEAK_SCALE - POP_START_SCALE) * eased + bump,
      alpha: eased,
    }
  }
  const settled = (share - POP_GROW_SHARE) / (1 - POP_GROW_SHARE)
  return { scale: 1 + (POP_PEAK_SCALE - 1) * (1 - settled) ** 2, alpha: 1 }
}

/** Never positive: on a canvas the wave lifts a letter. */
export function waveOffset(
  elapsed: number,
  phase: number,
  period: number,
  amplitude: number,
): number {
  if (period <= 0 || amplitude === 0) return 0
  // The phase counts in whole cycles. Half a cycle in, the cosine is -1 and the letter is lifted
  // by the full amplitude.
  return ((Math.cos(2 * Math.PI * (elapsed / period - phase)) - 1) / 2) * amplitude
}
