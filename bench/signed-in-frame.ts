/**
 * Whether the signed-in frame keeps up with a large library: the most that the page's main thread
 * works for one frame while a sidebar of 2,000 projects scrolls and its folders open and close, and
 * while the search palette narrows 5,000 projects down letter by letter. It is the thread's own time,
 * which other programs on the machine hardly lengthen. Run with `node bench/signed-in-frame.ts`.
 */
import type { Page } from 'playwright-core'

import { startPageWithService } from '../app/scripts/testing/page-with-service.ts'

const FRAME_AIM_MS = 33
const FAST_TYPING_MS = 80
const PAUSE_US = 500
const TIMELINE = 'disabled-by-default-devtools.timeline'
const FOLDER_ID = 'folder-1'
const WORDS = ['River', 'Studio', 'Night', 'Market', 'Harbour', 'Episode', 'Garden', 'Summit']

function collectionAnswer(count: number, search: string): object {
  const collections = Array.from({ length: count }, (_, index) => ({
    collectionId: `collection-${index}`,
    title: `${WORDS[index % WORDS.length]} walk, part ${index}`,
    folderId: index % 4 === 0 ? FOLDER_ID : null,
    projectCount: 3,
    status: 'COMPLETE',
    createdAt: new Date(Date.now() - (index + 1) * 3_600_000).toISOString(),
    updatedAt: new Date(Date.now() - (index + 1) * 3_600_000).toISOString(),
    posterUrl: null,
    deliveredOutputs: 3,
    expectedOutputs: 3,
    activeRunId: null,
    originConversationId: null,
    originRunId: null,
  }))
  const found = collections.filter(({ title }) => title.toLowerCase().includes(search))
  return { collections: search ? found.slice(0, 12) : found, nextCursor: null }
}

const folderAnswer = {
  folders: [
    { folderId: FOLDER_ID, name: 'Walks', collectionCount: 500, createdAt: '', updatedAt: '' },
  ],
}

/** Every collection arrives on the first page, as if the person had scrolled through them all. */
async function fillLibrary(page: Page, count: number): Promise<void> {
  const answerWith = (path: string, answerOf: (url: URL) => object) =>
    page.route(
      (url) => url.pathname === `/api/${path}`,
      async (route) => {
        const request = route.request()
        if (request.method() !== 'GET') return route.fallback()
        return route.fulfill({
          headers: {
            'access-control-allow-origin': new URL(page.url()).origin,
            'access-control-allow-credentials': 'true',
          },
          json: answerOf(new URL(request.url())),
        })
      },
    )
  await page.unrouteAll()
  await answerWith('collections', (url) =>
    collectionAnswer(count, url.searchParams.get('search')?.toLowerCase() ?? ''),
  )
  await answerWith('folders', () => folderAnswer)
}

type TraceEvent = {
  name: string
  pid: number
  tid: number
  ts: number
  dur?: number
  tdur?: number
}

/** The longest that the page's main thread works for one frame, in its own milliseconds. */
async function busiestFrame(page: Page, act: () => Promise<void>): Promise<number> {
  const session = await page.context().newCDPSession(page)
  const events: TraceEvent[] = []
  session.on('Tracing.dataCollected', ({ value }) =>
    events.push(...(value as object[] as TraceEvent[])),
  )
  await session.send('Tracing.start', {
    transferMode: 'ReportEvents',
    traceConfig: { includedCategories: [TIMELINE, `${TIMELINE}.frame`] },
  })
  await act()
  const ended = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve))
  await session.send('Tracing.end')
  await ended
  await session.detach()

  const frame = events.find(({ name }) => name === 'BeginMainThreadFrame')!
  const ownEvents = events
    .filter(({ pid, tid }) => pid === frame.pid && tid === frame.tid)
    .sort((a, b) => a.ts - b.ts)
  let busiest = 0
  let worked = 0
  let endedAt = 0
  let hasDrawn = false
  for (const { name, ts, dur = 0, tdur = 0 } of ownEvents) {
    // A frame is drawn within a task, so its work ends with that task.
    if (name === 'BeginMainThreadFrame') hasDrawn = true
    if (name !== 'RunTask') continue
    if (hasDrawn || ts - endedAt > PAUSE_US) worked = 0
    hasDrawn = false
    worked += tdur / 1000
    busiest = Math.max(busiest, worked)
    endedAt = ts + dur
  }
  return busiest
}

/** Does something once for every other frame. */
async function forEachStep(page: Page, count: number, act: (step: number) => Promise<void>) {
  for (let step = 0; step < count; step += 1) {
    await act(step)
    await page.evaluate('new Promise((shown) => requestAnimationFrame(shown))')
  }
}

function report(what: string, milliseconds: number): void {
  const share = Math.round((milliseconds / FRAME_AIM_MS) * 100)
  console.log(`${String(share).padStart(5)}% of a frame's ${FRAME_AIM_MS} ms  ${what}`)
}

const { page, signIn, close } = await startPageWithService()
await fillLibrary(page, 2000)
await page.goto('/')
await signIn('koala@kavrix.test')
const firstProject = page.getByRole('link', { name: /part 1$/ })
await firstProject.waitFor()

report('a page at rest', await busiestFrame(page, () => forEachStep(page, 20, async () => {})))

await firstProject.hover()
const scroll = (step: number) => page.mouse.wheel(0, step < 60 ? 250 : -750)
report(
  'scrolling through 2,000 projects',
  await busiestFrame(page, () => forEachStep(page, 80, scroll)),
)

// By key: the tool that clicks searches the page first, in the same thread.
await page.getByRole('button', { name: 'Walks' }).focus()
const toggle = () => page.keyboard.press('Enter')
report(
  'opening and closing a folder of 500',
  await busiestFrame(page, () => forEachStep(page, 6, toggle)),
)

await fillLibrary(page, 5000)
await page.reload()
await firstProject.waitFor()
// The palette asks for the list again when it opens; only typing is measured.
const listAnswer = page.waitForResponse((response) => response.url().includes('/api/collections'))
await page.keyboard.press('Control+k')
await (await listAnswer).finished()
await page.waitForTimeout(1000)
const letters = [...'harbour walk, part 44']
const search = (step: number) => page.keyboard.type(letters[step]!, { delay: FAST_TYPING_MS })
report(
  'a letter of a search among 5,000 projects',
  await busiestFrame(page, () => forEachStep(page, letters.length, search)),
)

await close()
