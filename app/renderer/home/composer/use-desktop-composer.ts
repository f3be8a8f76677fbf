import { skipToken, useQueries } from '@tanstack/react-query'
import { useRef, useState, useSyncExternalStore } from 'react'

import {
  HOME_COMPOSER,
  type ImportedVideo,
  isAttachmentFailed,
  type LocalAttachment,
  type SharedAttachments,
} from '../../features/attachments/index.ts'
import { useStartConversation } from '../../features/conversations/index.ts'
import { mediaQueryOptions } from '../../features/uploads/index.ts'
import type { VideoLink } from '../../features/video-import/links/index.ts'
import {
  type ServerImport,
  useServerImport,
} from '../../features/video-import/server-import/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import {
  type ImportProgress,
  socialImportProgressQueryKey,
} from '../../foundation/live-events/index.ts'
import { useDisposable } from '../../shell/use-disposable.ts'
import { useImportedVideoQueue } from './use-imported-video-queue.ts'

export type HomeComposerModel = ReturnType<typeof useDesktopComposer>

export function useDesktopComposer(shared: SharedAttachments) {
  const { local, unclaimed, texts, importedVideos } = shared
  // The person's own videos stay for the next visit; the rest goes with the composer.
  useDisposable(() => ({
    dispose() {
      texts.set(HOME_COMPOSER, '')
      importedVideos.set(HOME_COMPOSER, [])
    },
  }))
  const videos = useImportedVideoQueue(shared)
  const { start, sent, serverImport } = useComposerStart(shared, videos)
  const text = useLinkTakingDraft(shared, serverImport)
  const attachments = sent?.attachments ?? unclaimed
  const imported = sent?.importedVideos ?? videos.pending
  const hasFailedImports = useFailedImports(imported.map(({ mediaId }) => mediaId))
  const hasFailedAttachments = hasFailedImports || attachments.some(isAttachmentFailed)
  const canSend =
    !hasFailedAttachments && (text.draft.trim() !== '' || attachments.length + imported.length > 0)
  return {
    ...text,
    local: { ...local, attachments },
    attachFiles: local.attachFiles,
    serverImport,
    importedVideos: imported,
    removeImportedVideo: sent ? undefined : videos.remove,
    isCreating: sent !== undefined || serverImport.isImporting,
    hasFailedAttachments,
    canSend,
    send(message = text.draft): void {
      if (canSend) start(message.trim())
    },
  }
}

/** What was sent stays in sight until the conversation's page is there, so that nothing jumps. */
type SentParts = {
  importedVideos: readonly ImportedVideo[]
  /** Since the conversation has them. */
  attachments?: readonly LocalAttachment[]
}

function useComposerStart(
  shared: SharedAttachments,
  videos: ReturnType<typeof useImportedVideoQueue>,
) {
  /** Set at the first press, so that a second one starts nothing; only a failure clears it. */
  const request = useRef<{ heldText: string; conversationId?: string }>(null)
  const [sent, setSent] = useState<SentParts>()
  const { start } = useStartConversation({
    onStarted(conversationId) {
      setSent((parts) => parts && { ...parts, attachments: shared.unclaimed })
      const { heldText } = Object.assign(request.current!, { conversationId })
      shared.claimUnclaimed(conversationId)
      videos.postQueuedInto(conversationId)
      if (heldText) shared.holdText(conversationId, heldText)
    },
    onFailed() {
      request.current = null
      setSent(undefined)
      videos.keepAfterFailedStart()
    },
  })
  const serverImport = useServerImport({
    onImported(video) {
      if (!request.current) return videos.keep(video)
      videos.queue(video)
      if (request.current.conversationId) videos.postQueuedInto(request.current.conversationId)
    },
  })

  return {
    sent,
    serverImport,
    start(text: string): void {
      if (request.current) return
      const heldMediaCount = shared.unclaimed.length
      const isHeld = heldMediaCount > 0 && videos.pending.length === 0
      request.current = { heldText: isHeld ? text : '' }
      setSent({ importedVideos: videos.pending })
      start({
        text: isHeld ? '' : text,
        items: [],
        imported: videos.takeForStart(),
        heldText: text,
        heldMediaCount,
      })
    },
  }
}

/** Video links that are pasted leave the text and become videos; one that is typed stays. */
function useLinkTakingDraft({ local, texts }: SharedAttachments, serverImport: ServerImport) {
  const draft = useSyncExternalStore(texts.subscribe, () => texts.of(HOME_COMPOSER))
  const setText = (text: string) => texts.set(HOME_COMPOSER, text)
  const [importingLinks, setImportingLinks] = useState<readonly VideoLink[]>([])

  function takeLinks(text: string): boolean {
    const { rest, serverLinks, hasVideoLinks } = local.takeVideoLinks(text)
    for (const taken of serverLinks) {
      setImportingLinks((links) => [...links, taken])
      serverImport.importLink(taken.link, null, () =>
        setImportingLinks((links) => links.filter((other) => other !== taken)),
      )
    }
    if (hasVideoLinks) setText(rest)
    return hasVideoLinks
  }

  return {
    draft,
    importingLinks,
    setDraft(value: string): void {
      const isFilledAtOnce = draft === '' && value.trim().length > 1
      if (!isFilledAtOnce || !takeLinks(value)) setText(value)
    },
    /** True when the composer took the paste. */
    pasteIntoDraft: (pasted: string, start: number, end: number) =>
      takeLinks(draft.slice(0, start) + pasted + draft.slice(end)),
  }
}

function useFailedImports(mediaIds: readonly string[]): boolean {
  const { domain } = useDomain()
  const unique = [...new Set(mediaIds)]
  const records = useQueries({
    queries: unique.map((mediaId) => mediaQueryOptions(domain, mediaId)),
  })
  const statuses = useQueries({
    queries: unique.map((mediaId) => ({
      queryKey: socialImportProgressQueryKey(mediaId),
      queryFn: skipToken as typeof skipToken,
      select: (progress: unknown) => (progress as ImportProgress).status,
    })),
  })
  return (
    records.some(({ data }) => data?.import?.status === 'FAILED') ||
    statuses.some(({ data }) => data === 'FAILED')
  )
}
