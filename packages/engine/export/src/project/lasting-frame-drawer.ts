import { WebGLContextLostError } from '@kavrix/engine/compositor'

import { errorOf } from '../encoding/index.ts'
import type { ExportFrameDrawer, StepOutcome } from './frame-drawer.ts'

/** A driver that starts anew takes a few seconds, and until then every context comes lost. */
const PAUSES_MS = [0, 1000, 5000]

const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Draws a frame again when its context was lost, which need not be the export's fault: a page that
 * opens one context too many loses its oldest.
 */
export function createLastingFrameDrawer(create: () => ExportFrameDrawer): ExportFrameDrawer {
  let drawer: ExportFrameDrawer | undefined = create()

  const draw = async (...request: Parameters<ExportFrameDrawer['draw']>): Promise<StepOutcome> => {
    try {
      drawer ??= create()
      return await drawer.draw(...request)
    } catch (error) {
      return { error: errorOf(error) }
    }
  }
  const dispose = (): void => {
    drawer?.dispose()
    drawer = undefined
  }
  return {
    async draw(...request) {
      let outcome = await draw(...request)
      for (const pauseMs of PAUSES_MS) {
        if (!(outcome.error instanceof WebGLContextLostError)) break
        dispose()
        await pause(pauseMs)
        outcome = await draw(...request)
      }
      return outcome
    },
    dispose,
  }
}
