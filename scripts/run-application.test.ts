import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { runningProcesses } from '../packages/desktop-shell/src/testing/processes.ts'
import { startService } from './run-application.ts'

const PATIENCE = { timeout: 60_000 }

test('a service that crashes is there again at its address, until it is stopped', async () => {
  const folder = await temporaryFolder()
  const { facts, stop } = await startService(folder, ['--speed=0'])
  const processId = () => runningProcesses().find(({ command }) => command.includes(folder))?.id
  const signInPage = () => fetch(`${facts.plainAddress}/desktop/sign-in`).then(({ ok }) => ok)
  const first = processId()!
  process.kill(first, 'SIGKILL')
  await expect.poll(processId, PATIENCE).not.toBe(first)
  await expect.poll(() => signInPage().catch(() => false), PATIENCE).toBe(true)
  await stop()
  expect(processId()).toBeUndefined()
})
