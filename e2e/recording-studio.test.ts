/*
 * Records in the studio and follows the takes to the service. The first test makes two takes, one
 * ended by its screen share and one by a pause and finish in the same instant, and compares where
 * picture and sound end in each stored file. The second kills the application during an upload and
 * resumes it after the restart. Small scripts put into the page count recorded slices, so the
 * tests wait for actual recording and not for a fixed time.
 */
import { execFile } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { ffmpegFixture, temporaryFolder } from '@kavrix/desktop-media/testing'
import type { Conversation, MediaRecord } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

/** No test driver reaches the platform's own "Stop sharing" bar, so this does what that does. */
const OFFER_STOP_SHARING = `{
  const share = navigator.mediaDevices.getDisplayMedia.bind(navigator.mediaDevices)
  navigator.mediaDevices.getDisplayMedia = async (options) => {
    const stream = await share(options)
    const [track] = stream.getVideoTracks()
    window.stopSharing = () => {
      track.stop()
      track.dispatchEvent(new Event('ended'))
    }
    return stream
  }
}`

/** Counts the slices of the newest take: a busy computer may need long for its first pictures. */
const COUNT_SLICES = `{
  const { start } = MediaRecorder.prototype
  MediaRecorder.prototype.start = function (timeslice) {
    const take = (window.take = { slices: 0 })
    this.addEventListener('dataavailable', () => take.slices++)
    start.call(this, timeslice)
  }
}`

/** A chat that has not led to an edit asks before the application quits. */
const QUIT_WITHOUT_ASKING = `addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), true)`

/** A starved encoder skips frames, so a picture may end that much before its sound. */
const SKIPPED_STEPS = 3

async function packetSecondsOf(page: Page, url: string) {
  const file = join(await temporaryFolder(), 'take')
  // The file is fetched inside the page and travels as base64 text, because `evaluate` returns
  // only values that can be serialized.
  const bytes = await page.evaluate<string>(
    `fetch(${JSON.stringify(url)}).then(async (answer) => (await answer.bytes()).toBase64())`,
  )
  await writeFile(file, Buffer.from(bytes, 'base64'))
  const timesOf = async (stream: string) => {
    const entries = ['-show_entries', 'packet=pts_time', '-of', 'csv=p=0']
    const asked = ['-v', 'error', '-select_streams', stream, ...entries, file]
    const { stdout } = await promisify(execFile)('ffprobe', asked)
    // One time per packet, in seconds. `parseFloat` ignores a trailing comma and the index that
    // `map` passes along. A stream without packets gives a single NaN, which fails the comparisons
    // in the test.
    return stdout.trim().split(/\s+/).map(Number.parseFloat)
  }
  return { picture: await timesOf('v'), sound: await timesOf('a') }
}

