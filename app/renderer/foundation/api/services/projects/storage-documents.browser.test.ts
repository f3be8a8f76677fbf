import { expect, test } from 'vitest'

import { putDocument } from './storage-documents.ts'

test('a document too large to outlive the page is sent all the same', async () => {
  const target = { url: '/storage/draft', method: 'PUT', headers: {}, expiresAt: '' }
  const statuses: number[] = []
  const errorOf = (status: number) => {
    statuses.push(status)
    return new Error(`Answered ${status}`)
  }
  await putDocument(target, 'x'.repeat(100_000), errorOf, { keepalive: true }).catch(() => {})
  expect(statuses).not.toContain(0)
})
