/**
 * Whether the recorders keep their frames and their sound in step, let go of what they open, and trim
 * long media as quickly as short. Run with `node bench/recording-studio.ts`; `--short` takes seconds
 * where the full run takes minutes.
 */
import { join } from 'node:path'

import type { ProjectsPage } from '@kavrix/service-records'

import { openKavrix } from '../e2e/open-kavrix.ts'
import { readerOf } from '../e2e/service-reader.ts'
import { startThreadClock } from './editor/timeline-work.ts'
import { bareLoopOf, FLASHING_CAMERA, PROBES, STILL_OPEN } from './recording-studio/page-probes.ts'
import { beepOffsetsOf, pictureOf, saveRecording } from './recording-studio/recorded-file.ts'
import { report } from './report.ts'

const isShort = process.argv.includes('--short')
const TAKE_SECONDS = isShort ? 6 : 30
/** Just short of the studio's limit. */
const LONG_TAKE_SECONDS = isShort ? 20 : 595
/**
 * Length of the two windows compared in the long take. It must be at most half of that take, or
 * they would overlap: 0 to 60 s and 535 to 595 s in the full run, 0 to 8 s and 12 to 20 s in the
 * short one.
 */
const COMPARED_SECONDS = isShort ? 8 : 60
const ROUNDS = isShort ? 3 : 10
const TRIM_STEPS = 20

await using kavrix = await openKavrix()
const { page } = kavrix
page.setDefaultTimeout(120_000)
await kavrix.signIn('alex@kavrix.test')
await page.addInitScript(PROBES)
const read = await readerOf(page)
const home = page.url()
/**
 * Every recording is saved under this one path, so a file must be examined before the next
 * recording is saved.
 */
const file = join(kavrix.downloadsFolder, 'recording.webm')
const session = await page.context().newCDPSession(page)
const now = await startThreadClock(session)

/**
 * The exact name matters: Record would otherwise also match Record with this script.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const nextFrame = () => page.evaluate('new Promise(requestAnimationFrame)')

/**
 * The seconds count from when Pause appears, not from the click on the start button. The recorder
 * is left paused, from where a caller can keep recording, discard or trim.
 */
async function record(startLabel: string, seconds: number): Promise<void> {
  await button(startLabel).first().click()
  await button('Pause').waitFor()
  await page.waitForTimeout(seconds * 1000)
  await button('Pause').click()
  await saveRecording(page, file)
}

async function compareWithBareLoop(what: string, loop: { hasScreen: boolean; bitRate?: number }) {
  // The studio's own file is read first, because the bare loop saves over it. Its width and height
  // go to the loop, so both record pictures of the same size and only the frame rate is compared.
  const { framesPerSecond, ...size } = await pictureOf(file)
  await page.goto(home)
  await page.evaluate(bareLoopOf({ ...size, ...loop }, TAKE_SECONDS))
  await saveRecording(page, file)
  const bare = await pictureOf(file)
  const measure = `frames a second ${what}, ${size.width} x ${size.height}`
  report(measure, 'at least 0.9', framesPerSecond, bare.framesPerSecond)
}

async function openRecordChat(): Promise<void> {
  await button('Add').click()
  await page.getByRole('menuitem', { name: /^Record/ }).click()
}

async function measureTake(): Promise<void> {
  await openRecordChat()
  await page.getByPlaceholder('What should the video be about?').fill('Brewing better coffee')
  await page.keyboard.press('Enter')
  await button('Record with this script').click()
  await page.getByRole('tab', { name: 'Check' }).click()
  // The face detector is loaded by then.
  await record('Record', 5)
  // The first stretch only warms up; this longer one is saved over it and is the one compared.
  await record('Keep recording', TAKE_SECONDS)
  await compareWithBareLoop('in a take', { hasScreen: false })
}

async function measureHeap(): Promise<void> {
  const heaps: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    await openRecordChat()
    await button('Without a script').click()
    await record('Record', 1)
    await page.getByRole('link', { name: 'Home', exact: true }).first().click()
    await button('Discard and leave').click()
    // Waits until the recorder has left the page, so that what it still holds while closing is not
    // counted.
    await button('Pause').or(button('Keep recording')).first().waitFor({ state: 'detached' })
    // Without a collection the figure would include garbage that merely waits to be freed.
    await session.send('HeapProfiler.collectGarbage')
    heaps.push((await session.send('Runtime.getHeapUsage')).usedSize / 2 ** 20)
  }
  // The first round is the baseline, so what the page loads once and keeps does not count as
  // growth.
  report(`MB of heap after ${ROUNDS} rounds`, '1.1', heaps.at(-1)!, heaps[0]!)
  console.log(
    "Still open (aim none but the face detector's worker):",
    await page.evaluate(STILL_OPEN),
  )
}

