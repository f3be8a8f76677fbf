import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { runningProcesses } from '../packages/desktop-shell/src/testing/processes.ts'
import { buildApplication } from '../scripts/application-build.ts'

let folder: string

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-start-'))
  await buildApplication(() => {})
})

afterEach(() => rm(folder, { recursive: true, force: true, maxRetries: 10 }))

const start = () => {
  const switches = [`--user-data-dir=${folder}`, '--remote-debugging-port=0']
  return spawn('npm', ['run', '--silent', 'start:ready', '--', ...switches], {
    cwd: join(import.meta.dirname, '..'),
    stdio: ['ignore', 'pipe', 'inherit'],
  })
}

const running = () =>
  runningProcesses()
    .filter(({ command }) => command.includes(folder))
    .map(({ command }) => command.slice(0, 200))

test('a second start brings the first to the front, and nothing outlives the command', async () => {
  const first = start()
  const portFile = join(folder, 'browser', 'DevToolsActivePort')
  await expect.poll(() => readFile(portFile, 'utf8'), { timeout: 60_000 }).toMatch(/^\d+/)

  const second = start()
  const [said] = await Promise.all([second.stdout.toArray(), once(second, 'exit')])
  expect(said.join('')).toBe('Kavrix: it runs already; its window comes to the front\n')
  expect(second.exitCode).toBe(0)

  // Killed by itself, npm tells its script nothing.
  first.kill('SIGKILL')
  await expect.poll(running, { timeout: 60_000 }).toEqual([])
})
