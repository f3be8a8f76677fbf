/*
 * Uploads files and adds each to the resources of its conversation once it is ready. New files and
 * restored ones both go through `startUploads`, which lists them as pending; an effect then passes
 * every item that is ready or has failed to `finish`, once. Until that is done, a trace of the
 * file is kept under the id of its upload.
 */
import {
  useCallback,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'

import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import { fileOfMark } from '../../attachments/index.ts'
import type { MediaUploads, UploadItem } from '../../uploads/index.ts'
import {
  useConversationResources,
  useResourceAddFailureMessage,
} from '../conversation-resources.ts'
import { createResourceTraces, type ResourceTrace } from './resource-traces.ts'
import { isUploadFailed, isUploadReady } from './upload-status.ts'
import { useUploadFailureToast } from './use-upload-failure-toast.ts'

/** One whose upload failed stays pending. */
export type ResourceUpload = {
  itemId: string
  conversationId: string
  outcome: 'pending' | 'added' | 'refused'
}

export function useResourceUploads({ items, enqueue }: Pick<MediaUploads, 'items' | 'enqueue'>) {
  const desktopApp = useDesktopApp()
  // The initializer runs on mount only; a store made on each render would lose the traces.
  const [traces] = useState(() => createResourceTraces(desktopApp))
  const resourceTraces = useSyncExternalStore(traces.subscribe, traces.all)
  const [resourceUploads, setResourceUploads] = useState<readonly ResourceUpload[]>([])
  const handled = useRef(new Set<string>())
  const { add } = useConversationResources()
  const showUploadFailure = useUploadFailureToast()
  const showRefusal = useResourceAddFailureMessage()

  const finish = useEffectEvent(
    async (conversationId: string, { id, file, state, mediaId }: UploadItem) => {
      if (state.status === 'failed') return showUploadFailure(file.name, state.code)
      // `mediaId` is set here: the effect passes on only failed items, which have returned above,
      // and ready ones, which have an id.
      const outcome = await add.mutateAsync({ conversationId, mediaId: mediaId! }).then(
        () => 'added' as const,
        (error: unknown) => {
          // Handled here, so the promise still resolves and the trace is forgotten after a refusal
          // too.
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
      // Marked before the request, as `items` may change while it runs and the resource would be
      // added again.
      handled.current.add(itemId)
      void finish(conversationId, item).then(() => traces.forget(conversationId, itemId))
    }
  }, [resourceUploads, items, traces])

  const startUploads = useCallback((conversationId: string, added: readonly UploadItem[]) => {
    setResourceUploads((all) => [
      ...all,
      ...added.map(({ id }) => ({ itemId: id, conversationId, outcome: 'pending' as const })),
    ])
  }, [])
  const addResourceUploads = useCallback(
    (conversationId: string, added: readonly UploadItem[]) => {
      startUploads(conversationId, added)
      // Not awaited: the traces without marks are stored before its first wait, and the marks
      // follow.
      void traces.keep(conversationId, added)
    },
    [startUploads, traces],
  )

  /** Goes on with the resources that an earlier page was uploading. */
  const restoreResources = (conversationId: string, lost: readonly ResourceTrace[]): void => {
    for (const { title, mark } of lost) {
      const id = crypto.randomUUID()
      traces.add(conversationId, [{ id, title, mark }])
      fileOfMark(mark, title, desktopApp)
        .then(
          (file) => {
            const added = enqueue([file])
            // Stored under the id of the new upload before `finally` drops the first trace, so the
            // file has a trace throughout.
            traces.add(conversationId, [{ id: added[0]!.id, title, mark }])
            startUploads(conversationId, added)
          },
          () => showUploadFailure(title, 'original-missing'),
        )
        .finally(() => traces.forget(conversationId, id))
    }
  }

  return { resourceUploads, addResourceUploads, resourceTraces, restoreResources }
}
