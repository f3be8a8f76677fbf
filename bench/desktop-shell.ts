/**
 * Compares the desktop shell with what it is built on: starting a window against starting a bare
 * browser window, and the byte channel against a plain local POST in such a window.
 */
import { spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'

import { CHROMIUM_NAMES, ensureDisplay } from '@kavrix/desktop-shell'
import { findProgram } from '@kavrix/processes'

import { startTestApplication } from '../packages/desktop-shell/src/testing/start-application.ts'
import { medianOf } from './report.ts'

/**
 * The loop below runs once more than this and drops its first round.
 */
const ROUNDS = 7
const TRANSFER_MEBIBYTES = 80

/**
 * The page reports firstPaint as a moment in milliseconds since the epoch. The two measuring
 * functions subtract their start, so in the results it is a duration.
 */
type Measurement = { firstPaint: number; transfer: number }

/** A page script that gives the moment of the first paint and the time that a transfer takes. */
const measureWith = (send: string): string => `(async () => {
  const firstPaint = await new Promise((resolve) =>
    new PerformanceObserver((list) =>
      resolve(performance.timeOrigin + list.getEntries()[0].startTime),
    ).observe({ type: 'paint', buffered: true }))
  const bytes = new Uint8Array(${TRANSFER_MEBIBYTES} * 1024 * 1024).fill(1)
  const start = performance.now()
  await ${send}
  return { firstPaint, transfer: performance.now() - start }
})()`

await using display = await ensureDisplay()
/**
 * Copied before NODE_COMPILE_CACHE is set, so that change doesn't reach the bare browser.
 */
const environment = { ...process.env, ...display.environment }
const folder = await mkdtemp(join(tmpdir(), 'desktop-shell-bench-'))
// An installed application has its code compiled too.
process.env.NODE_COMPILE_CACHE = join(folder, 'code')

/**
 * Replaced for each bare window, so that the one server can hand a result to the measurement that
 * is waiting.
 */
let reportBareWindow = (_measurement: Measurement): void => {}

/**
 * Every request is answered with the page, which the script ignores for its two POSTs.
 */
const plainServer = createServer(async (request, response) => {
  // Comes before the test for POST because the result is one as well, and its body can be read
  // only once. Other bodies are read to the end before the answer, so the timed fetch covers all
  // 80 MiB.
  if (request.url === '/result') reportBareWindow((await json(request)) as Measurement)
  else if (request.method === 'POST') await request.resume().toArray()
  const script = `${measureWith("fetch('/bytes', { method: 'POST', body: bytes })")}.then((result) =>
    fetch('/result', { method: 'POST', body: JSON.stringify(result) }))`
  response.setHeader('content-type', 'text/html')
  response.end(
    `<!doctype html><title>Bare window</title><h1>Bare window</h1><script>${script}</script>`,
  )
})
await new Promise<void>((resolve) => void plainServer.listen(0, '127.0.0.1', resolve))
const { port } = plainServer.address() as AddressInfo

const measureBareWindow = async (): Promise<Measurement> => {
  const start = Date.now()
  // Set up before the browser starts, so the result cannot arrive without a receiver.
  const measurement = new Promise<Measurement>((resolve) => {
    reportBareWindow = resolve
  })
  // The profile folder of its own makes this a separate browser process, which can be timed and
  // ended, where a shared profile could pass the window to one already running.
  const browser = spawn(
    findProgram(...CHROMIUM_NAMES) ?? 'chromium',
    [
      `--app=http://127.0.0.1:${port}/`,
      `--user-data-dir=${join(folder, 'bare')}`,
      '--window-size=1200,800',
      '--no-first-run',
      '--test-type',
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
    { env: environment, stdio: 'ignore' },
  )
  const { firstPaint, transfer } = await measurement
  // Listens before the kill so the exit is not missed. Waiting for it frees the profile for the
  // next round and keeps the old browser from slowing the next measurement.
  const ended = new Promise((resolve) => browser.once('exit', resolve))
  browser.kill()
  await ended
  return { firstPaint: firstPaint - start, transfer }
}

const measureShell = async (): Promise<Measurement> => {
  const start = Date.now()
  const application = await startTestApplication({
    display,
    userDataFolder: join(folder, 'application'),
  })
  const page = await application.openPage()
  // A connection that watches the page copies all of its traffic, so the page works on without one.
  const script = `${measureWith("shell.invoke('length', bytes)")}.then((result) =>
    shell.invoke('report', 'measurement', result))`
  // Returns at once and leaves the script to start 500 ms later, when the connection closed on the
  // next line is gone. The delay doesn't change firstPaint, since the observer also receives
  // buffered entries.
  await page.evaluate(`void setTimeout(() => ${script}, 500)`)
  await page.context().browser()?.close()
  const { firstPaint, transfer } = (await application.reported('measurement')) as Measurement
  application.process.kill()
  await application.ended
  return { firstPaint: firstPaint - start, transfer }
}

const results: { shell: Measurement; bare: Measurement }[] = []
// The two are measured in turn within each round, so a slow spell of the machine is likely to
// touch both.
for (let round = 0; round <= ROUNDS; round++) {
  const result = { shell: await measureShell(), bare: await measureBareWindow() }
  // The first round makes the profiles.
  if (round > 0) results.push(result)
}

const compare = (what: string, part: keyof Measurement): void => {
  const shell = medianOf(results.map((result) => result.shell[part]))
  const bare = medianOf(results.map((result) => result.bare[part]))
  const times = `${shell.toFixed(0)} ms against ${bare.toFixed(0)} ms`
  console.log(`${what}: ${(shell / bare).toFixed(2)} times a bare window (${times})`)
}
compare('From the command to the first paint', 'firstPaint')
compare(`${TRANSFER_MEBIBYTES} MiB to the main process`, 'transfer')

plainServer.close()
// Connections kept alive would otherwise hold the server open, and the process with it.
plainServer.closeAllConnections()
await rm(folder, { recursive: true })
