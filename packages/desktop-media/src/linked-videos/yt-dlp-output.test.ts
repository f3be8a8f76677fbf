/*
 * Checks the two readers of yt-dlp's output on literal lines: `parseYtDlpOutputLine` for what the
 * templates print, and `classifyYtDlpFailure` for stderr. No process is started.
 */
import { expect, test } from 'vitest'

import { classifyYtDlpFailure } from './yt-dlp-failure.ts'
import { parseYtDlpOutputLine } from './yt-dlp-output-line.ts'

// Covers the fallback to the estimated total, an unknown codec, a missing byte count, a line with
// five fields and a prefix that does not start the line.
test.each([
  [
    'kavrix-progress 100 1000 NA 50.5 18 avc1',
    {
      phase: 'video',
      downloadedBytes: 100,
      totalBytes: 1000,
      bytesPerSecond: 50.5,
      etaSeconds: 18,
    },
  ],
  [
    'kavrix-progress 300 NA 400.5 NA NA none',
    { phase: 'audio', downloadedBytes: 300, totalBytes: 400.5 },
  ],
  ['kavrix-progress 300 NA NA NA NA NA', { phase: 'video', downloadedBytes: 300 }],
  ['kavrix-progress NA 1000 NA NA NA avc1', undefined],
  ['kavrix-progress 300 400 NA NA NA', undefined],
  [' kavrix-progress 300 400 NA NA NA none', undefined],
])('%s', (line, progress) => {
  // `toEqual` ignores keys whose value is undefined, so the expected objects can leave out unknown
  // numbers.
  expect(parseYtDlpOutputLine(line)).toEqual(progress && { kind: 'progress', progress })
})

test('only the start of a merge is a step of its own', () => {
  expect(parseYtDlpOutputLine('kavrix-postprocess Merger started ')).toEqual({ kind: 'merge' })
  expect(parseYtDlpOutputLine('kavrix-postprocess Merger finished')).toBeUndefined()
  expect(parseYtDlpOutputLine('[Merger] Merging formats into "a.mp4"')).toBeUndefined()
})

// The first case also contains a sign-in phrase, so it fails if the private check no longer comes
// first.
test.each([
  ['youtube-private-video', 'ERROR: [youtube] x: Private video. Sign in to confirm your age'],
  ['youtube-sign-in-required', "ERROR: [youtube] x: Sign in to confirm you're not a bot"],
  ['youtube-unavailable', 'WARNING: slow\nERROR: [youtube] x: Video unavailable. It was REMOVED'],
  ['yt-dlp-failed', 'WARNING: Video unavailable in this format'],
  ['yt-dlp-failed', ''],
])('%s: %s', (code, stderr) => {
  const failure = classifyYtDlpFailure(1, stderr)
  expect(failure.code).toBe(code)
  // Each case has at most one `ERROR:` line, so the last one is the entire expected message, in
  // its original case.
  const errors = stderr.split('\n').findLast((line) => line.startsWith('ERROR:'))
  expect(failure.message).toBe(errors ?? `yt-dlp exited with 1: ${stderr}`)
})
