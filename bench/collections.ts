/**
 * Whether a collection's page is as quick with 200 results as with four, shows a clip as soon as a
 * bare player does, keeps nothing of the clips it has shown, and downloads at the speed of the byte
 * channel. Run with `node bench/collections.ts`; `--quick` only shows that it works.
 */
import { once } from 'node:events'
import { stat } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'

import type { Conversation, Project, ProjectsPage } from '@kavrix/service-records'

import { openKavrix } from '../e2e/open-kavrix.ts'
import { readerOf } from '../e2e/service-reader.ts'
import { startThreadClock } from './editor/timeline-work.ts'
import { medianOfRuns, report } from './report.ts'

const MIB = 2 ** 20
const isQuick = process.argv.includes('--quick')
/**
 * Must be at least 2, because measureStepping spends one round on its baseline and the other
 * ROUNDS - 1 on the reading it compares with it.
 */
const ROUNDS = isQuick ? 2 : 10
const STEPPED_CLIPS = isQuick ? 3 : 10
const REPEATS = isQuick ? 3 : 7
const DOWNLOAD_MIB = isQuick ? 40 : 200

/**
 * Runs before the page's own scripts on each load. The click listener is a capturing one, so it
 * stamps the click and clears pictureAt before the page's own handlers on its elements act. `||=`
 * then keeps only the first picture after that click, and canvases outside the document don't
 * count. Contexts are held through WeakRef, since a strong reference here would itself keep alive
 * what the bench looks for.
 */
const WATCHERS = `{
  window.seen = { clickedAt: 0, pictureAt: 0, contexts: [] }
  addEventListener('click', () => Object.assign(seen, { clickedAt: performance.now(), pictureAt: 0 }), true)
  const shower = ImageBitmapRenderingContext.prototype
  const { transferFromImageBitmap } = shower
  shower.transferFromImageBitmap = function (bitmap) {
    if (bitmap && this.canvas.isConnected) seen.pictureAt ||= performance.now()
    return transferFromImageBitmap.call(this, bitmap)
  }
  for (const { prototype } of [HTMLCanvasElement, OffscreenCanvas]) {
    const { getContext } = prototype
    prototype.getContext = function (kind, options) {
      const context = getContext.call(this, kind, options)
      if (context && kind.startsWith('webgl')) seen.contexts.push(new WeakRef(context))
      return context
    }
  }
}`

/**
 * getContext returns the same context when asked again, so the list can name one context several
 * times, and the Set counts it once. Collected and lost contexts are left out.
 */
const LIVE_CONTEXTS = `new Set(
  seen.contexts.map((known) => known.deref()).filter((context) => context && !context.isContextLost()),
).size`

/**
 * The reference for measureDownload: the same single MiB goes through the byte channel again and
 * again at growing offsets, each write awaited before the next. With 200 MiB the last piece is
 * written at offset 199 MiB.
 */
const WRITE_FROM_MEMORY = `(async () => {
  const { exportFiles } = kavrixDesktop
  const piece = new Uint8Array(${MIB})
  const start = performance.now()
  const { file } = await exportFiles.createInDownloads('From memory.mp4')
  for (let index = 0; index < ${DOWNLOAD_MIB}; index++) await exportFiles.write(file.id, piece, index * ${MIB})
  await exportFiles.close(file.id)
  return performance.now() - start
})()`

await using kavrix = await openKavrix()
await kavrix.signIn('alex@kavrix.test')
const { page } = kavrix
page.setDefaultTimeout(180_000)
// Takes effect with the next load, so `seen` is there for pages that openCollectionOf and visit
// load from here on.
await page.addInitScript(WATCHERS)
const session = await page.context().newCDPSession(page)
// The page's policy would refuse both the waits written as text and the server of the download.
await session.send('Page.enable')
await session.send('Page.setBypassCSP', { enabled: true })
const now = await startThreadClock(session)
const read = await readerOf(page)
const { projects } = await read<ProjectsPage>('projects?limit=100')
const clips = projects.filter(({ type, originRunId }) => type === 'CLIP' && originRunId)
const { collectionId } = clips[0]!
/**
 * Needs at least three clips: the first is on the stage, and millisecondsToPicture alternates
 * between the second and the third.
 */
