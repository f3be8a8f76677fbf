/**
 * Whether the clip tools are as quick on a two-hour source as on a short one, and leave the player
 * its frames. Run with `node bench/clip-tools.ts [drag] [sentences] [player]`.
 */
import { type EditorDocument, secondsToTicks } from '@kavrix/editor-document'
import type { FaceDetections, Project, ProjectsPage } from '@kavrix/service-records'

import { startPageWithService } from '../app/scripts/testing/page-with-service.ts'
import { readerOf, reviseProject } from '../e2e/service-reader.ts'
import { startThreadClock } from './editor/timeline-work.ts'
import { report } from './report.ts'

/**
 * At this pace 7,200 seconds hold 20,000 words and 72 seconds hold 200.
 */
const WORD_MS = 360
const SHOT_SECONDS = 10
const PLAYED_MS = 5000

/**
 * Runs in the page before its own scripts and wraps the browser's methods, still calling the
 * originals. Frames are bitmaps handed to a canvas, leaving out the calls without one; sessions
 * are requests for a webgl2 context; spinners are animations with "spin" in their name. Each page
 * load starts again from zero.
 */
const COUNTERS = `{
  window.counts = { frames: 0, sessions: 0, spinners: 0 }
  const shower = ImageBitmapRenderingContext.prototype
  const { transferFromImageBitmap } = shower
  shower.transferFromImageBitmap = function (bitmap) {
    if (bitmap) counts.frames++
    return transferFromImageBitmap.call(this, bitmap)
  }
  for (const { prototype } of [HTMLCanvasElement, OffscreenCanvas]) {
    const { getContext } = prototype
    prototype.getContext = function (kind, options) {
      if (kind === 'webgl2') counts.sessions++
      return getContext.call(this, kind, options)
    }
  }
  addEventListener('animationstart', ({ animationName }) => {
    if (animationName.includes('spin')) counts.spinners++
  })
}`

/**
 * Every sixth word ends in a full stop, which makes sentences of 2.16 seconds.
 */
const wordsOf = (seconds: number) =>
  Array.from({ length: Math.round((seconds * 1000) / WORD_MS) }, (_, index) => ({
    text: index % 6 === 5 ? 'word.' : 'word',
    start: index * WORD_MS,
    end: (index + 1) * WORD_MS,
  }))

/**
 * One scene and one track for every ten seconds, so two hours give 720 of each, with 40 samples to
 * a track.
 */
function detectionsOf(seconds: number): FaceDetections {
  const scenes = Array.from({ length: Math.ceil(seconds / SHOT_SECONDS) }, (_, id) => ({
    id,
    start: id * SHOT_SECONDS,
    end: (id + 1) * SHOT_SECONDS,
  }))
  const tracks = scenes.map(({ id, start }): FaceDetections['tracks'][number] => ({
    id,
    samples: Array.from({ length: SHOT_SECONDS * 4 }, (_, look) => {
      // The first value is the time: look 5 of the scene that starts at 20 is at 21.25 seconds.
      // The second sways a little around 0.4, so that samples differ.
      return [start + look / 4, 0.4 + 0.02 * Math.sin(look), 0.2, 0.18, 0.32]
    }),
  }))
  return { scenes, tracks, boxes: [] }
}

const { page, signIn, close } = await startPageWithService()
page.setDefaultTimeout(180_000)
await page.setViewportSize({ width: 1024, height: 680 })
// Has to come before the first page is opened, as it applies to loads from then on.
await page.addInitScript(COUNTERS)
const session = await page.context().newCDPSession(page)
await session.send('Page.enable')
await session.send('Page.setBypassCSP', { enabled: true })
const now = await startThreadClock(session)
await page.goto('/')
await signIn('alex@kavrix.test')
await page.waitForURL(/home$/)
const read = await readerOf(page)
const { projects } = await read<ProjectsPage>('projects?limit=100')
const { projectId, collectionId } = projects.find(
  ({ title }) => title === 'Cut the first ten minutes',
)!
/**
 * Read anew on every call, because each save moves the revision on.
 */
const head = () => read<Project>(`projects/${projectId}`)
/**
 * Kept as it was before any measuring, so that every opening starts from the same project and not
 * from the last cuts and drags.
 */
const delivered = await read<EditorDocument>((await head()).document.url)

const button = (name: string) => page.getByRole('button', { name, exact: true })
const toggleTool = (name: string) => page.getByRole('tab', { name }).click()
const nextFrame = () => page.evaluate('new Promise(requestAnimationFrame)')
/**
 * Differences between two readings hold only within one page load.
 */
const counts = () => page.evaluate<{ frames: number; sessions: number; spinners: number }>('counts')
const sentences = page.getByRole('list', { name: 'Every sentence you said' }).getByRole('listitem')
const seekBar = page.getByRole('slider', { name: 'Go to this point' })
/**
 * Call this before the action that saves, or the response may have passed already.
 */
const committed = () => page.waitForResponse(/\/commit$/)

async function millisecondsOf(work: () => Promise<unknown>): Promise<number> {
  const start = await now()
  await work()
  // Waiting for a frame counts the page's drawing in, not just the handling of the input.
  await nextFrame()
  return (await now()) - start
}

