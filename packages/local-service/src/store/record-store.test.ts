import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { expect, test, vi } from 'vitest'

import { startTestService } from '../testing/test-service.ts'
import { openRecordStore } from './record-store.ts'

test('changes that a full disk refused are written with the next chance', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kavrix-record-'))
  const inTheWay = join(folder, 'record.json.new')
  const store = await openRecordStore(folder)
  await mkdir(inTheWay)
  store.table('projects').put('a', { title: 'Mine' })
  await expect(store.flush()).rejects.toThrow()

  await rm(inTheWay, { recursive: true })
  await store.flush()
  const reopened = await openRecordStore(folder)
  expect(reopened.table('projects').get('a')).toEqual({ title: 'Mine' })
  await rm(folder, { recursive: true })
})

test('a record that is there but cannot be opened is not replaced by an empty one', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kavrix-record-'))
  await mkdir(join(folder, 'record.json'))
  await expect(openRecordStore(folder)).rejects.toThrow()
  await rm(folder, { recursive: true })
})

test('no change is confirmed before it is saved, yet nobody is signed out by a full disk', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const change = () => client.outcome('PATCH', 'users/me/preferences', { language: 'it' })
  const inTheWay = join(service.folder, 'record.json.new')
  // The service may still be writing there for the new account.
  await vi.waitFor(() => mkdir(inTheWay), 15_000)
  expect(await change()).toBe('500 InternalErrorException')
  expect((await service.token('REFRESH_TOKEN', client.refreshToken)).status).toBe(200)
  await rm(inTheWay, { recursive: true })
  expect(await change()).toBe('204')
})
