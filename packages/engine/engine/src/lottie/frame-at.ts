import type { WrapMode } from '@kavrix/editor-document'

import type { LoadedLottie } from '../opening/index.ts'

/** Counted from the animation's in point; fractions fall between two frames. */
export type LottieFrame = number | 'empty'

/** Layers end at the out point, so the last picture lies just before it. */
const BEFORE_END = 0.001

const modulo = (value: number, period: number): number => ((value % period) + period) % period

export const lottieFrameAt = (
  asset: Pick<LoadedLottie, 'data'>,
  seconds: number,
  wrap?: WrapMode,
): LottieFrame => {
  const { fr, ip, op } = asset.data as { fr: number; ip: number; op: number }
  const count = op - ip
  let frame = seconds * fr
  if (wrap === 'empty' && (frame < 0 || frame >= count)) return 'empty'
  if (wrap === 'repeat') frame = modulo(frame, count)
  if (wrap === 'ping_pong') frame = count - Math.abs(modulo(frame, 2 * count) - count)
  return Math.max(0, Math.min(count - BEFORE_END, frame))
}
