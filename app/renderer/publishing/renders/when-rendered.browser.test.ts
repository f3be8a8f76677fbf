import { QueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'

import {
  announceArrival,
  ArrivalError,
  whenAllArrived,
} from '../../features/clip-arrivals/index.ts'
import { ApiError, type Domain } from '../../foundation/api/index.ts'
import type { RenderView } from './render-view.ts'
import { whenRendered } from './when-rendered.ts'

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
  const follower = {
    domain: { getProjectRendersContext: () => renders } as unknown as Domain,
    cache: new QueryClient({ defaultOptions: { queries: { retry: false } } }),
    signal: new AbortController().signal,
    sendUsedFiles: async () => undefined,
    onView: () => {},
  }
  const order = { projectId: 'clip', revision: 1, fps: 30 }
  const outcomes = [await whenRendered(order, follower), await whenRendered(order, follower)]
  expect(outcomes).toMatchObject([{ kind: 'failed' }, { kind: 'ready' }])
  expect(requested).toHaveLength(2)
})

test.each([
  ['changes that could not be saved', new Error('refused'), 'not-saved'],
  ['a b-roll that did not arrive', new ArrivalError(), 'b-roll-missing'],
])('%s: the video does not go out without a word', async (_, error, reason) => {
  const order = { projectId: 'clip', revision: () => Promise.reject(error), fps: 30 }
  const outcome = await whenRendered(order, {
    domain: {} as Domain,
    cache: new QueryClient(),
    signal: new AbortController().signal,
    sendUsedFiles: async () => undefined,
    onView: () => {},
  })
  expect(outcome).toEqual({ kind: 'failed', reason })
})

test('a render waits for what is on its way into the clip, and says so', async () => {
  const waves = announceArrival('clip')
  const views: RenderView[] = []
  void whenRendered(
    { projectId: 'clip', revision: () => whenAllArrived('clip').then(() => 2), fps: 30 },
    {
      domain: {} as Domain,
      cache: new QueryClient(),
      signal: new AbortController().signal,
      sendUsedFiles: async () => 'upload-failed',
      onView: (view) => views.push(view),
    },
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
  let onProgress: (progress: number) => void = () => {}
  const outcome = whenRendered(
    { projectId: 'clip', revision: 1, fps: 30 },
    {
      domain: {} as Domain,
      cache: new QueryClient(),
      signal: new AbortController().signal,
      sendUsedFiles(_revision, options) {
        onProgress = options.onProgress
        return failed
      },
      onView: (view) => views.push(view),
    },
  )
  onProgress(0.5)
  fail('upload-failed')
  expect(await outcome).toEqual({ kind: 'failed', reason: 'upload-failed' })
  onProgress(1)
  expect(views.at(-1)).toEqual({ kind: 'uploading', progress: 0.5 })
})
