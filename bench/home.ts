/**
 * What Home and the upload queue add to the work that has to be done anyway, in the running
 * application. Run with `node bench/home.ts`, or with `--small` to see quickly that it works.
 */
import { execFile } from 'node:child_process'
import { mkdtempDisposable } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'

import type { UploadsAnswer } from '@kavrix/service-records'

import { openKavrix } from '../e2e/open-kavrix.ts'
import { readerOf } from '../e2e/service-reader.ts'
import { medianOfRuns, report } from './report.ts'

const IS_SMALL = process.argv.includes('--small')
const ROUNDS = IS_SMALL ? 1 : 9
const VIDEO_SECONDS = IS_SMALL ? 2 : 20
const MIB = 2 ** 20
const UPLOAD_BYTES = (IS_SMALL ? 128 : 1024) * MIB
/**
 * Matches the names of scripts that opening Home should not need. The lookahead lets
 * record-chat-address through, as the one script of that group that is not reported.
 */
const ON_DEMAND =
  /engine|local-poster|import-(video|sheet)-dialog|videos-dialog|record-chat-(?!address)/

/** `when` answers the time of the first frame that shows what `isShown` asks for. */
const CLOCK = `window.when = (isShown) => new Promise((resolve) => requestAnimationFrame(function look() {
  if (isShown()) setTimeout(() => resolve(performance.now()))
  else requestAnimationFrame(look)
}))
window.opened = when(() => document.querySelector('main h1'))
window.takeChosen = () => {
  const input = document.getElementById('chosen')
  input.remove()
  return [...input.files]
}
window.drop = (files) => {
  const dataTransfer = new DataTransfer()
  for (const file of files) dataTransfer.items.add(file)
  document.querySelector('textarea').dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
}
window.isPrepared = () => document.querySelector('form [role=group]') && !document.querySelector('form [role=progressbar]')`

// The folder is removed when the module ends, also after an error. What is declared later is
// disposed of first, so the application closes before its files disappear.
await using folder = await mkdtempDisposable(join(tmpdir(), 'kavrix-bench-'))
let fileCount = 0

/** No two are alike, since library and service do nothing twice for the same bytes. */
async function newFile(extension: string, source: string, ...options: string[]): Promise<string> {
  // The path is new for each file and is also written into its title, so that two files with equal
  // pictures or sound still differ in their bytes.
  const path = join(folder.path, `${++fileCount}${extension}`)
  const input = ['-v', 'error', '-f', 'lavfi', '-i', source]
  await promisify(execFile)('ffmpeg', [...input, ...options, '-metadata', `title=${path}`, path])
  return path
}

const newVideo = () =>
  newFile('.mp4', `testsrc2=s=1920x1080:r=30:d=${VIDEO_SECONDS}`, '-preset', 'ultrafast')

/** Sound is uploaded as it is, so its size can be chosen; a video's light copy has its own. */
const newSound = (bytes: number) => newFile('.wav', 'anullsrc=r=192000', '-fs', String(bytes))

await using kavrix = await openKavrix()
await kavrix.signIn('alex@kavrix.test')
const { page } = kavrix
page.setDefaultTimeout(300_000)
// An init script runs in each new document before the page's own scripts, so the clock is already
// watching for the heading when the application starts.
await page.addInitScript(CLOCK)
// Leaving a chat would ask first.
await page.addInitScript(
  `addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), true)`,
)
const read = await readerOf(page)
const session = await page.context().newCDPSession(page)

async function open(path: string): Promise<number> {
  await page.goto(new URL(path, page.url()).href)
  // Evaluating the promise waits for it. Its value is counted from the start of the new document's
  // navigation, so it is the opening time without any subtraction.
  return page.evaluate<number>('opened')
}

async function measureOpening(): Promise<void> {
  // The projects page is measured before the request listener is added, which keeps its scripts
  // out of Home's list.
  const projects = await medianOfRuns(ROUNDS, () => open('/projects'))
  // A set, because each round loads the same scripts again.
  const scripts = new Set<string>()
  page.on('request', (request) => {
    if (request.resourceType() === 'script') scripts.add(request.url().split('/').at(-1)!)
  })
  const home = await medianOfRuns(ROUNDS, () => open('/home'))
  report('ms for opening Home, against the projects page', 1.3, home, projects)
  const early = [...scripts].filter((name) => ON_DEMAND.test(name))
  console.log(`Of its ${scripts.size} scripts, needed only later: ${early.join(', ') || 'none'}`)
}

async function measureDrop(): Promise<void> {
  type Times = [first: number, second: number]
  await kavrix.chooseFiles([await newVideo()])
  // The baseline calls the bridge directly, without any interface. Both times run from the same
  // start, so the second includes registering: 300 ms and then 700 ms of copying answer 300 and
  // 1,000.
  const [registered, copied] = await page.evaluate<Times>(`(async () => {
    const start = performance.now()
    const [{ hash }] = await kavrixDesktop.media.register(takeChosen())
    const registered = performance.now() - start
    await kavrixDesktop.media.uploadSource(hash)
    return [registered, performance.now() - start]
  })()`)
  // A second video is needed, since the first is already registered and would make the drop look
  // too fast.
  await kavrix.chooseFiles([await newVideo()])
  // Both waits begin together, so the poster is seen when it appears, even if the prepared copy
  // should come first.
  const [poster, prepared] = await page.evaluate<Times>(`(async () => {
    const start = performance.now()
    drop(takeChosen())
    const times = await Promise.all([when(() => document.querySelector('form img')), when(isPrepared)])
    return times.map((time) => time - start)
  })()`)
  report('ms for a drop to its poster, against registering', 'plus 1,000 ms', poster, registered)
  report('ms for a drop to its prepared copy, against the bridge alone', 1.3, prepared, copied)
}

