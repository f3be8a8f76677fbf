import { WebGLContextLostError } from '@kavrix/engine/compositor'
import { expect, test } from 'vitest'

import type { ExportFrameDrawer, StepOutcome } from './frame-drawer.ts'
import { createLastingFrameDrawer } from './lasting-frame-drawer.ts'

type Attempt = StepOutcome | 'no context'

const LOST: Attempt = { error: new WebGLContextLostError() }
const BROKEN: Attempt = { error: new Error('Broken') }

/** Draws as scripted: each attempt takes the next outcome. */
function scriptedDrawer(attempts: Attempt[], pausesMs: number[]) {
  const log: string[] = []
  const create = (): ExportFrameDrawer => {
    // A failed creation uses up its entry and throws before anything is logged, which is why such
    // attempts do not show in the expected log.
    if (attempts[0] === 'no context') {
      attempts.shift()
      throw new Error('WebGL2 is not available')
    }
    log.push('create')
    return {
      draw: () => Promise.resolve(attempts.shift() as StepOutcome),
      dispose: () => void log.push('dispose'),
    }
  }
  return { log, drawer: createLastingFrameDrawer(create, pausesMs) }
}

// Two pauses allow three attempts. In the row that stays lost, the third loss is returned as it is
// and the fourth entry is never reached.
test.for<[string, Attempt[], StepOutcome, string]>([
  ['is lost', [LOST, {}], {}, 'create dispose create'],
  ['is not to be had after a loss', [LOST, 'no context', {}], {}, 'create dispose create'],
  ['is not to be had at first', ['no context', 'no context', {}], {}, 'create'],
  ['stays lost', [LOST, LOST, LOST, {}], LOST, 'create dispose create dispose create'],
  ['is not to blame', [BROKEN, {}], BROKEN, 'create'],
])('a frame whose context %s', async ([, attempts, outcome, log]) => {
  const scripted = scriptedDrawer(attempts, [0, 0])
  expect(await scripted.drawer.draw(0, undefined, async () => ({}))).toEqual(outcome)
  expect(scripted.log.join(' ')).toBe(log)
})

// The single pause covers the first failure; the second attempt is the last one, so its error
// reaches the caller.
test('without any context the export fails for the reason the platform gave', async () => {
  const { drawer } = scriptedDrawer(['no context', 'no context'], [0])
  await expect(drawer.draw(0, undefined, async () => ({}))).rejects.toThrow('WebGL2 is not')
})

test('a cancel does not wait for the graphics driver', async () => {
  // This pause would last about 12 days, so the test can end in time only if the abort cuts it
  // short.
  const { drawer } = scriptedDrawer([LOST], [2 ** 30])
  const cancel = new AbortController()
  const drawing = drawer.draw(0, cancel.signal, async () => ({}))
  setTimeout(() => cancel.abort())
  expect(await drawing).toEqual({ cancelled: true })
})
