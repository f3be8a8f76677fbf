import { useSyncExternalStore } from 'react'

import {
  HOME_COMPOSER,
  type ImportedVideo,
  type SharedAttachments,
} from '../../features/attachments/index.ts'

export type ImportedVideos = ReturnType<typeof useImportedVideos>

/** Videos that the service imported before there was a conversation to put them in. */
export function useImportedVideos({ importedVideos }: SharedAttachments) {
  const now = () => importedVideos.of(HOME_COMPOSER)
  const set = (videos: readonly ImportedVideo[]) => importedVideos.set(HOME_COMPOSER, videos)
  return {
    pending: useSyncExternalStore(importedVideos.subscribe, now),
    now,
    keep: (video: ImportedVideo) => set([...now(), video]),
    remove: (mediaId: string) => set(now().filter((video) => video.mediaId !== mediaId)),
    clear: () => set([]),
  }
}
