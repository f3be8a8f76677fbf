import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createUserEvents } from '../events/user-events.ts'
import { openRecordStore } from '../store/record-store.ts'
import { createCredits } from './credits.ts'

test('a job takes no more than there is, or than was set aside for it, and nothing of another', async () => {
  const store = await openRecordStore(await temporaryFolder())
  const credits = createCredits(store, createUserEvents(store, Date.now), Date.now)
  const chargeFor = (jobId: string, amount: number) => {
    credits.charge('sam', jobId, { credits: amount, operationId: jobId, collectionId: null })
    return credits.balanceOf('sam')
  }
  credits.setBalance('sam', 100, 1)
  credits.hold('sam', 'first', 60)
  credits.hold('sam', 'second', 90)
  expect(credits.balanceOf('sam')).toBe(0)
  expect(chargeFor('second', 90)).toBe(0)
  expect(chargeFor('first', 30)).toBe(30)
  credits.hold('sam', 'third', 10)
  expect(chargeFor('third', 20)).toBe(20)
  await store.flush()
})
