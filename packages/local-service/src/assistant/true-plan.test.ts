import { expect, test } from 'vitest'

import type { StoredMedia } from '../media/media-record.ts'
import type { Hearing } from '../media/transcripts.ts'
import type { Brief } from '../runs/brief.ts'
import { truePlanOf } from './true-plan.ts'

const TAKEN = [{ mediaId: 'first', startMs: 0, endMs: 60_000 }]

test.each([
  ['planned while nobody has listened to it', undefined, 1],
  ['not planned once nobody is known to speak in it', { kind: 'silent' }, undefined],
] as const)('another clip, of a second video, is %s', (_, hearing, outputs) => {
  const request = 'another clip, about the harbour'
  const source = { mediaId: 'second', fileName: 'harbour.mp4', durationMs: 60_000 } as StoredMedia
  const brief = { goal: 'CLIPS', request, outputs: 1, media: ['second'] } as unknown as Brief
  const plan = truePlanOf(brief, request, TAKEN, {
    media: { get: () => source } as unknown as Parameters<typeof truePlanOf>[3]['media'],
    transcripts: { hearingOf: () => hearing as Hearing | undefined },
  })
  expect(plan.brief?.outputs).toBe(outputs)
})
