/**
 * How long a burst of 1,000 live events keeps the page from drawing, with 500 cached queries.
 * Run with `node bench/live-events.ts`.
 */
import { join } from 'node:path'

import { QueryClient } from '@tanstack/react-query'
import { runnerImport } from 'vite'

/**
 * The fields beside version differ by type of event. Version itself doubles as the position in the
 * burst, from 1 to EVENTS.
 */
type AnyEvent = { type: string; data: { version: number; [field: string]: unknown } }

type LiveEvents = {
  applyUserEvent: (cache: QueryClient, versions: Map<string, number>, event: AnyEvent) => void
  createSlicedQueue: (handle: (event: AnyEvent) => void) => { push: (event: AnyEvent) => void }
}

/**
 * The last event of the burst carries this number as its version, and the applier knows the end of
 * the burst by it.
 */
const EVENTS = 1000
const FRAME_AIM_MS = 50

const folder = join(import.meta.dirname, '../app/renderer/foundation/live-events/index.ts')
const { module } = await runnerImport<LiveEvents>(folder, { logLevel: 'error' })

/**
 * 250 media, 50 library pages, 100 runs and 100 projects make 500 queries. The pages overlap: each
 * begins three media after the one before and holds 100, so m99 lies in pages p0 to p33 and an
 * update to it concerns 34 lists besides its own query.
 */
function filledCache(): QueryClient {
  const cache = new QueryClient({ defaultOptions: { queries: { staleTime: Infinity } } })
  const media = Array.from({ length: 250 }, (_, index) => ({ mediaId: `m${index}`, name: 'film' }))
  for (const record of media) cache.setQueryData(['media', record.mediaId], record)
  for (let index = 0; index < 50; index += 1) {
    const pages = [{ media: media.slice(index * 3, index * 3 + 100), nextCursor: null }]
    cache.setQueryData(['media', 'library', `p${index}`, 'VIDEO', ''], {
      pages,
      pageParams: [null],
    })
  }
  for (let index = 0; index < 100; index += 1) {
    cache.setQueryData(['agentruns', `r${index}`], { runId: `r${index}`, projectIds: [] })
    cache.setQueryData(['projects', 'editor', `p${index}`], { id: `p${index}` })
  }
  return cache
}

/**
 * The kinds take turns, 250 events of each. Version 5 gives 5 % 4 = 1, a run.updated for r5;
 * version 1000 gives a media.updated for m0. Ids come round again with higher versions.
 */
function eventOf(version: number): AnyEvent {
  const media = { mediaId: `m${version % 250}`, status: 'READY', playable: true }
  const kinds: AnyEvent[] = [
    { type: 'media.updated', data: { ...media, name: `film ${version}`, version } },
    { type: 'run.updated', data: { runId: `r${version % 100}`, status: 'RUNNING', version } },
    { type: 'project.updated', data: { projectId: `p${version % 100}`, headRevision: 1, version } },
    { type: 'credits.changed', data: { balance: version, held: 0, version } },
  ]
  return kinds[version % kinds.length]!
}

/** The longest time in which nothing else had its turn. */
async function longestBlock(sendBurst: (done: () => void) => void): Promise<number> {
  let last = performance.now()
  let longest = 0
  let isDone = false
  // The gap between two looks is the time in which the event loop was held up. Each look books the
  // next one with setImmediate, so work that yields lets it run in between.
  const look = () => {
    longest = Math.max(longest, performance.now() - last)
    last = performance.now()
    if (!isDone) setImmediate(look)
  }
  setImmediate(look)
  await new Promise<void>((resolve) => sendBurst(resolve))
  isDone = true
  // A burst handled in one go leaves the booked look no turn before the promise resolves. This
  // last call by hand takes in that whole stretch; without it the longest block would come out as
  // 0.
  look()
  return longest
}

/**
 * Each run gets its own cache and version map, so the second does not meet versions that the first
 * has noted.
 */
function applier(done: () => void): (event: AnyEvent) => void {
  const cache = filledCache()
  const versions = new Map<string, number>()
  return (event) => {
    module.applyUserEvent(cache, versions, event)
    if (event.data.version === EVENTS) done()
  }
}

const burst = Array.from({ length: EVENTS }, (_, index) => eventOf(index + 1))
const atOnce = await longestBlock((done) => burst.forEach(applier(done)))
/**
 * The method is handed over without its queue, so push must work without this.
 */
const sliced = await longestBlock((done) =>
  burst.forEach(module.createSlicedQueue(applier(done)).push),
)
console.log(
  `In slices the longest block is ${Math.round((sliced / FRAME_AIM_MS) * 100)}% of the aim`,
)
console.log(`and ${(atOnce / sliced).toFixed(0)} times shorter than at once`)
