/*
 * Mounts a media chip for a range of states and compares the exact text it shows. Some states are
 * written out by hand, others are derived from a stored record, so those cases cover the mapping
 * from record to state as well.
 */
import { expect, test } from 'vitest'

import type { MediaRecord } from '../../../foundation/api/index.ts'
import { mount } from '../../../testing/mount.tsx'
import { type MediaChipState, resourceChipState } from '../media/media-chip-state.ts'
import { MediaChipView } from './media-chips.tsx'

const MB = 1024 * 1024
/**
 * At 1 MB per second the megabytes left equal the seconds left: upload(90) has sent 10 MB and has
 * 90 seconds to go. The percentage stays at 40 whatever the bytes say.
 */
const upload = (megabytesLeft: number, isReconnecting = false): MediaChipState => ({
  kind: 'uploading',
  percent: 40,
  totalBytes: 100 * MB,
  sentBytes: (100 - megabytesLeft) * MB,
  bytesPerSecond: MB,
  isReconnecting,
})
/**
 * The cast lets a case name only the record fields that matter to it.
 */
const stored = (record: object) => resourceChipState(record as MediaRecord)

test.each<[MediaChipState, string]>([
  [upload(2), '40 % · Almost done…|98 MB / 100 MB · 1 MB/s'],
  [upload(90), '40 % · 2 min left|10 MB / 100 MB · 1 MB/s'],
  [upload(30, true), '40 % · Reconnecting…|70 MB / 100 MB'],
  [stored({ status: 'READY', sizeBytes: 1536, durationMs: 65_000 }), 'Imported · 1.5 KB · 1:05'],
  [stored({ status: 'PENDING_UPLOAD', kind: 'SOCIAL_VIDEO' }), 'This may take a few seconds…'],
  [
    stored({ status: 'READY', transcoding: { status: 'FAILED', reason: null } }),
    "We couldn't import this video.|Try again",
  ],
  [{ kind: 'failed', failure: 'too-large' }, 'This file is over 10 GB.'],
])('a chip says how its file stands: %#', (state, lines) => {
  const { container } = mount(
    <MediaChipView name="talk.mp4" kind="video" state={state} onRetry={() => {}} />,
  )
  // The whole joined text is compared, so an unexpected line or button fails a case just as a
  // missing one does.
  expect(
    [...container.querySelectorAll('p, button')].map(({ textContent }) => textContent).join('|'),
  ).toBe(lines)
})
