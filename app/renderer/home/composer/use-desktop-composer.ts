import { skipToken, useQueries } from '@tanstack/react-query'

import {
  HOME_COMPOSER,
  isAttachmentFailed,
  type SharedAttachments,
} from '../../features/attachments/index.ts'
import { useLinkImport } from '../../features/conversations/index.ts'
import { mediaQueryOptions } from '../../features/uploads/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import {
  type ImportProgress,
  socialImportProgressQueryKey,
} from '../../foundation/live-events/index.ts'
import { useComposerStart } from './use-composer-start.ts'
import { useHomeDraft } from './use-home-draft.ts'
import { useImportedVideos } from './use-imported-videos.ts'

export type HomeComposerModel = ReturnType<typeof useDesktopComposer>

export function useDesktopComposer(shared: SharedAttachments) {
  const { local, unclaimed } = shared
  const videos = useImportedVideos(shared)
  const { start, isStarting, sent, takeImported } = useComposerStart(shared, videos)
  const linkImport = useLinkImport(HOME_COMPOSER, takeImported)
  const text = useHomeDraft(shared, linkImport, sent)
  const attachments = sent?.attachments ?? unclaimed
  const importedVideos = sent?.importedVideos ?? videos.pending
  const hasFailedImports = useFailedImports(importedVideos.map(({ mediaId }) => mediaId))
  const hasFailedAttachments =
    hasFailedImports ||
    attachments.some(isAttachmentFailed) ||
    linkImport.importingLinks.some(({ hasFailed }) => hasFailed)
  const canSend =
    !hasFailedAttachments &&
    (text.draft.trim() !== '' || attachments.length + importedVideos.length > 0)
  const isUnderWay = isStarting || sent !== undefined
  return {
    ...text,
    local: { ...local, attachments },
    attachFiles: local.attachFiles,
    linkImport,
    importedVideos,
    removeImportedVideo: isUnderWay ? undefined : videos.remove,
    isCreating: isUnderWay || linkImport.isImporting,
    hasFailedAttachments,
    canSend,
    send(message = text.draft): void {
      if (canSend) start(message)
    },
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
