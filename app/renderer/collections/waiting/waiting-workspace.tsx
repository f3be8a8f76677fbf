/*
 * Fills the page with a collection's chat while it has no results to show. A given chat takes the
 * whole area below the header; otherwise the placeholder shows the waiting conversation, always in
 * its unready state. The header holds the way back or the sidebar button, the title, and a cancel
 * button where it applies.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { ShimmerText, useIsBelowDesktop } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { SidebarExpandButton } from '../../shell/sidebar/index.ts'
import { BackLink, WorkspaceFrame } from '../frame/index.ts'
import { ChatPlaceholder } from './chat-placeholder.tsx'
import { CollectionCancelRunButton } from './collection-cancel-run-button.tsx'
import { WaitingConversation } from './waiting-conversation.tsx'

/**
 * A null title shows a shimmering text in its place, a null runId means there is nothing to
 * cancel, and an empty chat brings in the placeholder.
 */
type WaitingWorkspaceProps = {
  collectionId: string
  title: string | null
  isEdit: boolean
  runId: string | null
  chat: ReactNode
}

/** A collection that has nothing to show yet: its chat fills the page. */
export function WaitingWorkspace({ runId, chat, ...waiting }: WaitingWorkspaceProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const { home } = useAppPaths()
  const isNarrow = useIsBelowDesktop()
  return (
    <WorkspaceFrame>
      <section aria-label={t('chat')} className="flex min-w-0 flex-1 flex-col">
        <header className="flex h-14 shrink-0 items-center gap-2 px-3">
          {isNarrow ? <BackLink to={home} /> : <SidebarExpandButton />}
          <h1 className="min-w-0 flex-1 truncate text-body-2 font-semibold first:pl-3">
            {waiting.title ?? <ShimmerText className="mx-0">{t('naming')}</ShimmerText>}
          </h1>
          {runId && !chat && (
            <CollectionCancelRunButton runId={runId} collectionId={waiting.collectionId} />
          )}
        </header>
        {chat || (
          <ChatPlaceholder
            layout="page"
            conversation={<WaitingConversation {...waiting} isReady={false} />}
          />
        )}
      </section>
    </WorkspaceFrame>
  )
}
