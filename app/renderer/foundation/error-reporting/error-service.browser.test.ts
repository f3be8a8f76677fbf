/*
 * Runs the real client in a browser page with a transport that keeps the envelopes in memory, so
 * the tests see what would have been sent. One service is started for the whole run, and its
 * reports, traces and traced paths gather in shared arrays. Only the reports are emptied before
 * each test. Reports arrive asynchronously, so tests poll for their number before they look
 * inside.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest'

import { createErrorService } from './error-service.ts'
import { reportError, setErrorService } from './report-error.ts'

type SentReport = {
  message?: string
  tags?: Record<string, string>
  exception?: { values: { type: string; value: string; stacktrace?: object }[] }
}

const sent: SentReport[] = []
const traces: unknown[] = []
const tracedPaths: string[] = []

beforeAll(() => {
  // One page load in ten is traced; this mark makes it this one.
  const mark = document.createElement('meta')
  mark.name = 'sentry-trace'
  // A trace id, a span id and the sampling flag; the closing 1 makes the client keep this trace
  // without drawing by its sample rate.
  mark.content = `${'a'.repeat(32)}-${'b'.repeat(16)}-1`
  // The mark has to be in the page before the service starts, since the client reads it when the
  // page load's span begins.
  document.head.append(mark)
  const service = createErrorService({
    address: 'https://0123456789abcdef0123456789abcdef@reports.example/1234567890123456',
    routePatternOf(path) {
      tracedPaths.push(path)
      return path
    },
    transport: () => ({
      send: async (envelope) => {
        // The second half of an envelope is its list of items, each a pair of header and payload.
        for (const [header, item] of envelope[1]) {
          if (header.type === 'event') sent.push(item as SentReport)
          if (header.type === 'transaction') traces.push(item)
        }
        return {}
      },
      flush: async () => true,
    }),
  })
  setErrorService(service)
  // Started during the page load's trace, this gives the trace a request whose query must not
  // appear in it.
  void fetch(new URL('/no-such-clip.mp4?X-Goog-Signature=cafe1234&code=one-time', location.href))
})

beforeEach(() => void sent.splice(0))

test('a tagged report arrives even when its error was written to the console before', async () => {
  const error = new TypeError('The strip has no frames')
  console.error(error)
  // The console capture has already sent the error without tags. This call writes a '[reported] '
  // line, which is dropped, and sends the tagged report itself, which makes two.
  reportError({ error, tags: { stream: 'user-events' } })
  await expect.poll(() => sent.length).toBe(2)
  expect(sent.map((report) => report.tags?.stream)).toEqual([undefined, 'user-events'])
  const [exception] = sent[1]!.exception!.values
  expect(exception).toMatchObject({ type: 'TypeError', value: 'The strip has no frames' })
  expect(exception!.stacktrace).toBeDefined()
})

test('a report is sent once, though it also stands in the console', async () => {
  // Both calls also write a console error; if those lines were not dropped, the count would reach
  // 4.
  reportError({ message: 'Nothing moves', level: 'error' })
  reportError({ error: new Error('Second'), level: 'error' })
  await expect.poll(() => sent.length).toBe(2)
  expect(sent.map((report) => report.message ?? report.exception?.values[0]?.value)).toEqual([
    'Nothing moves',
    'Second',
  ])
})

test('a trace names its requests without the signatures and codes that they carried', async () => {
  await expect.poll(() => JSON.stringify(traces)).toContain('/no-such-clip.mp4')
  expect(JSON.stringify(traces).match(/cafe1234|one-time/g)).toBeNull()
})

test('a navigation is traced under the page that it opens', () => {
  // Kept to be put back at the end, because `pushState` changes the address for the tests that
  // follow as well.
  const testPage = window.location.href
  history.pushState(null, '', '/projects/p1')
  // The client starts the navigation's span within `pushState`, so the path can be checked without
  // polling.
  expect(tracedPaths.at(-1)).toBe('/projects/p1')
  history.replaceState(null, '', testPage)
})

test('failed playback says what the element was doing', async () => {
  const video = document.createElement('video')
  // No playable video is in this address, so the element fails with code 4,
  // MEDIA_ERR_SRC_NOT_SUPPORTED.
  video.src = 'data:video/mp4;base64,AAAA'
  const failure = new Promise<Event>((resolve) => video.addEventListener('error', resolve))
  // The event itself has to be an argument, because its target is what leads to the element.
  console.error('Playback failed', await failure)
  await expect.poll(() => sent.length).toBe(1)
  expect(sent[0]!.tags).toMatchObject({
    media_diagnostic_kind: 'element',
    media_error_code: '4',
    media_source_type: 'data',
  })
})
