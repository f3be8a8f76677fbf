import { execFile } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { expect, onTestFinished, test, vi } from 'vitest'

import { startVirtualDisplay } from './display/index.ts'
import { startTestApplication } from './testing/start-application.ts'

const run = promisify(execFile)

const CHOOSE = `new Promise((resolve) => {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'video/*' })
  input.oncancel = () => resolve('cancelled')
  input.onchange = () => resolve(input.files[0].name)
  document.body.append(input)
  input.click()
})`

test('a file is chosen with Enter, and Escape tells the page that none was', async () => {
  await using screen = await startVirtualDisplay()
  const env = { ...process.env, ...screen.environment, LC_ALL: 'C.UTF-8' }
  // Containers and many remote sessions have no language.
  vi.stubEnv('LC_ALL', '').stubEnv('LANG', '')
  onTestFinished(() => void vi.unstubAllEnvs())
  await using application = await startTestApplication({ display: screen })
  const page = await application.openUndrivenPage()
  const film = join(application.userDataFolder, 'Vögel.MP4')
  await writeFile(film, 'film')
  const type = (...keys: string[]) => run('xdotool', keys, { env })
  const choose = async (act: () => Promise<unknown>) => {
    let outcome: unknown
    void page.evaluate(CHOOSE).then((value) => (outcome = value))
    // A chooser that has just come into sight loses its first keys.
    const actAgain = async () => {
      await type('search', '--onlyvisible', '--class', 'zenity', 'windowfocus').then(act, () => {})
      return outcome
    }
    await expect.poll(actAgain, { interval: 1000, timeout: 60_000 }).toBeDefined()
    return outcome
  }

  expect(await choose(() => type('key', 'Escape'))).toBe('cancelled')
  const typePath = async () => {
    await type('key', 'ctrl+l', 'ctrl+a')
    await type('type', film)
    await type('key', 'Return')
  }
  expect(await choose(typePath)).toBe('Vögel.MP4')
})