/** The sample clip as a cut of a source so long, its document holding so many seconds of words. */
async function openClip(sourceSeconds: number, ownSeconds: number): Promise<void> {
  await page.goto('/projects')
  // Takes away the answers of the opening before, whose words and faces were of another length.
  await page.unrouteAll()
  const headers = { 'access-control-allow-origin': '*' }
  const answer = (file: RegExp, json: object) =>
    page.route(file, (route) => route.fulfill({ headers, json }))
  // The source's words and faces are answered here, while the clip's own captions are saved into
  // its document below. That way the two lengths can differ.
  await answer(/words\.json/, { words: wordsOf(sourceSeconds) })
  await answer(/detections\.json/, detectionsOf(sourceSeconds))
  const { project } = delivered
  const captions = project.captions!
  const own = wordsOf(ownSeconds).map(({ text, start, end }) => ({
    text,
    startTicks: secondsToTicks(start / 1000),
    endTicks: secondsToTicks(end / 1000),
  }))
  const transcripts = { [Object.keys(captions.transcripts)[0]!]: own }
  await reviseProject(page, read, await head(), () => ({
    project: { ...project, captions: { ...captions, transcripts } },
  }))
  await page.goto(`/collection/${collectionId}?clip=${projectId}`)
  // The length in the seek bar is no longer 0 once the clip has loaded.
  await seekBar.and(page.locator(':not([aria-valuemax="0"])')).waitFor()
  await page.getByRole('tab', { name: 'Captions' }).waitFor()
}

/** Moves the first crop to and fro, and gives the milliseconds of one move. */
async function dragCrop(moves: number, direction = 1): Promise<number> {
  const box = (await page.getByRole('group', { name: 'Box 1' }).boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  // Only the moves are timed; pressing, letting go and saving stay outside.
  const milliseconds = await millisecondsOf(async () => {
    for (let move = 0; move < moves; move++) {
      // The distance goes 4, 6, 8, 10, 12 pixels and then back to 4, so every move changes
      // something.
      await page.mouse.move(x + direction * (4 + (move % 5) * 2), y)
      await nextFrame()
    }
  })
  // Listens before the button is let go, as that is what saves.
  await Promise.all([committed(), page.mouse.up()])
  return milliseconds / moves
}

async function measureDrag(seconds: number): Promise<number> {
  await openClip(seconds, seconds)
  await toggleTool('Framing')
  // A short drag first, whose time is not counted.
  await dragCrop(3)
  return dragCrop(20)
}

async function measureSentences(seconds: number) {
  // The clip stays at 18 seconds, or 50 words, so what differs between two measurements is the
  // length of the source.
  await openClip(seconds, 18)
  const opening = await millisecondsOf(async () => {
    await toggleTool('Adjust')
    await sentences.first().waitFor()
  })
  const rows = await sentences.count()
  const saved = committed()
  // Takes the second of the ticked sentences.
  const tick = sentences.getByRole('checkbox', { name: 'Cut', checked: true }).nth(1)
  // Sends the event straight to the box, so that moving a mouse there is not part of the time.
  const cutting = await millisecondsOf(() => tick.dispatchEvent('click'))
  await saved
  const listed = await page.getByRole('tab', { name: /^All/ }).innerText()
  return { opening, cutting, rows, listed }
}

async function framesPlayed(): Promise<number> {
  // Plays from near the start each time, so that the compared stretches are the same.
  await seekBar.click({ position: { x: 1, y: 10 } })
  await button('Play').click()
  const before = await counts()
  await page.waitForTimeout(PLAYED_MS)
  const { frames } = await counts()
  await button('Pause').click()
  return frames - before.frames
}

async function measurePlaying(): Promise<void> {
  await openClip(7200, 18)
  for (const [tool, aim] of Object.entries({ Framing: 0.7, Adjust: 0.9 })) {
    const before = await framesPlayed()
    await toggleTool(tool)
    const frames = await framesPlayed()
    await toggleTool(tool)
    // Measured before and after the tool was open, so that a slow drift evens out: 290 and 310
    // frames give 300 to compare with.
    const without = (before + (await framesPlayed())) / 2
    report(`frames with ${tool} against without`, `at least ${aim}`, frames, without)
  }
}

/**
 * Works on the clip that the playing measurement has left open. One drag comes before the first
 * count, so that what it sets up is not counted; then ten drags of ten moves go left and right in
 * turn.
 */
async function measureSaves(): Promise<void> {
  await toggleTool('Framing')
  await dragCrop(1)
  const [before, { headRevision }] = [await counts(), await head()]
  // At the picture's edge a crop would stop, and there would be nothing to save.
  for (let drag = 0; drag < 10; drag++) await dragCrop(10, drag % 2 ? 1 : -1)
  const { sessions, spinners } = await counts()
  const saves = (await head()).headRevision - headRevision
  console.log(
    `100 changes in ${saves} saves (aim none of either): ${sessions - before.sessions} more ` +
      `engine sessions than the first ${before.sessions}, ${spinners - before.spinners} spinners`,
  )
}

async function compareDrags(): Promise<void> {
  const short = await measureDrag(72)
  report('ms for a crop’s move, 20,000 words against 200', '2', await measureDrag(7200), short)
}

async function compareSentences(): Promise<void> {
  // One after the other, since both use the same page.
  const [short, long] = [await measureSentences(600), await measureSentences(7200)]
  console.log(`Sentences listed: ${long.listed} against ${short.listed}`)
  report('ms to open Adjust, two hours against ten minutes', '3', long.opening, short.opening)
  report('ms to cut a sentence', '3', long.cutting, short.cutting)
  report('mounted rows', '1.2', long.rows, short.rows)
}

/**
 * Without any names all measurements run.
 */
const isWanted = (name: string) => process.argv.length <= 2 || process.argv.includes(name)

try {
  if (isWanted('drag')) await compareDrags()
  if (isWanted('sentences')) await compareSentences()
  if (isWanted('player')) {
    await measurePlaying()
    await measureSaves()
  }
} finally {
  // Also reached when a measurement fails.
  await close()
}
