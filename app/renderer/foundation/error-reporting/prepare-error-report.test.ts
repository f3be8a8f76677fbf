/*
 * Feeds hand-made console events to `prepareErrorReport` and checks what leaves: null for a
 * dropped report, otherwise an event with a new message, fingerprint or tags. The events have the
 * shape that the client gives a console line, with the arguments under `extra`. An empty hint
 * stands for a report without a thrown value.
 */
import type { ErrorEvent } from '@sentry/browser'
import { describe, expect, test } from 'vitest'

import { HttpError } from '../api/index.ts'
import { prepareErrorReport } from './prepare-error-report.ts'

function fromConsole(...written: unknown[]): ErrorEvent {
  return {
    type: undefined,
    logger: 'console',
    message: 'as the service saw it',
    extra: { arguments: written },
  }
}

describe('a report before it leaves the page', () => {
  test('is dropped while the page reloads for a newer build', () => {
    // The third argument replaces the page's own reload state, so no reload has to be staged.
    expect(prepareErrorReport(fromConsole('any'), {}, true)).toBeNull()
  })

  test('is dropped when it has gone its own way, or when the reload guard answers it', () => {
    expect(prepareErrorReport(fromConsole('[reported] Error: no'), {})).toBeNull()
    // This one is dropped for its message, which tells of a failed module load; its console line
    // has no '[reported] ' prefix.
    const failedLoad = new TypeError('Failed to fetch dynamically imported module: /assets/a.js')
    const hint = { originalException: failedLoad }
    expect(prepareErrorReport(fromConsole(failedLoad), hint)).toBeNull()
  })

  test('groups failed requests by what was attempted, whatever their ids', () => {
    const originalException = new HttpError({
      method: 'GET',
      url: 'https://service.example/media/1',
      status: 502,
      code: 'refused',
    })
    // The plain object plays the client's copy of the error. Its message equals the original's, so
    // the description is taken from the original, which also knows the method and address.
    const written = ['Could not read media 0d4f8a21cc', { message: originalException.message }]
    const report = prepareErrorReport(fromConsole(...written), { originalException })
    // '0d4f8a21cc' is ten hex digits long, over the eight that count as an id. The status makes up
    // the second part, so a 404 on the same line would form a group of its own.
    expect(report?.fingerprint).toEqual(['Could not read media <id>', '502'])
    expect(report?.message).toContain('GET https://service.example/media/1')
  })

  test('says why a frame could not be drawn', () => {
    const details = { reason: 'source-video-error', errorCode: 4, projectId: 'p1' }
    const report = prepareErrorReport(fromConsole('[FramingRenderError]', details), {})
    // `toMatchObject` compares arrays whole, so the details must have left `arguments` once the
    // message and tags tell them.
    expect(report).toMatchObject({
      message: '[FramingRenderError] source-video-error (code 4)',
      fingerprint: ['[FramingRenderError]', 'source-video-error', 'code-4'],
      tags: { framing_project_id: 'p1', framing_media_error_code: '4' },
      extra: { arguments: ['[FramingRenderError]'] },
    })
    // With a reason that is not among the known ones, the report gets no tags at all.
    const unlisted = fromConsole('[FramingRenderError]', { reason: 'bad mood' })
    expect(prepareErrorReport(unlisted, {})?.tags).toBeUndefined()
  })

  test('tells where media could not be fetched from, without the signature', () => {
    const details = {
      classification: 'network',
      url: 'https://storage.example/clip.mp4?signature=secret',
      request: { signalAbortedAtFailure: null },
    }
    const report = prepareErrorReport(fromConsole('[MediaFetchFailure]', details), {})
    // The missing phase is told as 'unknown', whereas the explicit null of the abort flag stays
    // visible as 'null'.
    expect(report?.tags).toMatchObject({
      media_source_type: 'remote',
      media_fetch_phase: 'unknown',
      media_fetch_aborted: 'null',
    })
    // The whole report is searched, because the address could stand in its message, tags and extra
    // data alike.
    expect(JSON.stringify(report)).toContain('https://storage.example/clip.mp4')
    expect(JSON.stringify(report)).not.toContain('secret')
  })

  test('names the clip that could not be copied', () => {
    const diagnostics = {
      operation: 'save-draft',
      inspectedClipCount: 2,
      affectedClipCount: 1,
      affectedClips: [{ clipType: 'video', failures: [{ path: 'a.b', kind: 'function' }] }],
    }
    const error = Object.assign(new Error('no'), { kavrixStructuredCloneDiagnostics: diagnostics })
    // The thrown value is a list here, and its first entry carries nothing: the diagnostics have
    // to be found on an error further inside.
    const report = prepareErrorReport(fromConsole('any'), { originalException: [[], error] })
    expect(report?.tags).toMatchObject({
      structured_clone_clip_type: 'video',
      structured_clone_failure_path: 'a.b',
    })
  })
})
