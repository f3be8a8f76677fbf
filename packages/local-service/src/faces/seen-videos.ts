import { readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'

import type { StoredMedia } from '../media/media-record.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { FaceSearch, SeenVideo } from './face-search.ts'

export type SeenVideos = {
  /** Looks at a whole video once, since a clip may take in any moment of it later. */
  of: (media: StoredMedia, onProgress?: OnProgress) => Promise<SeenVideo>
}

/** Told now and then how long the rest will take. */
type OnProgress = (remainingMs: number) => void

type Search = { seen: Promise<SeenVideo>; watchers: Set<OnProgress> }

export function createSeenVideos(
  storage: Storage,
  searchFaces: FaceSearch,
  now: () => number,
): SeenVideos {
  const searches = new Map<string, Search>()

  const look = async (media: StoredMedia, onProgress: OnProgress): Promise<SeenVideo> => {
    const { userId, mediaId, source, width, height, durationMs } = media
    const path = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/faces.json`
    const known = storage.get(path)
    if (known) return JSON.parse(readFileSync(storage.fileOf(known), 'utf8')) as SeenVideo
    const video = {
      file: await storage.readyFile(source),
      width: width || 1920,
      height: height || 1080,
      seconds: (durationMs ?? 0) / 1_000,
    }
    const startedAt = now()
    const seen = await searchFaces(video, (share) => {
      if (share > 0) onProgress((now() - startedAt) * (1 / share - 1))
    })
    await storage.create(path, 'application/json', (file) => writeFile(file, JSON.stringify(seen)))
    return seen
  }

  const begin = (media: StoredMedia): Search => {
    const watchers: Search['watchers'] = new Set()
    const seen = look(media, (remainingMs) => watchers.forEach((tell) => tell(remainingMs)))
    const forget = (): void => void searches.delete(media.mediaId)
    seen.then(forget, forget)
    return { seen, watchers }
  }

  return {
    of(media, onProgress) {
      const search = searches.get(media.mediaId) ?? begin(media)
      searches.set(media.mediaId, search)
      if (onProgress) search.watchers.add(onProgress)
      return search.seen
    },
  }
}