const ownClips = clips.filter((clip) => clip.collectionId === collectionId)

const button = (name: string) => page.getByRole('button', { name, exact: true })
const rows = page.getByRole('navigation', { name: 'Results' }).getByRole('listitem')
const visit = (path: string) => page.goto(new URL(path, page.url()).href)
/**
 * The promise hands its resolve function to requestAnimationFrame, and evaluate waits until that
 * frame calls it.
 */
const nextFrame = () => page.evaluate('new Promise(requestAnimationFrame)')
/**
 * pictureAt is 0 after a load and after each click, so call this after the action whose picture is
 * wanted. Before it, the wait would end at once on the former picture.
 */
const picture = () => page.waitForFunction('seen.pictureAt')
const answer = (address: RegExp, json: object) =>
  page.route(address, (route) =>
    route.fulfill({ json, headers: { 'access-control-allow-origin': '*' } }),
  )

/**
 * The frame is part of the time, so that work which the page puts off until its next frame is
 * counted and not only the handler.
 */
async function millisecondsOf(work: () => Promise<unknown>): Promise<number> {
  const start = await now()
  await work()
  await nextFrame()
  return (await now()) - start
}

/** Counts the bytes of array buffers too. */
async function heapMib(): Promise<number> {
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage')
  return (usedSize + backingStorageSize) / MIB
}

/**
 * Drops the answers of the former measurement first, and sets the new one before the visit,
 * because the page asks for its list while it loads. Each project is given this collectionId, so
 * clips of other collections can be listed too, as measureStepping does. It returns with the first
 * row, which may come before the picture.
 */
async function openCollectionOf(listed: readonly Project[]): Promise<void> {
  await page.unrouteAll()
  await answer(/api\/projects\?.*collectionId=/, {
    projects: listed.map((project) => ({ ...project, collectionId })),
    nextCursor: null,
  })
  await visit(`/collection/${collectionId}`)
  await rows.first().waitFor()
}

/**
 * The count includes the one real clip: 200 means that clip and 199 copies, which repeat ownClips
 * in turn under projectIds of their own.
 */
async function measureList(count: number) {
  // The copies rank last, so that the stage shows a clip that the service knows.
  const copies = Array.from({ length: count - 1 }, (_, index) => ({
    ...ownClips[index % ownClips.length]!,
    projectId: `copy-${index}`,
    title: `Copy ${index}`,
    score: 20,
  }))
  await openCollectionOf([ownClips[0]!, ...copies])
  const opening = await medianOfRuns(REPEATS, async () => {
    // Lets the former opening finish outside the timed part. The click on Calendar clears
    // pictureAt, so in later runs this waits for the picture that followed the return.
    await picture()
    await page.getByRole('link', { name: 'Calendar' }).click()
    // Without this, the wait for the first row after going back could be met by the old list.
    await rows.first().waitFor({ state: 'detached' })
    return millisecondsOf(async () => {
      await page.goBack()
      await rows.first().waitFor()
    })
  })
  await picture()
  await button('Search what is said').click()
  // Alternating the two keys puts a letter in and takes it out again, so each press changes the
  // search while its text stays short however many runs there are.
  const typing = await medianOfRuns(REPEATS, (index) =>
    millisecondsOf(() => page.keyboard.press(index % 2 === 0 ? 'c' : 'Backspace')),
  )
  return { opening, typing }
}

async function millisecondsToPicture(): Promise<number> {
  await picture()
  return medianOfRuns(REPEATS, async (index) => {
    // Switching between two clips makes each click ask for one that is not on the stage. Both
    // moments are taken inside the page, so the driver's round trips don't count.
    await rows.getByTitle(ownClips[1 + (index % 2)]!.title, { exact: true }).click()
    await picture()
    return page.evaluate<number>('seen.pictureAt - seen.clickedAt')
  })
}

