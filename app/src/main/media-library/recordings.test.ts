/*
 * Runs the recordings store on a temporary folder. Recordings are sent in pieces under a random id
 * and take their final name with the last piece; the tests check which name that is and which
 * unfinished files a clean-up removes.
 */
import { randomUUID } from 'node:crypto'
import { readdir, utimes, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createRecordings } from './recordings.ts'

test('a recording that is sent again is not saved again, and another one is numbered', async () => {
  const folder = await temporaryFolder()
  const { write } = createRecordings(folder)
  const save = async (content: string): Promise<string | undefined> => {
    // A new id each time, as when a recording is sent again, so only the content can show that it
    // was saved before.
    const [id, name] = [randomUUID(), 'take.webm']
    // The position is the number of bytes already sent: 'first' goes as 'fi' at 0 and 'rst' at 2.
    await write({ id, name, position: 0, isLast: false }, Buffer.from(content.slice(0, 2)))
    return write({ id, name, position: 2, isLast: true }, Buffer.from(content.slice(2)))
  }
  // 'first' and 'other' are both 5 bytes long, so size alone cannot tell them apart and the hashes
  // decide. The last save passes take.webm and stops at its equal, take (1).webm.
  const paths = [await save('first'), await save('first'), await save('other'), await save('other')]
  const [take, numbered] = [join(folder, 'take.webm'), join(folder, 'take (1).webm')]
  expect(paths).toEqual([take, take, numbered, numbered])
  expect(await readdir(folder)).toHaveLength(2)
})

test('of cut-off recordings only old pieces go, and nothing else with them', async () => {
  const folder = await temporaryFolder()
  const recordings = createRecordings(folder)
  const pieceOf = (name: string) => ({ id: randomUUID(), name, position: 0, isLast: false })
  const [old, running] = [pieceOf('old.webm'), pieceOf('running.webm')]
  for (const piece of [old, running]) await recordings.write(piece, Buffer.from('1'))
  await writeFile(join(folder, '.someone-else.partial'), '')
  // `utimes` takes seconds, not milliseconds. Two days are well past the 24-hour limit.
  const twoDaysAgo = Date.now() / 1000 - 2 * 86_400
  // The foreign file is made just as old, so only its name, which holds no UUID, can save it.
  for (const name of [`.${old.id}.partial`, '.someone-else.partial']) {
    await utimes(join(folder, name), twoDaysAgo, twoDaysAgo)
  }
  await recordings.removeCutOff()
  const left = ['.someone-else.partial', `.${running.id}.partial`]
  expect((await readdir(folder)).toSorted()).toEqual(left.toSorted())
  // Passes if it does not reject: a folder that was never made counts as empty.
  await createRecordings(join(folder, 'missing')).removeCutOff()
})
