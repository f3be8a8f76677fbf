/*
 * Tests marks through the file that keeps them, with a clock passed in so that expiry needs no
 * waiting. Opening the same path again stands for a restart.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test, vi } from 'vitest'

import { createMarkedFiles } from './marked-files.ts'

const DAY_MS = 24 * 60 * 60 * 1000

test('a mark outlives restarts for a month, or for a day once its file is registered', async () => {
  const path = join(await temporaryFolder(), 'marked-files.json')
  // Each call reads the file anew, with the clock standing still at that day.
  const openAtDay = (day: number) => createMarkedFiles(path, () => day * DAY_MS)
  const [waiting, registered] = await openAtDay(0).mark(['/waiting.mov', '/registered.mov'])
  await openAtDay(0).forgetSoon([registered!])
  const found = (day: number) =>
    Promise.all([waiting, registered].map((mark) => openAtDay(day).pathOf(mark!)))

  expect(await found(0.9)).toEqual(['/waiting.mov', '/registered.mov'])
  expect(await found(29)).toEqual(['/waiting.mov', undefined])
  // A mark ends at the very moment it expires: 30 days is no longer less than 30.
  expect(await found(30)).toEqual([undefined, undefined])
  // Marking nothing still saves, and saving drops what has expired.
  await openAtDay(30).mark([])
  expect(JSON.parse(await readFile(path, 'utf8'))).toEqual({ files: [] })
})

test('however many files are marked, the last ones are kept', async () => {
  const path = join(await temporaryFolder(), 'marked-files.json')
  let time = 0
  // The clock moves on at each reading, so the first file expires before the others.
  const files = createMarkedFiles(path, () => time++)
  const [first] = await files.mark(['/first.mov'])
  // Makes 2001 marks, one too many, and the soonest to expire goes.
  const others = await files.mark(Array.from({ length: 2000 }, (_, index) => `/${index}.mov`))
  expect(await files.pathOf(first!)).toBeUndefined()
  expect(await files.pathOf(others[0]!)).toBe('/0.mov')
})

// Cut-off text, a mark that is no UUID, and a wrong outer shape.
test.each([
  '{"files": [',
  '{"files": [{"mark": "1", "path": "/etc/hosts", "expiresAt": 9e15}]}',
  '[]',
])('files can be marked although the earlier marks are damaged: %s', async (text) => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const path = join(await temporaryFolder(), 'marked-files.json')
  await writeFile(path, text)
  const files = createMarkedFiles(path)
  expect(await files.pathOf('1')).toBeUndefined()
  const [mark] = await files.mark(['/a.mov'])
  expect(await createMarkedFiles(path).pathOf(mark!)).toBe('/a.mov')
  // Marking replaced the damaged file, so the second instance reads it without complaint.
  expect(logged).toHaveBeenCalledOnce()
  logged.mockRestore()
})
