import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  importedMediaMessageOf,
  type ImportedVideo,
  usePostMediaMessage,
} from '../../features/conversations/index.ts'

/** Videos that the service imported before there was a conversation to put them in. */
export function useImportedVideoQueue() {
  const { t } = useTranslation('workspace')
  const { mutate: post } = usePostMediaMessage()
  const [pending, setPending] = useState<readonly ImportedVideo[]>([])
  const queued = useRef<ImportedVideo[]>([])
  const takenForStart = useRef<ImportedVideo[]>([])

  return {
    pending,
    keep: (video: ImportedVideo) => setPending((kept) => [...kept, video]),
    remove: (mediaId: string) =>
      setPending((kept) => kept.filter((video) => video.mediaId !== mediaId)),
    /** For one that arrives while a start is under way. */
    queue: (video: ImportedVideo) => void queued.current.push(video),
    takeForStart(): readonly ImportedVideo[] {
      takenForStart.current = [...pending]
      setPending([])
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
      setPending((kept) => [...kept, ...videos])
      showToast({ status: 'alert', title: t('import_sheet.kept_in_composer') })
    },
  }
}
