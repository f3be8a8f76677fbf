/*
 * Builds a clip from a media asset without adding it to the project, which is read only for its
 * display size and frame rate. Video, audio and lottie clips take their length from the medium,
 * cut to whole frames, while images and gifs get a default length. Every kind but audio also gets
 * a box centred on the display.
 */
import type { MediaAsset } from '../document/index.ts'
import type { Clip, Composition, Transform } from '../items/index.ts'
import { frameDurationTicks, secondsToTicks, type Tick } from '../time.ts'
import { nearestFrame, frameUntil } from './frame-grid.ts'

export const defaultStillSeconds = 5

/** A clip for a newly opened medium, in the middle of the display and not yet on a row. */
export function createMediaClip(
  project: Composition,
  media: MediaAsset,
  id: string,
  startTicks: Tick,
): Clip {
  const { display } = project
  const { assetId } = media
  // The start is taken over as given; only the length is put on the frame grid here.
  const place = { id, startTicks, contentInTicks: 0 }
  const box = (width: number, height: number): Transform => ({
    x: display.width / 2,
    y: display.height / 2,
    width,
    height,
  })
  const stillTicks = nearestFrame(project, secondsToTicks(defaultStillSeconds))
  switch (media.kind) {
    case 'video':
      // A video fills the height of the display and may be wider than it: 1000 by 500 on a display
      // 400 high becomes 800 by 400. The other kinds with a box keep the size of their medium.
      return {
        kind: 'video',
        ...place,
        durationTicks: playableTicks(project, media),
        transform: box((display.height * media.width) / media.height, display.height),
        wrap: 'clamp',
        preservePitch: true,
        video: { assetId },
        ...(media.hasAudio && { audio: { assetId } }),
      }
    case 'image': {
      const transform = box(media.width, media.height)
      return { kind: 'image', ...place, durationTicks: stillTicks, transform, image: { assetId } }
    }
    case 'gif':
      return {
        kind: 'gif',
        ...place,
        durationTicks: stillTicks,
        transform: box(media.width, media.height),
        wrap: 'repeat',
        gif: { assetId },
      }
    case 'lottie':
      return {
        kind: 'lottie',
        ...place,
        durationTicks: playableTicks(project, media),
        transform: box(media.width, media.height),
        wrap: 'clamp',
        lottie: { assetId },
      }
    case 'audio':
      return {
        kind: 'audio',
        ...place,
        durationTicks: playableTicks(project, media),
        audio: { assetId },
      }
  }
}

/** The whole frames that a medium lasts at a speed. */
export function playableTicks(
  project: Composition,
  { assetId, durationTicks }: { assetId: string; durationTicks: Tick },
  speed = 1,
): Tick {
  // Rounding down keeps the clip from outlasting its medium: 100 ticks at speed 2 last 50, which
  // makes 40 with frames of 20 ticks.
  const ticks = frameUntil(project, durationTicks / speed)
  // A medium shorter than one frame has been rounded down to 0 by now, and would give a clip
  // without length.
  if (ticks < frameDurationTicks(project.timeline.fps)) {
    throw new Error(`Media ${assetId} is shorter than a frame`)
  }
  return ticks
}
