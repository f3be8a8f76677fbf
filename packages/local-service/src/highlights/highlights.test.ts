import { highlightMomentsSchema, mediaLibraryPageSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { beginUpload, testVideo } from '../testing/test-media.ts'
import { startTestService } from '../testing/test-service.ts'

test('the search in an upload takes its time and can fail', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { mediaId } = await (await beginUpload(client, await testVideo(4))).finish()
  const read = () => client.ask(highlightMomentsSchema, 'GET', `highlights?mediaId=${mediaId}`)
  await service.control('fail-next-moments', { reason: 'NO_MOMENTS' })

  await expect.poll(() => read().catch(() => undefined)).toMatchObject({ status: 'FINDING' })
  await expect.poll(read).toMatchObject({ status: 'FAILED', failureReason: 'NO_MOMENTS' })
})

test('found moments come in all three tiers and leave room for fifty of one’s own', async () => {
  await using service = await startTestService()
  const { ask, outcome } = await service.signIn()
  const { media } = await ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO')
  const found = await Promise.all(
    media.map(({ mediaId }) => ask(highlightMomentsSchema, 'GET', `highlights?mediaId=${mediaId}`)),
  )
  const moments = found.flatMap((each) => each.moments)
  const tiers = moments.map(({ score }) => [90, 75, 0].findIndex((least) => score! >= least))
  expect(new Set(tiers).size).toBe(3)
  expect(moments.every(({ label, why }) => label && why)).toBe(true)

  const add = (endMs: number) =>
    outcome('POST', `highlights/${found[0]!.id}/moments`, { startMs: 0, endMs })
  expect(await add(499)).toMatch(/^400/)
  const outcomes = await Promise.all(Array.from({ length: 51 }, () => add(500)))
  expect(outcomes.filter((entry) => entry !== '200')).toEqual([
    '409 TooManyHighlightMomentsException',
  ])
})