async function measureFirstPicture(): Promise<void> {
  await openCollectionOf(ownClips)
  const onStage = await millisecondsToPicture()
  // A conversation without a collection shows the same documents in the bare player.
  const { originConversationId: id } = await read<{ originConversationId: string }>(
    `collections/${collectionId}`,
  )
  const conversation = await read<Conversation>(`assistant/conversations/${id}`)
  // The stored conversation is read before this answer takes its place, and is passed on unchanged
  // except for its collections.
  await answer(new RegExp(`conversations/${id}$`), { ...conversation, collections: [] })
  await visit(`/assistant/${id}/results`)
  report('ms from a card to its picture', 1.3, onStage, await millisecondsToPicture())
}

async function measureStepping(): Promise<void> {
  const listed = clips.slice(0, STEPPED_CLIPS)
  await openCollectionOf(listed)
  await picture()
  // One picture is awaited per step, so no clip is skipped by clicking on too early. With ten
  // clips, 1 round is 10 steps and 9 rounds are 90. Garbage is collected before reading, as
  // otherwise the heap and the contexts would include what is merely not yet freed.
  async function afterRounds(rounds: number) {
    for (let step = 0; step < rounds * listed.length; step++) {
      await button('Next result').click()
      await picture()
    }
    await session.send('HeapProfiler.collectGarbage')
    return { heap: await heapMib(), contexts: await page.evaluate<number>(LIVE_CONTEXTS) }
  }
  // The awaits run from left to right, so the first reading is the baseline, taken when each step
  // has been made once.
  const [first, last] = [await afterRounds(1), await afterRounds(ROUNDS - 1)]
  report(`MiB after ${ROUNDS} rounds of ${listed.length} clips`, 1.1, last.heap, first.heap)
  report('live WebGL contexts', 1, last.contexts, first.contexts)
}

async function download(): Promise<number> {
  await page.getByRole('button', { name: /^Options for/ }).click()
  await page.getByRole('menuitem', { name: 'Download' }).click()
  await page.getByText('Video saved in Downloads').waitFor()
  // clickedAt belongs to the latest click, the one on Download, so opening the menu is not
  // counted.
  return page.evaluate<number>('performance.now() - seen.clickedAt')
}

/** Rendering so much would take hours here: the render is a file of zeros from a server of ours. */
async function measureDownload(): Promise<void> {
  const video = Buffer.alloc(DOWNLOAD_MIB * MIB)
  await using server = createServer((_request, response) =>
    response.setHeader('access-control-allow-origin', '*').end(video),
  ).listen(0, '127.0.0.1')
  // The port is chosen by the system and can only be read once the server listens.
  await once(server, 'listening')
  const clip = ownClips[0]!
  await openCollectionOf([clip])
  await answer(/\/renders(\/|$)/, {
    id: 'large',
    status: 'READY',
    revision: clip.headRevision,
    fps: 30,
    videoUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}/video.mp4`,
  })
  await picture()

  // While the driver intercepts requests, every piece that is written passes through it.
  server.once('request', () => void page.unrouteAll())
  await session.send('HeapProfiler.collectGarbage')
  // The first entry is the baseline for the growth printed below.
  const heaps = [await heapMib()]
  // Samples every 200 ms while the download runs, so a shorter peak can fall between two samples.
  const sampling = setInterval(() => void heapMib().then((heap) => heaps.push(heap)), 200)
  // Stops the sampling after a failure too, since a running interval would keep the process from
  // ending.
  const milliseconds = await download().finally(() => clearInterval(sampling))
  const { size } = await stat(join(kavrix.downloadsFolder, `${clip.title}.mp4`))
  console.log(`The heap grew by ${(Math.max(...heaps) - heaps[0]!).toFixed(1)} MiB (aim under 64)`)
  const fromMemory = await page.evaluate<number>(WRITE_FROM_MEMORY)
  report(`ms to download ${size / MIB} MiB`, 1.3, milliseconds, fromMemory)
}

const [few, many] = [await measureList(4), await measureList(200)]
report('ms to open 200 results against 4', 2, many.opening, few.opening)
report('ms for a key in their search', 2, many.typing, few.typing)
await measureFirstPicture()
await measureStepping()
await measureDownload()
