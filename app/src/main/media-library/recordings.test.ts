import { randomUUID } from 'node:crypto'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createRecordings } from './recordings.ts'

test('a recording that is sent again is not saved again, and another one is numbered', async () => {
  const folder = await temporaryFolder()
  const { write } = createRecordings(folder)
  const save = async (content: string): Promise<string | undefined> => {
    const [id, name] = [randomUUID(), 'take.webm']
    await write({ id, name, position: 0, isLast: false }, Buffer.from(content.slice(0, 2)))
    return write({ id, name, position: 2, isLast: true }, Buffer.from(content.slice(2)))
  }
  const paths = [await save('first'), await save('first'), await save('other'), await save('other')]
  const [take, numbered] = [join(folder, 'take.webm'), join(folder, 'take (1).webm')]
  expect(paths).toEqual([take, take, numbered, numbered])
  expect(await readdir(folder)).toHaveLength(2)
})
