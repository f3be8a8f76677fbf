import { QueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'

import {
  announceArrival,
  ArrivalError,
  whenAllArrived,
} from '../../features/clip-arrivals/index.ts'
import { ApiError, type Domain } from '../../foundation/api/index.ts'
import { renderQueryKey } from '../../foundation/live-events/index.ts'
import type { RenderView } from './render-view.ts'
import { type RenderFollower, whenRendered } from './when-rendered.ts'

const followerWith = (given: Partial<RenderFollower> = {}): RenderFollower => ({
  domain: {} as Domain,
  cache: new QueryClient({ defaultOptions: { queries: { retry: false } } }),
  signal: new AbortController().signal,
  sendUsedFiles: async () => undefined,
  mayUseCopies: async () => true,
  onView: () => {},
  ...given,
})

const serviceWith = (renders: object) =>
  ({ getProjectRendersContext: () => renders }) as unknown as Domain

test('a render that the service no longer has is asked for anew at the next try', async () => {
  const requested: string[] = []
  const renders = {
    request: async () => {
      const id = `render-${requested.length}`
      requested.push(id)
      return { id, revision: 1, status: 'QUEUED' }
    },
    get: async (_projectId: string, id: string) => {
      if (id === 'render-0') throw new ApiError({ status: 404, code: 'RenderNotFoundException' })
      return { id, revision: 1, status: 'READY', videoUrl: '/video.mp4' }
    },
  }
  const follower = followerWith({ domain: serviceWith(renders) })
  const order = { projectId: 'clip', revision: 1, fps: 30 }
  const outcomes = [await whenRendered(order, follower), await whenRendered(order, follower)]
  expect(outcomes).toMatchObject([{ kind: 'failed' }, { kind: 'ready' }])
  expect(requested).toHaveLength(2)
})

test('a render that fails while somebody is asked about the same one is no answer for them', async () => {
  const requested: object[] = []
  const answerTo = (id: string, status: string) => ({ id, revision: 1, status, videoUrl: '/v' })
  const renders = {
    request: async () => {
      const render = answerTo(`render-${requested.length}`, requested.length ? 'READY' : 'QUEUED')
      requested.push(render)
      return render
    },
    get: async () => requested[0],
  }
  const follower = followerWith({ domain: serviceWith(renders) })
  const order = { projectId: 'clip', revision: 1, fps: 30 }
  const first = whenRendered(order, follower)
  await expect.poll(() => requested).toHaveLength(1)
  const mayUseCopies = async () => {
    follower.cache.setQueryData(renderQueryKey('render-0'), answerTo('render-0', 'FAILED'))
    return true
  }
  expect(await whenRendered(order, { ...follower, mayUseCopies })).toMatchObject({ kind: 'ready' })
  expect(await first).toMatchObject({ kind: 'failed' })
})

test('nothing is made of a copy against the wish of the person, and what was is made anew once the film is back', async () => {
  const made: { id: string; isFromCopies: boolean }[] = []
  let isFilmThere = false
  const answerOf = (render: object) => ({ ...render, status: 'READY', videoUrl: '/v', revision: 1 })
  const renders = {
    request: async () => {
      made.push({ id: `render-${made.length}`, isFromCopies: !isFilmThere })
      return answerOf(made.at(-1)!)
    },
    get: async (_projectId: string, id: string) => answerOf(made.find((one) => one.id === id)!),
  }
  const answers = [false, true]
  const follower = followerWith({
    domain: serviceWith(renders),
    mayUseCopies: async () => isFilmThere || answers.shift()!,
  })
  const order = { projectId: 'clip', revision: 1, fps: 30 }
  expect(await whenRendered(order, follower)).toEqual({ kind: 'stopped' })
  expect(made).toEqual([])
  expect(await whenRendered(order, follower)).toMatchObject({ render: { isFromCopies: true } })

  isFilmThere = true
  const sharp = { render: { id: 'render-1', isFromCopies: false } }
  expect(await whenRendered(order, follower)).toMatchObject(sharp)
  // It is there already: nobody is asked about a film that has gone again.
  isFilmThere = false
  expect(await whenRendered(order, follower)).toMatchObject(sharp)
})

test.each([
  ['changes that could not be saved', new Error('refused'), 'not-saved'],
  ['a b-roll that did not arrive', new ArrivalError(), 'b-roll-missing'],
])('%s: the video does not go out without a word', async (_, error, reason) => {
  const order = { projectId: 'clip', revision: () => Promise.reject(error), fps: 30 }
  const outcome = await whenRendered(order, followerWith())
  expect(outcome).toEqual({ kind: 'failed', reason })
})

test('a render waits for what is on its way into the clip, and says so', async () => {
  const waves = announceArrival('clip')
  const views: RenderView[] = []
  void whenRendered(
    { projectId: 'clip', revision: () => whenAllArrived('clip').then(() => 2), fps: 30 },
    followerWith({
      sendUsedFiles: async () => 'upload-failed',
      onView: (view) => views.push(view),
    }),
  )
  waves.setProgress(0.5)
  waves.end()
  await expect.poll(() => views).toContainEqual({ kind: 'queued' })
  expect(views).toEqual([
    { kind: 'reading-files' },
    { kind: 'uploading', progress: 0.5 },
    { kind: 'saving' },
    { kind: 'queued' },
  ])
})

test('progress of an upload that ends after another has failed does not cover the failure', async () => {
  const { promise: failed, resolve: fail } = Promise.withResolvers<'upload-failed'>()
  const views: RenderView[] = []
  const sending = Promise.withResolvers<(progress: number) => void>()
  const outcome = whenRendered(
    { projectId: 'clip', revision: 1, fps: 30 },
    followerWith({
      sendUsedFiles(_revision, options) {
        sending.resolve(options.onProgress)
        return failed
      },
      onView: (view) => views.push(view),
    }),
  )
  const onProgress = await sending.promise
  onProgress(0.5)
  fail('upload-failed')
  expect(await outcome).toEqual({ kind: 'failed', reason: 'upload-failed' })
  onProgress(1)
  expect(views.at(-1)).toEqual({ kind: 'uploading', progress: 0.5 })
})
