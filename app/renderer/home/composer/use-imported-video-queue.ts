import { useRef, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  HOME_COMPOSER,
  type ImportedVideo,
  type SharedAttachments,
} from '../../features/attachments/index.ts'
import { importedMediaMessageOf, usePostMediaMessage } from '../../features/conversations/index.ts'

/** Videos that the service imported before there was a conversation to put them in. */
export function useImportedVideoQueue({ importedVideos }: SharedAttachments) {
  const { t } = useTranslation('workspace')
  const { mutate: post } = usePostMediaMessage()
  const kept = () => importedVideos.of(HOME_COMPOSER)
  const setKept = (videos: readonly ImportedVideo[]) => importedVideos.set(HOME_COMPOSER, videos)
  const pending = useSyncExternalStore(importedVideos.subscribe, kept)
  const queued = useRef<ImportedVideo[]>([])
  const takenForStart = useRef<ImportedVideo[]>([])

  return {
    pending,
    keep: (video: ImportedVideo) => setKept([...kept(), video]),
    remove: (mediaId: string) => setKept(kept().filter((video) => video.mediaId !== mediaId)),
    /** For one that arrives while a start is under way. */
    queue: (video: ImportedVideo) => void queued.current.push(video),
    takeForStart(): readonly ImportedVideo[] {
      takenForStart.current = [...pending]
      setKept([])
      return pending
    },
    postQueuedInto(conversationId: string): void {
      takenForStart.current = []
      const videos = queued.current.splice(0)
      if (videos.length > 0)
        post(importedMediaMessageOf(conversationId, videos, { shouldReply: false }))
    },
    keepAfterFailedStart(): void {
      const videos = [...takenForStart.current.splice(0), ...queued.current.splice(0)]
      if (videos.length === 0) return
      setKept([...kept(), ...videos])
      showToast({ status: 'alert', title: t('import_sheet.kept_in_composer') })
    },
  }
}