test('two takes reach the conversation through an ended share, a narrow window and a hasty finish', async () => {
  const camera = await ffmpegFixture('.mjpeg', ['-f', 'lavfi', '-i', 'testsrc2=s=160x90:r=10:d=1'])
  await using kavrix = await openKavrix({ camera })
  const { page } = kavrix
  page.setDefaultTimeout(90_000)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // Is 0 until a recorder has started, and begins again at 0 with each take, since every `start`
  // replaces `window.take`.
  const slicesWritten = () => page.evaluate<number>('window.take?.slices ?? 0')
  await kavrix.signIn('kim@kavrix.test')
  await page.setViewportSize({ width: 1024, height: 680 })
  const read = await readerOf(page)
  await page.context().grantPermissions(['camera', 'microphone'])
  // These scripts patch the page's globals and are lost with a reload. They therefore come after
  // `readerOf`, which reloads, and before the studio shares a screen or starts a recorder.
  await page.evaluate(OFFER_STOP_SHARING)
  await page.evaluate(COUNT_SLICES)
  await page.evaluate(QUIT_WITHOUT_ASKING)

  await button('Add').click()
  await page.getByRole('menuitem', { name: /^Record/ }).click()
  await button('With a script').click()
  await page.getByPlaceholder('What should the video be about?').fill('Brewing better coffee')
  await page.keyboard.press('Enter')
  await button('Record with this script').click()

  await page.getByRole('tab', { name: 'Screen' }).click()
  await page.getByRole('switch', { name: 'Share my screen' }).click()
  await page.getByRole('radio', { name: 'Screen on top' }).waitFor()
  await button('Record').click()
  await expect.poll(slicesWritten, { timeout: 90_000 }).toBeGreaterThan(8)
  // Stopping a track from a script fires no `ended` event, so the injected function sends one
  // itself, as the studio would get it from the platform.
  await page.evaluate('stopSharing()')

  // The part has ended with its picture, and did not go on with the sound alone.
  await button('Keep recording').click()
  // The layout changes to narrow and back while the second take is running, and the take has to
  // outlast both changes.
  await page.setViewportSize({ width: 900, height: 680 })
  await page.getByRole('region', { name: 'Teleprompter' }).waitFor()
  await page.setViewportSize({ width: 1024, height: 680 })
  // The count on the right is read once, before the polling starts. If it is 2, the wait ends at
  // 11.
  await expect.poll(slicesWritten, { timeout: 90_000 }).toBeGreaterThan((await slicesWritten()) + 8)
  // Both clicks happen in one script, which leaves the page no turn between pausing and finishing.
  // Separate clicks from the test would give it time to settle.
  await page.evaluate(`{
    document.querySelector('[aria-label=Pause]').click()
    document.querySelector('[aria-label$=inish]').click()
  }`)

  await page.waitForURL(/\/assistant\/[^/]+$/)
  const path = `assistant/conversations/${page.url().split('/').at(-1)}`
  const sentParts = async () => {
    const { messages = [] } = await read<Conversation>(path)
    return messages.filter(({ role }) => role === 'USER').flatMap(({ parts }) => parts)
  }
  // The arrays must match in length, so both takes have to arrive in one message, followed by a
  // single text.
  await expect.poll(sentParts, { timeout: 120_000 }).toMatchObject([
    { type: 'media', mediaIds: [expect.any(String), expect.any(String)] },
    { type: 'text', text: expect.stringMatching(/^Edit my recording.*script I followed:\n./) },
  ])
  // A take counts only once it has a `playback`, because its address is needed below.
  const storedTakes = async () => {
    const { media = {} } = await read<Conversation>(path)
    return Object.values(media).filter(
      ({ fileName, playback }) => fileName.startsWith('take-') && playback,
    )
  }
  await expect.poll(storedTakes, { timeout: 120_000 }).toHaveLength(2)
  for (const { playback } of await storedTakes()) {
    const { picture, sound } = await packetSecondsOf(page, playback!.url)
    // The longest gap between pictures measures how starved the encoder was. Times of 0, 0.1 and
    // 0.4 give 0.3, so the picture may end up to 0.5 + 3 * 0.3 = 1.4 seconds before the sound.
    const longestStep = Math.max(...picture.map((time, at) => time - (picture[at - 1] ?? 0)))
    expect(sound.at(-1)).toBeGreaterThan(1)
    expect(sound.at(-1)! - picture.at(-1)!).toBeLessThan(0.5 + SKIPPED_STEPS * longestStep)
  }
  expect(kavrix.complaints).toEqual([])
})

test('a take that was still uploading goes on after a killed application, with no file to choose', async () => {
  await using kavrix = await openKavrix()
  await kavrix.signIn('kim@kavrix.test')
  // The browser writes a new session to disk only after a while, or when it quits.
  const page = await kavrix.restart()
  page.setDefaultTimeout(90_000)
  await page.setViewportSize({ width: 1024, height: 680 })
  await page.context().grantPermissions(['camera', 'microphone'])
  await page.evaluate(COUNT_SLICES)
  // The delay of 600 seconds is far longer than the waits of 90 seconds here, so the upload is
  // still going on when the application is killed.
  await kavrix.control('interruptions', { method: 'PUT', delayMs: 600_000 })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await button('Add').click()
  await page.getByRole('menuitem', { name: /^Record/ }).click()
  await button('Without a script').click()
  await button('Record').click()
  await expect
    .poll(() => page.evaluate<number>('window.take?.slices ?? 0'), { timeout: 90_000 })
    .toBeGreaterThan(8)
  await button('Finish and edit').click()
  await page.waitForURL(/\/assistant\/[^/]+$/)
  await page.getByTestId('assistant-text').first().waitFor()

  const reopened = await kavrix.killAndRestart()
  reopened.setDefaultTimeout(90_000)
  // The page of the killed application still knows its last address, and that leads the new one to
  // the same conversation.
  await reopened.goto(page.url())
  await reopened.evaluate(QUIT_WITHOUT_ASKING)
  // Listens before the click on "Resume", or a quick completion could be missed.
  const completion = reopened.waitForResponse((answer) =>
    answer.url().endsWith('/upload-completed'),
  )
  await reopened.getByRole('button', { name: 'Resume', exact: true }).click()
  const media = (await (await completion).json()) as MediaRecord
  // By both it is told from a film of somebody's own.
  expect([media.fileName, media.contentType]).toEqual([
    expect.stringMatching(/^take-1\.(webm|mp4)$/),
    expect.stringMatching(/;codecs=/),
  ])
})
