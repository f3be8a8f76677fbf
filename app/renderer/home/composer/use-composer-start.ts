import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  HOME_COMPOSER,
  type ImportedVideo,
  type LocalAttachment,
  type SharedAttachments,
} from '../../features/attachments/index.ts'
import {
  useHandOverImportedVideos,
  useStartConversation,
} from '../../features/conversations/index.ts'
import type { ImportedVideos } from './use-imported-videos.ts'

/** What was sent stays in sight until the conversation's page is there, so that nothing jumps. */
export type SentParts = {
  conversationId: string
  text: string
  attachments: readonly LocalAttachment[]
  importedVideos: readonly ImportedVideo[]
}

type Request = {
  draft: string
  heldText: string
  imported: readonly ImportedVideo[]
  conversationId?: string
}

/** Starts a conversation with all that the composer holds. */
export function useComposerStart(shared: SharedAttachments, videos: ImportedVideos) {
  const { t } = useTranslation('workspace')
  const { texts } = shared
  /** Set at the first press, so that a second one starts nothing; only a failure clears it. */
  const request = useRef<Request>(null)
  const [sent, setSent] = useState<SentParts>()
  const handOver = useHandOverImportedVideos()
  const { setCurrentConversation } = shared
  const startedId = sent?.conversationId
  // Home still takes what is dropped until the conversation's page is there.
  useEffect(() => {
    if (!startedId) return undefined
    setCurrentConversation(startedId)
    return () => setCurrentConversation(null)
  }, [startedId, setCurrentConversation])

  const { start, isStarting } = useStartConversation({
    onStarted(conversationId) {
      const { draft, heldText, imported } = Object.assign(request.current!, { conversationId })
      const written = texts.of(HOME_COMPOSER)
      const text = written.startsWith(draft) ? draft : ''
      // Whoever wrote on meanwhile goes on in the conversation.
      texts.set(conversationId, written.slice(text.length))
      const { unclaimed: attachments } = shared
      const importedVideos = videos.now()
      flushSync(() => setSent({ conversationId, text, attachments, importedVideos }))

      texts.set(HOME_COMPOSER, '')
      shared.claimUnclaimed(conversationId)
      if (heldText) shared.holdText(conversationId, heldText)
      videos.clear()
      const late = importedVideos.filter((video) => !imported.includes(video))
      handOver(conversationId, late, { shouldReply: false })
    },
    onFailed() {
      request.current = null
      if (videos.now().length > 0)
        showToast({ status: 'alert', title: t('import_sheet.kept_in_composer') })
    },
  })

  return {
    sent,
    isStarting,
    /** A video that arrives after the start follows into the conversation. */
    takeImported(video: ImportedVideo): void {
      const conversationId = request.current?.conversationId
      if (conversationId) handOver(conversationId, [video], { shouldReply: false })
      else videos.keep(video)
    },
    start(draft: string): void {
      if (request.current || isStarting) return
      const text = draft.trim()
      const imported = videos.now()
      const heldMediaCount = shared.unclaimed.length
      const isHeld = heldMediaCount > 0 && imported.length === 0
      request.current = { draft, imported, heldText: isHeld ? text : '' }
      start({ text: isHeld ? '' : text, items: [], imported, heldText: text, heldMediaCount })
    },
  }
}
