/*
 * Turns the description of a picture into a finished media record. The description is registered
 * in storage twice, under the media's own source path and, as a still, under a poster path. The
 * record on the shelf is then changed to READY with size, length and sound worked out from that
 * same description. Adding new media takes the same route after one extra step that puts it on the
 * shelf.
 */
import type { Artwork } from '../artwork/artwork.ts'
import { type Footage, FOOTAGE_FRAME_RATE } from '../drawing/footage.ts'
import { lengthMsOf } from '../drawing/script.ts'
import { describeWaveform, type StoredMedia } from '../media/media-record.ts'
import type { MediaShelf, NewMedia } from '../media/media-shelf.ts'
import type { Scene } from '../storage/scene.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'

type Picture = Scene | ((Footage | Artwork) & { title: string })

/** Adds media whose bytes are drawn when somebody first reads them. */
export type DrawnMedia = {
  add: (media: NewMedia, picture: Picture) => StoredMedia
  /** Gives media that is already on the shelf its picture. */
  fill: (media: StoredMedia, picture: Picture) => StoredMedia
}

export function createDrawnMedia(shelf: MediaShelf, storage: Storage): DrawnMedia {
  const fill: DrawnMedia['fill'] = (media, picture) => {
    const { userId, mediaId, source, contentType } = media
    const { title, width, height } = picture
    const poster = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/poster.jpg`
    // Source and poster are described before the waveform is asked for and before the record turns
    // READY, so the paths in a ready record already have a picture.
    storage.describe(source, contentType, picture)
    storage.describe(poster, 'image/jpeg', stillOf(picture))
    const facts = factsOf(picture)
    return shelf.change(mediaId, {
      width,
      height,
      status: 'READY',
      name: title,
      contentHash: mediaId.replaceAll('-', ''),
      ...facts,
      ...(facts.hasAudio && { waveform: describeWaveform(media, storage) }),
      playback: source,
      poster,
      transcoding: { status: 'COMPLETED', reason: null, attempt: 1 },
    })
  }
  return { fill, add: (media, picture) => fill(shelf.add(media), picture) }
}

/**
 * A script is frozen at the start of its first shot with people, or at 0 when no shot has any.
 */
function stillOf(picture: Picture): Picture {
  if ('motif' in picture) {
    const { title, motif, width, height } = picture
    return { title, motif, width, height, form: 'jpg' }
  }
  if (!('script' in picture)) return { ...picture, seconds: undefined, atSeconds: 2 }
  const peopled = picture.script.find(({ shot }) => shot.people.length > 0)
  return { ...picture, atMs: peopled?.startMs ?? 0 }
}

function factsOf(picture: Picture): Partial<StoredMedia> {
  if ('script' in picture) {
    const { script } = picture
    return { script, durationMs: lengthMsOf(script), fps: FOOTAGE_FRAME_RATE, hasAudio: true }
  }
  // A picture of 6 seconds gives 6000 ms at 25 frames; missing or zero seconds give null for both
  // and no audio.
  const seconds = 'seconds' in picture ? picture.seconds : undefined
  return {
    durationMs: seconds ? seconds * 1_000 : null,
    fps: seconds ? 25 : null,
    hasAudio: Boolean(seconds) && !('motif' in picture),
  }
}
