/*
 * Builds composition snapshots for tests from a generated film of four seconds. Clips refer to
 * media by asset id only, and snapshotOf supplies what those ids mean: the film is really opened,
 * the lost one is listed as missing.
 */
import type { TimelineItem, VideoClip } from '@kavrix/editor-document'
import { project, video } from '@kavrix/editor-document/testing'

import type { CompositionSnapshot } from '../../planning/index.ts'
import { openProjectMedia } from '../../session/index.ts'
import { media } from '../../testing/browser-media.ts'

/**
 * The x and y in filmClip are half of these numbers and have to follow them.
 */
export const SIZE = { width: 160, height: 90 }

/** Fills the picture with the film, whose frames show their numbers. */
export const filmClip = (id: string, start: number, length: number, fields?: Partial<VideoClip>) =>
  video(id, start, length, {
    transform: { x: 80, y: 45, ...SIZE },
    video: { assetId: 'film' },
    audio: undefined,
    ...fields,
  })

/**
 * The id must stay a key of `missingMedia` in snapshotOf, or the medium would be neither open nor
 * known to be missing.
 */
export const lostClip = (id: string, start: number, length: number) =>
  filmClip(id, start, length, { video: { assetId: 'lost' } })

export const snapshotOf = async (...clips: TimelineItem[]): Promise<CompositionSnapshot> => {
  const url = await media.videoFixture({ ...SIZE, seconds: 4 })
  const film = { id: 'film', kind: 'video', source: { type: 'url', url } } as const
  const opened = await openProjectMedia([film], () => ({ url }))
  return {
    project: project({ main: clips }, { display: { ...SIZE, backgroundColor: '#ff0000' } }),
    media: opened.media,
    missingMedia: new Map([['lost', 'gone']]),
  }
}
