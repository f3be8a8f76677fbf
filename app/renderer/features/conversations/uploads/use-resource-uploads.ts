import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'

import type { UploadItem } from '../../uploads/index.ts'
import {
  useConversationResources,
  useResourceAddFailureMessage,
} from '../conversation-resources.ts'
import { isUploadFailed, isUploadReady } from './upload-status.ts'
import { useUploadFailureToast } from './use-upload-failure-toast.ts'

/** One whose upload failed stays pending. */
export type ResourceUpload = {
  itemId: string
  conversationId: string
  outcome: 'pending' | 'added' | 'refused'
}

export function useResourceUploads(items: readonly UploadItem[]) {
  const [resourceUploads, setResourceUploads] = useState<readonly ResourceUpload[]>([])
  const handled = useRef(new Set<string>())
  const { add } = useConversationResources()
  const showUploadFailure = useUploadFailureToast()
  const showRefusal = useResourceAddFailureMessage()

  const finish = useEffectEvent(
    async (conversationId: string, { id, file, state, mediaId }: UploadItem) => {
      if (state.status === 'failed') return showUploadFailure(file.name, state.code)
      const outcome = await add.mutateAsync({ conversationId, mediaId: mediaId! }).then(
        () => 'added' as const,
        (error: unknown) => {
          showRefusal(error, file.name)
          return 'refused' as const
        },
      )
      setResourceUploads((all) =>
        all.map((upload) => (upload.itemId === id ? { ...upload, outcome } : upload)),
      )
    },
  )

  useEffect(() => {
    for (const { itemId, conversationId } of resourceUploads) {
      const item = items.find(({ id }) => id === itemId)
      if (!item || handled.current.has(itemId) || !(isUploadFailed(item) || isUploadReady(item)))
        continue
      handled.current.add(itemId)
      void finish(conversationId, item)
    }
  }, [resourceUploads, items])

  const addResourceUploads = useCallback((conversationId: string, added: readonly UploadItem[]) => {
    setResourceUploads((all) => [
      ...all,
      ...added.map(({ id }) => ({ itemId: id, conversationId, outcome: 'pending' as const })),
    ])
  }, [])

  return { resourceUploads, addResourceUploads }
}
