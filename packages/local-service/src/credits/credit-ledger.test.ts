import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { openRecordStore } from '../store/record-store.ts'
import { createCreditLedger } from './credit-ledger.ts'

test('charges take what expires first, a batch past its date is gone, and the refill comes', async () => {
  const store = await openRecordStore(await temporaryFolder())
  let day = 0
  const ledger = createCreditLedger(store, () => day * 86_400_000)
  const left = () => ledger.batchesOf('sam').map((batch) => batch.left)
  const charge = (credits: number) =>
    ledger.charge('sam', { credits, operationId: null, collectionId: null })
  ledger.planOf('sam')
  ledger.grant('sam', 'GIFT', 100, 5)

  charge(30)
  expect(left()).toEqual([70, 500])
  day = 6
  charge(30)
  expect(left()).toEqual([470])
  day = 31
  expect(left()).toEqual([500])
  await store.flush()
})
