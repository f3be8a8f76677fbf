import { useMemo, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { trackEvent } from '../../../foundation/analytics/index.ts'
import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import { useDisposable } from '../../../shell/use-disposable.ts'
import { trackLocalMediaAdded } from '../../uploads/index.ts'
import { extractVideoLinks, newVideoLinks, type VideoLink } from '../../video-import/links/index.ts'
import type { AttachmentTrace, LocalAttachment } from '../local-attachment.ts'
import { createAttachmentJobs } from './attachment-jobs.ts'
import { createAttachmentStore } from './attachment-store.ts'

export type TakenVideoLinks = {
  /** The text without its video links. */
  rest: string
  attachmentIds: string[]
  /** Twitch links, which the caller imports on the service. */
  serverLinks: VideoLink[]
  hasVideoLinks: boolean
  hasNonVideoPlatformLink: boolean
}

export type LocalAttachments = {
  isAvailable: boolean
  attachments: readonly LocalAttachment[]
  attachFiles: (files: readonly File[]) => void
  /** The new attachment's id; null when the video is attached already. */
  downloadLink: (source: 'youtube', link: string, title: string | null) => string | null
  /** Of a text that stands in a composer, or that is being sent to a conversation */
  takeVideoLinks: (text: string, sentTo?: string) => TakenVideoLinks
  retry: (attachment: LocalAttachment, chooseCookies: boolean) => void
  remove: (attachment: LocalAttachment) => void
  /** Those that belong to no conversation yet become this one's. */
  adopt: (conversationId: string) => LocalAttachment[]
  update: (id: string, fields: Partial<LocalAttachment>) => void
  /** Attaches what an earlier page held, newest first. */
  restore: (traces: readonly AttachmentTrace[], owner?: string) => void
}

const NO_LINKS = {
  attachmentIds: [],
  serverLinks: [],
  hasVideoLinks: false,
  hasNonVideoPlatformLink: false,
}

/** Videos attached on this computer; outside the desktop application it takes none. */
export function useLocalAttachments({
  ownerOf,
}: { ownerOf?: () => string | undefined } = {}): LocalAttachments {
  const { t } = useTranslation('workspace')
  const desktopApp = useDesktopApp()
  const { store, jobs } = useDisposable(() => {
    const store = createAttachmentStore()
    const jobs = desktopApp.isDesktopApp ? createAttachmentJobs(store, desktopApp) : null
    return { store, jobs, dispose: () => jobs?.dispose() }
  })
  const attachments = useSyncExternalStore(store.subscribe, store.list)

  const operations = useMemo((): Omit<LocalAttachments, 'attachments'> => {
    function withoutAttached(links: VideoLink[], to = ownerOf?.()): VideoLink[] {
      const attached = store
        .list()
        .filter(({ owner }) => owner === to)
        .flatMap(({ link }): VideoLink[] => (link ? [{ source: 'youtube', link }] : []))
      const fresh = newVideoLinks(links, attached)
      if (fresh.length < links.length)
        showToast({ status: 'info', title: t('home.video_already_attached') })
      return fresh
    }

    function download(link: string, title: string | null, to = ownerOf?.()): string {
      trackEvent({ eventName: 'media_added', payload: { media_source: 'youtube' } })
      return jobs!.attachLink(link, title, to)
    }

    return {
      isAvailable: jobs !== null,
      attachFiles(files) {
        trackLocalMediaAdded(files)
        jobs?.attachFiles(files, ownerOf?.())
      },
      downloadLink: (source, link, title) =>
        jobs && withoutAttached([{ source, link }]).length > 0 ? download(link, title) : null,
      takeVideoLinks(text, sentTo) {
        if (!jobs) return { ...NO_LINKS, rest: text }
        const isSent = sentTo !== undefined
        const { links, ...extracted } = extractVideoLinks(text, t('home.this_video'), isSent)
        const { youtube = [], twitch = [] } = Object.groupBy(
          withoutAttached(links, sentTo),
          ({ source }) => source,
        )
        const attachmentIds = youtube.map(({ link }) => download(link, null, sentTo))
        return { ...extracted, attachmentIds, serverLinks: twitch, hasVideoLinks: links.length > 0 }
      },
      retry: (attachment, chooseCookies) => jobs?.retry(attachment, chooseCookies),
      remove: (attachment) => jobs?.remove(attachment),
      adopt: store.adopt,
      update: store.update,
      restore: (traces, owner) => jobs?.restore(traces, owner),
    }
  }, [store, jobs, ownerOf, t])

  return useMemo(() => ({ ...operations, attachments }), [operations, attachments])
}
