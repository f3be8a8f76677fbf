import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { expect, test } from 'vitest'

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
