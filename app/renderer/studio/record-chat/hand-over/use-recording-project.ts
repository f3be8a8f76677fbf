import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { HOME_COMPOSER, useSharedAttachments } from '../../../features/attachments/index.ts'
import {
  channelVideoImportRequest,
  useAssistantUploads,
  textMessageOf,
  useChannelVideoImport,
  useStartConversation,
} from '../../../features/conversations/index.ts'
import type { UploadItem } from '../../../features/uploads/index.ts'
import { importSocialVideo } from '../../../features/video-import/server-import/index.ts'
import { useDomain } from '../../../foundation/api/index.ts'
import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import { useIsMounted } from '../../../shell/use-is-mounted.ts'
import { type FinishedRecording, takesToFiles } from '../../capture/index.ts'
import type { ProposalScript } from '../../capture/script/index.ts'
import { scriptLinesOf } from '../script/index.ts'
import { keepFiles } from './keep-files.ts'

type Attachment = { conversationId: string; onAttached: () => void }

type ChannelVideo = { id: string; title: string }

export type RecordingProject = ReturnType<typeof useRecordingProject>

/** Hands what the record chat came to over to a conversation: the attached one, or a new one. */
export function useRecordingProject(attachment: Attachment | undefined) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const assistant = useTranslation('assistant')
  const { domain } = useDomain()
  const cache = useQueryClient()
  const desktopApp = useDesktopApp()
  const uploads = useAssistantUploads()
  const { takes, texts, local } = useSharedAttachments()!
  const { importChannelVideo } = useChannelVideoImport(attachment?.conversationId ?? '')
  const [isSaving, setSaving] = useState(false)
  /** The page holds the only copy of what is handed over. */
  const [isKeeping, setKeeping] = useState(false)
  const isOpen = useIsMounted()
  useBeforeUnloadGuard(isKeeping)
  const handedOver = useRef<{ items: UploadItem[]; text: string }>(null)
  /** At once: the guard would hold the change of page that follows. */
  const endKeeping = () => flushSync(() => setKeeping(false))
  const forgetStart = () => {
    takes.set(HOME_COMPOSER, [])
    uploads.dropQueuedMessage(HOME_COMPOSER)
  }
  const { start } = useStartConversation({
    onStarted() {
      forgetStart()
      endKeeping()
    },
    onFailed() {
      const kept = takes.of(HOME_COMPOSER)
      const { items = [], text = '' } = handedOver.current ?? {}
      forgetStart()
      for (const { id } of items) uploads.cancel(id)
      setKeeping(false)
      // The studio still holds the parts, so another Finish starts afresh.
      if (isOpen.current) return setSaving(false)
      if (kept.length === 0) return
      local.restore(kept.toReversed())
      texts.set(HOME_COMPOSER, [text, texts.of(HOME_COMPOSER)].filter(Boolean).join('\n'))
      const count = kept.length
      showToast(
        {
          status: 'danger',
          title: assistant.t('thread.import_not_added.title', { count }),
          description: assistant.t('thread.import_not_added.description', { count }),
        },
        { duration: Infinity },
      )
    },
  })
  const importing = useMutation({
    mutationFn: (video: ChannelVideo) =>
      importSocialVideo(domain, cache, channelVideoImportRequest(video)),
  })

  async function handOver(
    files: File[],
    script: ProposalScript | null,
    isWanted = () => true,
  ): Promise<void> {
    setSaving(true)
    importing.reset()
    setKeeping(true)
    const traces = await keepFiles(files, desktopApp)
    if (!isWanted()) return
    if (!traces.includes(undefined)) setKeeping(false)
    const items = uploads.enqueue(files).map((item, index) => ({ ...item, trace: traces[index] }))
    const lines = scriptLinesOf(script)
    const text = lines ? t('edit_request_with_script', { script: lines }) : t('edit_request')
    handedOver.current = { items, text }
    if (!attachment) {
      // Until the conversation exists, the home composer would get them back.
      const found = traces.flatMap((trace) => trace ?? [])
      takes.set(HOME_COMPOSER, found)
      uploads.queueMessage(HOME_COMPOSER, textMessageOf(text))
      return start({ text, items })
    }
    uploads.addBatch(attachment.conversationId, items, { shouldReply: false })
    uploads.holdText(attachment.conversationId, text)
    endKeeping()
    attachment.onAttached()
  }

  function createFromChannelVideo(video: ChannelVideo): void {
    if (attachment) {
      importChannelVideo(video)
      return attachment.onAttached()
    }
    setSaving(true)
    importing.mutate(video, {
      // The chat and any parts in the studio are there to go on with.
      onError: () => setSaving(false),
      onSuccess: ({ mediaId }) =>
        start({
          text: t('clips_request'),
          items: [],
          imported: [{ mediaId, name: video.title }],
        }),
    })
  }

  return {
    isSaving,
    isKeeping,
    hasFailed: importing.isError,
    create: (recording: FinishedRecording, script: ProposalScript | null) =>
      // Whoever leaves before it is on disk has been told that this ends it.
      handOver(takesToFiles(recording), script, () => isOpen.current),
    createFromVideo: (file: File, script: ProposalScript | null) => handOver([file], script),
    createFromChannelVideo,
  }
}
