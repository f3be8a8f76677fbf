/*
 * Checks how the error reporter thins out and labels what it sends. Reports are collected in an
 * array in place of a real transport, and time is a plain number that a test sets by hand.
 */
import { expect, test } from 'vitest'

import type { TraceBreach } from '../../trace/index.ts'
import { createEngineErrorReporter } from './engine-error-reporter.ts'
import type { EngineReport } from './engine-report.ts'

/**
 * Each test gets its own reporter, so counts and limits do not carry over.
 */
const setUp = () => {
  const reports: EngineReport[] = []
  const clock = { now: 0 }
  const reporter = createEngineErrorReporter({
    send: (report) => reports.push(report),
    media: [{ id: 'film', kind: 'video', source: { type: 'local', contentHash: 'abc' } }],
    now: () => clock.now,
  })
  return { reporter, reports, clock }
}

test('a stall is sent once a minute and counted between; slowness is never sent', () => {
  const { reporter, reports, clock } = setUp()
  const code = 'transport.PLAYBACK_STALLED'
  const data = { waiting: 'frame 3', assetId: 'film' }
  const stall: TraceBreach = {
    code,
    kind: 'correctness',
    cause: 'source',
    sourceKind: 'video',
    data,
  }
  // Not counted either: seen is 3 below, although four breaches are reported.
  reporter.breach({ ...stall, kind: 'performance' })
  // The loop assigns straight to clock.now. The stall at 0 is sent, the one at 59,999 is only
  // counted, and the one at 60,000 is sent again, hence seen 3 and sent 2.
  for (clock.now of [0, 59_999, 60_000]) reporter.breach(stall)
  expect(reports).toHaveLength(2)
  expect(reports[1]).toMatchObject({
    message: `[native engine] ${code} (source, video): waiting for frame 3`,
    tags: { 'engine.kind': 'hold' },
    contexts: {
      engine: { asset: { id: 'film', kind: 'video', contentHash: 'abc' } },
      engineSession: { counts: { [code]: { seen: 3, sent: 2 } } },
    },
  })
})

test('what repeats at every frame is sent once, and a session sends 50 reports at most', () => {
  const { reporter, reports } = setUp()
  const issue = { code: 'media-decode', message: 'bad', cause: new Error(), retryable: false }
  const uses = ['a', 'b'].map((itemId) => ({
    assetId: 'film',
    itemId,
    use: 'picture',
    reason: 'gone',
  }))
  // Six calls leave two reports: repeats are dropped, and both uses of the film share one message.
  // The asset missing from the media list is labelled unknown.
  for (let pass = 0; pass < 3; pass += 1) {
    reporter.previewErrors([{ ...issue, assetId: 'stranger' }])
    reporter.missingMedia(uses)
  }
  expect(reports.map(({ message }) => message)).toEqual([
    '[native engine] media-decode (source, unknown): bad',
    '[native engine] missing-media (source, video): film (gone) used by a picture, b picture',
  ])
  // Two reports are already out, so 48 of these 60 get through before the limit.
  for (let count = 0; count < 60; count += 1) reporter.blockCacheError({ code: 'io', message: '' })
  expect(reports).toHaveLength(50)
})
