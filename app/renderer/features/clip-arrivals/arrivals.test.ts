import { expect, test } from 'vitest'

import {
  announceArrival,
  ArrivalError,
  arrivingShareOf,
  whenAllArrived,
  whenNoneArrives,
} from './index.ts'

test('a clip is whole once all that is on its way into it has arrived, and never when one failed', async () => {
  const [waves, gulls, other] = ['clip', 'clip', 'other'].map(announceArrival)
  const whole = whenAllArrived('clip')
  await whenAllArrived('nothing')
  waves!.setProgress(0.5)
  gulls!.setProgress(0.2)
  expect(arrivingShareOf('clip')).toBe(0.2)
  gulls!.end()
  gulls!.setProgress(0.9)
  expect(arrivingShareOf('clip')).toBe(0.5)
  waves!.end()
  await whole
  expect(arrivingShareOf('clip')).toBeUndefined()

  const last = announceArrival('other')
  const lacking = whenAllArrived('other')
  let isQuiet = false
  const quiet = whenNoneArrives('other').then(() => (isQuiet = true))
  other!.fail()
  await expect(lacking).rejects.toThrow(ArrivalError)
  expect(isQuiet).toBe(false)
  last.end()
  await quiet
})
