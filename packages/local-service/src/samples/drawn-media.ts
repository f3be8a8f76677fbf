import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf, NewMedia } from '../media/media-shelf.ts'
import type { Scene } from '../storage/scene.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'

/** Adds media whose bytes are drawn when somebody first reads them. */
export type DrawnMedia = {
  add: (media: NewMedia, scene: Scene) => StoredMedia
  /** Gives media that is already on the shelf its picture. */
  fill: (media: StoredMedia, scene: Scene) => StoredMedia
}

export function createDrawnMedia(shelf: MediaShelf, storage: Storage): DrawnMedia {
  const fill: DrawnMedia['fill'] = (media, scene) => {
    const { userId, mediaId, source, contentType } = media
    const { width, height, seconds, isGif } = scene
    const poster = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/poster.jpg`
    storage.describe(source, contentType, scene)
    storage.describe(poster, 'image/jpeg', { ...scene, seconds: undefined, atSeconds: 2 })
    return shelf.change(mediaId, {
      width,
      height,
      status: 'READY',
      name: scene.title,
      contentHash: mediaId.replaceAll('-', ''),
      durationMs: seconds ? seconds * 1_000 : null,
      fps: seconds ? 25 : null,
      hasAudio: Boolean(seconds) && !isGif,
      playback: source,
      poster,
      transcoding: { status: 'COMPLETED', reason: null, attempt: 1 },
    })
  }
  return { fill, add: (media, scene) => fill(shelf.add(media), scene) }
}
