import { execFile } from 'node:child_process'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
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
  const env = { ...process.env, ...screen.environment }
  const home = await mkdtemp(join(tmpdir(), 'home-'))
  await writeFile(join(home, 'Vögel.MP4'), 'film')
  // Containers and many remote sessions have no language.
  vi.stubEnv('LC_ALL', '').stubEnv('LANG', '').stubEnv('HOME', home)
  onTestFinished(async () => {
    vi.unstubAllEnvs()
    await rm(home, { recursive: true, maxRetries: 10 })
  })
  await using application = await startTestApplication({ display: screen })
  const page = await application.openUndrivenPage()
  const drive = (...command: string[]) => run('xdotool', command, { env })
  const choose = async (act: () => Promise<unknown>) => {
    let outcome: unknown
    void page.evaluate(CHOOSE).then((value) => (outcome = value))
    // A chooser that has just come into sight loses its first keys.
    const actAgain = async () => {
      await drive('search', '--onlyvisible', '--class', 'zenity', 'windowfocus').then(act, () => {})
      return outcome
    }
    await expect.poll(actAgain, { interval: 1000, timeout: 60_000 }).toBeDefined()
    return outcome
  }

  expect(await choose(() => drive('key', 'Escape'))).toBe('cancelled')
  expect(await choose(() => drive('key', 'Home', 'Return'))).toBe('Vögel.MP4')
})