async function measureSound(): Promise<void> {
  // This lives on the window of the current page, so there must be no page load before the take.
  // The load in openOverlay later does away with it, and trimming uses the ordinary camera again.
  await page.evaluate(FLASHING_CAMERA)
  await openRecordChat()
  await button('Without a script').click()
  await record('Record', LONG_TAKE_SECONDS)
  const offsets = await beepOffsetsOf(file)
  // The mean offset of the beeps in each window. Sound that drifts shows as a difference between
  // the two: 10 ms at first and 90 ms at the end would mean 80 ms of drift.
  const [first, last] = [0, LONG_TAKE_SECONDS - COMPARED_SECONDS].map((from) => {
    const within = offsets.filter(({ at }) => at >= from && at < from + COMPARED_SECONDS)
    return Math.round(within.reduce((sum, { offsetMs }) => sum + offsetMs, 0) / within.length)
  })
  console.log(`Beep after flash: ${last} ms at the end, ${first} ms at first (aim within 67 ms)`)
}

async function openOverlay(mode: string): Promise<void> {
  const { projects } = await read<ProjectsPage>('projects?limit=100')
  const { projectId } = projects.find(({ title }) => title === 'Cut the first ten minutes')!
  await page.goto(new URL(`/editor/${projectId}`, home).href)
  const myMedia = page.getByRole('tab', { name: 'My Media' })
  if ((await myMedia.getAttribute('aria-selected')) !== 'true') await myMedia.click()
  await button('Record').first().click()
  await button(mode).click()
}

/**
 * A frame is awaited after each step, so that the page cannot merge several steps into one
 * drawing.
 */
async function perStep(act: (step: number) => Promise<unknown>): Promise<number> {
  const start = await now()
  for (let step = 1; step <= TRIM_STEPS; step++) await act(step).then(nextFrame)
  return ((await now()) - start) / TRIM_STEPS
}

/** Rewinds the held segment as if it were so long: the bar gets the peaks of that length. */
async function trimStepsOf(seconds: number) {
  // The property is configurable because each call defines it anew; a fixed one would throw at the
  // second length.
  await page.evaluate(`void Object.defineProperty(HTMLMediaElement.prototype, 'duration', {
    configurable: true, get: () => ${seconds} })`)
  await button('Rewind').click()
  await page.locator('[data-trim-bar] canvas').waitFor()
  await page.locator('[data-trim-handle=right]').hover()
  const { x, y } = (await page.locator('[data-trim-handle=right]').boundingBox())!
  await page.mouse.down()
  // The steps run from 105 to 200 pixels left of where the handle stood, the same way for each
  // length.
  const drag = await perStep((step) => page.mouse.move(x - 100 - step * 5, y + 20))
  await page.mouse.up()
  await page.keyboard.down('Control')
  const zoom = await perStep(() => page.mouse.wheel(0, -10))
  await page.keyboard.up('Control')
  await button('Close').last().click()
  return { drag, zoom }
}

async function measureTrim(): Promise<void> {
  await openOverlay('Camera')
  await record('Start recording', 2)
  // The event reaches the page's listeners as if the devices had gone, though dispatching it does
  // not stop the tracks.
  await page.evaluate(`opened.tracks.forEach((track) => track.dispatchEvent(new Event('ended')))`)
  // A trial run whose times are dropped, so that the first-time costs do not fall on the short
  // length.
  await trimStepsOf(60)
  const [short, long] = [await trimStepsOf(60), await trimStepsOf(7200)]
  report('ms for a step of a trim drag, two hours against a minute', '1.5', long.drag, short.drag)
  report('ms for a step of a zoom', '1.5', long.zoom, short.zoom)
}

// The measures share one page, so they run one by one. The bare loop ends on the home page, where
// the heap measure starts, and that one leaves through the Home link for the sound measure.
await measureTake()
await openOverlay('Screen + cam')
await record('Start recording', TAKE_SECONDS)
await compareWithBareLoop('of screen and camera', { hasScreen: true, bitRate: 15_000_000 })
await measureHeap()
await measureSound()
await measureTrim()