/**
 * Starts a conversation of its own for each measurement and leaves it with the files attached and
 * prepared, ready to send.
 */
async function stageInNewConversation(paths: string[]): Promise<void> {
  const { conversationId } = await read<{ conversationId: string }>('assistant/conversations', {
    method: 'POST',
    body: {},
  })
  await page.goto(new URL(`/assistant/${conversationId}`, page.url()).href)
  await page.getByRole('button', { name: 'Add', exact: true }).waitFor()
  const expression = `document.querySelector('form input[type=file]')`
  // The DevTools protocol sets files by their paths, so that a gigabyte need not pass through the
  // test connection. It wants a handle to the input, which this evaluation provides.
  const { result } = await session.send('Runtime.evaluate', { expression })
  await session.send('DOM.setFileInputFiles', { files: paths, objectId: result.objectId })
  await page.evaluate('when(isPrepared)')
}

/**
 * The least that an upload can cost: read the file into a blob, read it through once, open an
 * upload and send everything in one PUT. Making the file, registering it and asking the service
 * for the upload happen before the clock starts.
 */
async function plainUpload(): Promise<number> {
  await kavrix.chooseFiles([await newSound(UPLOAD_BYTES)])
  const { url, sizeBytes } = await page.evaluate<{ url: string; sizeBytes: number }>(
    'kavrixDesktop.media.register(takeChosen()).then(([media]) => media)',
  )
  const file = { fileName: 'plain.wav', contentType: 'audio/wav', contentHash: 'plain', sizeBytes }
  const { files } = await read<UploadsAnswer>('media/uploads', {
    method: 'POST',
    body: { files: [file] },
  })
  // Two different addresses meet in this script. The one filled into the first fetch is the local
  // media file's; the variable of the same name inside is the upload's, from the JSON argument at
  // the end. The range is inclusive, so 1,000 bytes are sent as 0-999/1000.
  return page.evaluate<number>(`(async ({ url, method, headers }) => {
    const start = performance.now()
    const body = await (await fetch('${url}')).blob()
    await body.stream().pipeTo(new WritableStream())
    const opened = await fetch(url, { method, headers })
    const range = { 'content-range': 'bytes 0-${sizeBytes - 1}/${sizeBytes}' }
    const stored = await fetch(new URL(opened.headers.get('location'), url), { method: 'PUT', headers: range, body })
    if (!stored.ok) throw new Error('The storage answered ' + stored.status)
    return performance.now() - start
  })(${JSON.stringify(files[0]!.upload)})`)
}

async function heapBytes(): Promise<number> {
  // Buffers lie outside the JavaScript heap, so a file held in one would not show in usedSize
  // alone.
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage')
  return usedSize + backingStorageSize
}

async function measureUpload(): Promise<void> {
  const plain = await plainUpload()
  await stageInNewConversation([await newSound(UPLOAD_BYTES)])
  // The first reading is taken before sending starts and is what the growth is measured from.
  const heaps = [await heapBytes()]
  const sampling = setInterval(() => void heapBytes().then((bytes) => heaps.push(bytes)), 200)
  await page.locator('textarea').focus()
  const start = performance.now()
  // The wait is set up before the key is pressed, so that a quick request cannot slip past it.
  await Promise.all([page.waitForRequest('**/upload-completed'), page.keyboard.press('Enter')])
  const time = performance.now() - start
  clearInterval(sampling)
  report(
    `ms for sending ${UPLOAD_BYTES / MIB} MiB, against a blob, a read and a PUT`,
    1.5,
    time,
    plain,
  )
  // The first reading is among those compared, so the growth cannot come out below 0.
  const growth = (Math.max(...heaps) - heaps[0]!) / MIB
  console.log(`Meanwhile the page's heap grew by ${growth.toFixed(0)} MiB at most (aim under 64)`)
}

async function keyToPaint(): Promise<number> {
  // The promise is kept on the window and voided, so that this call returns before the key is
  // pressed. The event's timestamp and the time of the frame share one clock, and their difference
  // includes any wait for a busy main thread.
  await page.evaluate(`void (window.painted = new Promise((resolve) =>
    addEventListener('keydown', ({ timeStamp }) => when(() => true).then((time) => resolve(time - timeStamp)), { once: true })))`)
  await page.keyboard.press('a')
  return page.evaluate<number>('painted')
}

async function measureTyping(): Promise<void> {
  // Three separate files, made as new ones so that none is skipped as already uploaded.
  await stageInNewConversation(await Promise.all([1, 2, 3].map(() => newSound(32 * MIB))))
  await page.locator('textarea').focus()
  // The idle figure is taken on the same page with the files already attached, so that only the
  // transfers differ later.
  const idle = await medianOfRuns(41, keyToPaint)
  await session.send('Network.enable')
  // Slowing uploads to 2 MiB a second makes the 96 MiB take at least 48 seconds, which leaves time
  // for the 41 keys. A throughput of -1 sets no limit.
  await session.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: 2 * MIB,
  })
  const transfers = new Set<string>()
  // Adding to the set gives back the set, so this holds once a third distinct address receives a
  // PUT. Further requests to the same address do not count.
  const started = page.waitForRequest(
    (request) => request.method() === 'PUT' && transfers.add(request.url()).size === 3,
  )
  await Promise.all([started, page.keyboard.press('Enter')])
  const busy = await medianOfRuns(41, keyToPaint)
  report('ms for a key to its paint during three uploads, against none', 1.5, busy, idle)
}

// They run one after another because they share one page. Typing comes last, as it leaves the
// network slowed down.
await measureOpening()
await measureDrop()
await measureUpload()
await measureTyping()
