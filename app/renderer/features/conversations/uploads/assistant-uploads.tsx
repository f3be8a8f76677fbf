import { useQueryClient } from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useState,
  useSyncExternalStore,
} from 'react'

import type { OutgoingMessage } from '../../../foundation/api/index.ts'
import { useRunningWorkNote } from '../../../shell/interrupted-work/index.ts'
import { useRunningWorkLoss } from '../../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import { createUnsentParts, SharedAttachmentsProvider } from '../../attachments/index.ts'
import { isAcceptedResourceFile, type UploadItem, useMediaUploads } from '../../uploads/index.ts'
import { cachedConversation } from '../conversation-cache.ts'
import { isOnlyResumed, usePostMediaMessage } from '../media-messages.ts'
import { textOfMessage } from '../turns/outgoing-message.ts'
import { withoutProjectHeaders } from '../turns/project-header.ts'
import { appendQueuedText } from '../turns/queued-text.ts'
import { createUploadBatches } from './upload-batches.ts'
import { isOnlyCopy, isUploadInFlight, itemsOf } from './upload-status.ts'
import { useReplaceRunMedia } from './use-replace-run-media.ts'
import { useResourceUploads } from './use-resource-uploads.ts'

export type AssistantUploads = ReturnType<typeof useAssistantUploadsState>

const AssistantUploadsContext = createContext<AssistantUploads | null>(null)

export function useAssistantUploads(): AssistantUploads {
  const uploads = useContext(AssistantUploadsContext)
  if (!uploads)
    throw new Error('The assistant screens need an AssistantUploadsProvider above the routes')
  return uploads
}

/** Keeps uploads, and the attachments that lead to them, going while the person moves between screens. */
export function AssistantUploadsProvider({ children }: { children: ReactNode }) {
  const uploads = useAssistantUploadsState()
  const holdsRecording = uploads.items.some((item) => isOnlyCopy(item, uploads.batches))
  useBeforeUnloadGuard(holdsRecording || uploads.items.some(isUploadInFlight))
  useRunningWorkLoss(holdsRecording, 'recording')
  const sending = uploads.batches.find(({ itemIds }) =>
    itemsOf(itemIds, uploads.items).some(isUploadInFlight),
  )
  useRunningWorkNote('upload', sending?.conversationId)
  return (
    <AssistantUploadsContext value={uploads}>
      <SharedAttachmentsProvider outbox={uploads}>{children}</SharedAttachmentsProvider>
    </AssistantUploadsContext>
  )
}

function useAssistantUploadsState() {
  const queue = useMediaUploads({ acceptsFile: isAcceptedResourceFile })
  return {
    ...queue,
    ...useUploadBatches(queue.items),
    ...useQueuedMessages(),
    ...useReplaceRunMedia(queue),
    ...useResourceUploads(queue),
  }
}

function useUploadBatches(items: readonly UploadItem[]) {
  const { mutateAsync } = usePostMediaMessage()
  const cache = useQueryClient()
  const [store] = useState(() =>
    createUploadBatches(async (message) => {
      const conversation = cachedConversation(cache, message.conversationId)
      if (!isOnlyResumed(message, conversation)) await mutateAsync(message)
    }),
  )
  const batches = useSyncExternalStore(store.subscribe, store.list)
  useEffect(() => {
    // A batch added since this render may hold items that this render does not know.
    if (batches === store.list()) void store.postNext(items)
  }, [store, batches, items])
  return { batches, addBatch: store.add, retryBatch: store.retry }
}

function useQueuedMessages() {
  const [queue] = useState(() => createUnsentParts<OutgoingMessage | null>(null))
  const queuedMessages = useSyncExternalStore(queue.subscribe, queue.all)
  const dropQueuedMessage = useCallback(
    (conversationId: string) => queue.set(conversationId, null),
    [queue],
  )
  const holdText = useCallback(
    (conversationId: string, text: string) =>
      queue.set(conversationId, appendQueuedText(queue.of(conversationId), text)),
    [queue],
  )
  const takeHeldText = useCallback(
    (conversationId: string) => {
      const held = queue.of(conversationId)
      queue.set(conversationId, null)
      return held ? withoutProjectHeaders(textOfMessage(held)) : ''
    },
    [queue],
  )
  return { queuedMessages, queueMessage: queue.set, dropQueuedMessage, holdText, takeHeldText }
}
