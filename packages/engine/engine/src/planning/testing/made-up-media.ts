/*
 * Describes opened media by hand, so that code which needs only their sizes, durations and frame
 * counts can run without decoding a file. The map is keyed by asset id, and each record repeats
 * that id.
 */
import { seconds } from '@kavrix/editor-document/testing'

import type { AudioSampleSource } from '../../containers/index.ts'
import type { OpenedMedia } from '../../opening/index.ts'
import { madeUpVideo } from '../../testing/made-up-video.ts'

/**
 * A gif lasts one second and an image 0 ticks. The frames give a count and no timing, since each
 * ends at tick 0.
 */
const picture = (assetId: string, kind: 'image' | 'gif', frames: number): OpenedMedia => ({
  kind,
  assetId,
  key: assetId,
  width: 512,
  height: 512,
  durationTicks: kind === 'gif' ? seconds(1) : 0,
  frames: Array.from({ length: frames }, () => ({ endTicks: 0 })),
})

/** Records without files: four seconds of silent 1080p, ten of a song, a second of the others. */
export const MADE_UP_MEDIA = new Map<string, OpenedMedia>([
  ['film', madeUpVideo({ key: 'film', frames: 120, keyframeInterval: 30, isReordered: false })],
  ['picture', picture('picture', 'image', 1)],
  ['gif', picture('gif', 'gif', 10)],
  [
    'lottie',
    {
      kind: 'lottie',
      assetId: 'lottie',
      data: { fr: 10, ip: 0, op: 10 },
      width: 40,
      height: 40,
      durationSeconds: 1,
      durationTicks: seconds(1),
    },
  ],
  [
    'song',
    {
      kind: 'audio',
      assetId: 'song',
      durationTicks: seconds(10),
      audioSource: { durationTicks: seconds(10) } as AudioSampleSource,
    },
  ],
])
