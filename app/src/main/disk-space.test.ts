/*
 * Runs the disk check against a fake platform and a scripted list of free-space readings.
 */
import { expect, test } from 'vitest'

import { ensureDiskSpace } from './disk-space.ts'
import { createFakePlatform } from './testing/fake-platform.ts'

test('a full disk holds the start up until there is space, or the person gives up', async () => {
  const { platform, asked, replies } = createFakePlatform({ locale: 'fr-CA' })
  // 0 and 4096 are below the 2 MiB limit and cause two questions; 1 GiB ends the first call. The
  // last 0 is for the second call, where button 1 quits.
  const freeBytes = [0, 4096, 1024 ** 3, 0]
  const readFreeBytes = () => Promise.resolve(freeBytes.shift() ?? 0)
  await expect(ensureDiskSpace(platform, readFreeBytes)).resolves.toBe(true)
  expect(asked.map(({ message }) => message)).toEqual(Array(2).fill('Votre disque est plein'))
  replies.choice = 1
  await expect(ensureDiskSpace(platform, readFreeBytes)).resolves.toBe(false)
})
