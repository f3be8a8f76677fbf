import { QueryClient } from '@tanstack/react-query'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { dismissClosableToasts, Toaster } from '../../design-system/index.ts'
import type { Domain } from '../../foundation/api/index.ts'
import { takeChosenLocale } from '../../foundation/locale/index.ts'
import { mount } from '../../testing/mount.tsx'
import type { RunJob } from './job.ts'
import { handOverOrders } from './kept-orders.ts'
import { type PostOrder, resumePosts, runPost } from './post-job.ts'

const ORDER: PostOrder = {
  name: 'Walk · Instagram Reel',
  projectId: 'clip',
  revision: async () => 3,
  fps: 30,
  platform: 'instagramReel',
  isYoutubeShort: false,
  values: { description: 'By the sea' },
}

const isSignedIn = { current: true }

const left = () =>
  Object.entries<string>(localStorage).filter(([key]) => key.includes('posts:koala'))

/** A service that has rendered the video once `isReady`, and a page that works with it. */
function createPage() {
  const posted: object[] = []
  const service = { isReady: false, hasFailed: false }
  const render = async () => ({
    id: 'film',
    revision: 3,
    status: service.hasFailed ? 'FAILED' : service.isReady ? 'READY' : 'RENDERING',
    videoUrl: '/film.mp4',
  })
  const domain = {
    getProjectRendersContext: () => ({ request: render, get: render }),
    getSocialsContext: () => ({ publishRender: async (post: object) => (posted.push(post), []) }),
  } as unknown as Domain
  const life = new AbortController()
  const run: RunJob = (job) =>
    job({
      userId: 'koala',
      domain,
      cache: new QueryClient(),
      downloadFile: async () => {},
      isDesktopApp: true,
      signal: life.signal,
      mayUseCopies: async () => true,
      sendUsedFiles: async () => undefined,
    })
  return { posted, service, run, end: () => life.abort() }
}

/** The page ends in the middle of it. */
async function leavePost(values: PostOrder['values'], beforeItEnds = () => {}): Promise<void> {
  const { run, end } = createPage()
  const post = run((context) => runPost({ ...ORDER, values }, context, () => {}))
  await expect.poll(left).toHaveLength(1)
  const stored = left()
  beforeItEnds()
  end()
  await post
  await expect.poll(left).toEqual([])
  stored.forEach(([key, order]) => localStorage.setItem(key, order))
}

function restartPage(): void {
  handOverOrders()
  const location = { href: 'https://kavrix.test/?language=fr' } as Location
  takeChosenLocale({
    location,
    history: { state: null, replaceState: () => {} } as unknown as History,
  })
}

beforeEach(() => mount(<Toaster duration={Infinity} />))
afterEach(dismissClosableToasts)

test('a post that its page did not send waits on disk for a word, and then goes out as it was written', async () => {
  // Asked whether to leave for another language, somebody stayed.
  await leavePost(ORDER.values, handOverOrders)
  const { posted, service, run } = createPage()
  service.isReady = true
  const offer = page.getByText(/Walk · Instagram Reel/)
  await resumePosts(run, 'panda', isSignedIn)
  await resumePosts(run, 'koala', isSignedIn)
  await expect.element(offer).toBeVisible()
  dismissClosableToasts()
  isSignedIn.current = false
  await expect.element(offer).not.toBeInTheDocument()
  isSignedIn.current = true
  await resumePosts(run, 'koala', isSignedIn)
  await expect.element(offer).toBeVisible()
  expect([posted.length, left().length]).toEqual([0, 1])
  await page.getByRole('button', { name: 'Post it now' }).click()
  await expect.element(page.getByText('Walk · Instagram Reel', { exact: true })).toBeVisible()
  expect(posted).toMatchObject([{ renderId: 'film', instagramReelData: { caption: 'By the sea' } }])
  await expect.poll(left).toEqual([])
})

test.each([
  ['planned for later', '2126-03-01T12:00:00.000Z', () => {}, /is planned for Mar 1, 2126/],
  ['left for another language', undefined, restartPage, /goes out as soon as it's ready/],
])('a post that was %s goes on by itself', async (_, scheduledDate, beforeItEnds, notice) => {
  await leavePost({ ...ORDER.values, scheduledDate }, beforeItEnds)
  const { posted, service, run } = createPage()
  await resumePosts(run, 'koala', isSignedIn)
  await expect.element(page.getByText(notice)).toBeVisible()
  expect(left()).toHaveLength(1)
  service.isReady = true
  await expect.poll(() => posted, { timeout: 60_000 }).toHaveLength(1)
  expect(posted).toEqual([
    expect.objectContaining(scheduledDate ? { scheduleAt: scheduledDate } : { renderId: 'film' }),
  ])
  await expect.element(page.getByText(notice)).not.toBeInTheDocument()
  await expect.poll(left).toEqual([])
})

test('a planned post that fails after a crash can be tried again for its time', async () => {
  const scheduledDate = '2126-03-01T12:00:00.000Z'
  await leavePost({ ...ORDER.values, scheduledDate })
  const { posted, service, run } = createPage()
  service.hasFailed = true
  await resumePosts(run, 'koala', isSignedIn)
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect.element(retry, { timeout: 60_000 }).toBeVisible()
  expect(posted).toEqual([])
  Object.assign(service, { hasFailed: false, isReady: true })
  await retry.click()
  await expect
    .poll(() => posted, { timeout: 60_000 })
    .toMatchObject([{ scheduleAt: scheduledDate }])
})

test('a post whose time has passed says so, and goes out only when it is told to', async () => {
  await leavePost({ ...ORDER.values, scheduledDate: '2026-03-01T12:00:00Z' })
  const { posted, service, run } = createPage()
  service.isReady = true
  await resumePosts(run, 'koala', isSignedIn)
  await expect.element(page.getByText(/was planned for Mar 1, 2026/)).toBeVisible()
  expect(posted).toEqual([])
  await page.getByRole('button', { name: 'Post it now' }).click()
  await expect.poll(() => posted).toHaveLength(1)
  expect(posted[0]).not.toHaveProperty('scheduleAt')
})
