import { catalogPageSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { probeAddress } from '../testing/test-media.ts'
import { startTestService } from '../testing/test-service.ts'

test('every mood has a long tune, and a tune lasts as long as the catalogue says', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { items } = await client.ask(catalogPageSchema, 'GET', 'catalog/music')
  const long = items.filter(({ durationMs }) => durationMs! >= 30_000)
  expect(new Set(long.flatMap(({ facets }) => facets.mood)).size).toBe(13)
  const facts = await probeAddress(items[0]!.variant.fileUrl!)
  expect(facts!.durationMs! / items[0]!.durationMs!).toBeCloseTo(1)
})
