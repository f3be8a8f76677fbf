import { readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'

import type { StoredMedia } from '../media/media-record.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { FaceSearch, SeenVideo } from './face-search.ts'

export type SeenVideos = {
  /** Looks at a whole video once, since a clip may take in any moment of it later. */
  of: (media: StoredMedia) => Promise<SeenVideo>
}

export function createSeenVideos(storage: Storage, searchFaces: FaceSearch): SeenVideos {
  const searches = new Map<string, Promise<SeenVideo>>()

  const look = async (media: StoredMedia): Promise<SeenVideo> => {
    const { userId, mediaId, source, width, height, durationMs } = media
    const path = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/faces.json`
    const known = storage.get(path)
    if (known) return JSON.parse(readFileSync(storage.fileOf(known), 'utf8')) as SeenVideo
    const seen = await searchFaces({
      file: await storage.readyFile(source),
      width: width || 1920,
      height: height || 1080,
      seconds: (durationMs ?? 0) / 1_000,
    })
    await storage.create(path, 'application/json', (file) => writeFile(file, JSON.stringify(seen)))
    return seen
  }

  return {
    of(media) {
      const { mediaId } = media
      const search = searches.get(mediaId) ?? look(media)
      searches.set(mediaId, search)
      const forget = (): void => void searches.delete(mediaId)
      search.then(forget, forget)
      return search
    },
  }
}
