/*
 * Renders the same short fade forty times offline, each time reversing it at a different block.
 * The schedule's own prediction is compared with the samples the platform produced.
 */
import { expect, test } from 'vitest'

import { createGainSchedule } from './gain-schedule.ts'

const RATE = 48_000
const BLOCK = 128

test('a fade that turns round at any block stays one line, as its schedule foretells', async () => {
  const turns = Array.from({ length: 40 }, (_, index) => 10 + index)
  // The fade lasts 0.01 s, which is 480 frames at this rate, so a full swing changes by 1/480 per
  // sample.
  const steepest = 1 / 480
  for (const turn of turns) {
    const context = new OfflineAudioContext(1, 100 * BLOCK, RATE)
    const gain = new GainNode(context)
    const source = new ConstantSourceNode(context)
    source.connect(gain).connect(context.destination)
    source.start()
    const schedule = createGainSchedule(gain.gain, () => context.currentTime)
    const start = ((turn - 1) * BLOCK) / RATE
    schedule.set(1, start)
    schedule.ramp(0, start + 0.01)
    let held = 0
    void context.suspend((turn * BLOCK) / RATE).then(() => {
      held = schedule.value
      schedule.cancelAndHold(context.currentTime)
      schedule.ramp(1, context.currentTime + 0.01)
      return context.resume()
    })
    const samples = (await context.startRendering()).getChannelData(0)
    const jump = samples.findIndex(
      (sample, at) => at > 0 && Math.abs(sample - samples[at - 1]!) > steepest * 1.1,
    )
    expect([turn, jump]).toEqual([turn, -1])
    expect(samples[turn * BLOCK]).toBeCloseTo(held, 2)
    // The fade began one block before the turn, so the held value is 1 - 128/480, or 0.733.
    expect([held.toFixed(3), samples.at(-1)]).toEqual([(1 - BLOCK / 480).toFixed(3), 1])
  }
})
