import { settleWithSignal } from '@kavrix/engine'
import { WebGLContextLostError } from '@kavrix/engine/compositor'

import type { ExportFrameDrawer } from './frame-drawer.ts'

/** A driver that starts anew takes a few seconds; until then contexts come lost, or not at all. */
const PAUSES_MS = [0, 1000, 5000]

/**
 * Draws a frame again when its context was lost, which need not be the export's fault: a page that
 * opens one context too many loses its oldest. Throws when there is no context to be had.
 */
export function createLastingFrameDrawer(
  create: () => ExportFrameDrawer,
  pausesMs: readonly number[] = PAUSES_MS,
): ExportFrameDrawer {
  let drawer: ExportFrameDrawer | undefined
  const dispose = (): void => {
    drawer?.dispose()
    drawer = undefined
  }
  return {
    async draw(...request) {
      const [, signal] = request
      const draw = async () => (drawer ??= create()).draw(...request)
      for (const pauseMs of pausesMs) {
        const { value: outcome } = await settleWithSignal(draw())
        if (outcome && !(outcome.error instanceof WebGLContextLostError)) return outcome
        dispose()
        const pause = new Promise((resolve) => setTimeout(resolve, pauseMs))
        const { aborted } = await settleWithSignal(pause, signal)
        if (aborted) return { cancelled: true }
      }
      return draw()
    },
    dispose,
  }
}
