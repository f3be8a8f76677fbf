import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

import { expect, test } from 'vitest'

import { browserOf } from './testing/processes.ts'
import { startTestApplication } from './testing/start-application.ts'
import { startDesktop } from './testing/start-desktop.ts'

const run = promisify(execFile)

test('full screen is left by key and by call, back to the earlier size', async () => {
  await using desktop = await startDesktop()
  const { env } = desktop
  await using application = await startTestApplication({ display: desktop })
  const page = await application.openUndrivenPage()
  const state = () => page.evaluate('[innerWidth, document.fullscreenElement !== null]')
  // The window comes into sight with its first picture.
  await expect.poll(() => page.evaluate('screenX > 0')).toBe(true)
  const earlier = await state()
  const enter = async () => {
    await page.evaluate('document.body.requestFullscreen()')
    await expect.poll(state).toEqual([await page.evaluate('screen.width'), true])
  }

  await enter()
  await page.evaluate('document.exitFullscreen()')
  await expect.poll(state).toEqual(earlier)

  await enter()
  await expect
    .poll(() => run('xdotool', ['key', 'Escape'], { env }).then(state), { interval: 500 })
    .toEqual(earlier)

  const commandLine = browserOf(application.userDataFolder)?.command
  expect(commandLine).toContain('host-resolver-rules')
  expect(commandLine).not.toMatch(/[0-9a-f]{32}\.\w+\.localhost/)
})
