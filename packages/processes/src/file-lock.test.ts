import { execFileSync } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { expect, test } from 'vitest'

import { takeFileLock } from './file-lock.ts'

test('a lock belongs to one at a time, until it is given back or its process has ended', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'file-lock-'))
  const path = join(folder, 'lock')
  const module = JSON.stringify(join(import.meta.dirname, 'file-lock.ts'))
  const takeElsewhere = (): string => {
    const program = `import { takeFileLock } from ${module}
      console.log(takeFileLock(${JSON.stringify(path)}) ? 'taken' : 'refused')`
    const args = ['--input-type=module', '--eval', program]
    return execFileSync(process.execPath, args, { encoding: 'utf8' }).trim()
  }
  const lock = takeFileLock(path)
  expect(takeFileLock(path)).toBeUndefined()
  expect(takeElsewhere()).toBe('refused')
  lock?.release()
  expect(takeElsewhere()).toBe('taken')
  expect(takeFileLock(path)).toBeDefined()
  await rm(folder, { recursive: true })
})
