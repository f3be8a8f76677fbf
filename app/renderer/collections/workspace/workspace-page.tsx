import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ProjectChat } from '../../assistant/conversation/project-chat.tsx'
import { useFlushBeforeSending } from '../../clip-tools/document/index.ts'
import { ResultTranscriptContext } from '../../clip-tools/studio/index.ts'
import { ClipsStudioProvider } from '../../clip-tools/studio/provider/index.ts'
import { useIsBelowDesktop, useMovable } from '../../design-system/index.ts'
import { allResultsOf, isAwaitingFirstResult } from '../../features/collection-results/index.ts'
import { useTabTitleStatus } from '../../shell/page/index.ts'
import { CollectionDialogs } from '../actions/index.ts'
import { type LoadedCollection, useCollectionScreen } from '../screen/index.ts'
import { WaitingWorkspace } from '../waiting/index.ts'
import { ResultsWorkspace } from './results-workspace.tsx'

const OUTCOMES = { BUILDING: null, COMPLETED: 'done', FAILED: 'failed' } as const

export function WorkspacePage(loaded: LoadedCollection) {
  const { t } = useTranslation()
  const screen = useCollectionScreen(loaded)
  const beforeSending = useFlushBeforeSending()
  const isNarrow = useIsBelowDesktop()
  const { collection, results } = screen
  const { status, conversationId } = collection

  const isWaiting = isAwaitingFirstResult(status, results)
  const [isArriving, setArriving] = useState(isWaiting)
  if (isWaiting && !isArriving) setArriving(true)

  const isWorking = status === 'BUILDING'
  const title = collection.name || (isWorking ? null : t('collection_v2:header.untitled'))
  useTabTitleStatus({
    name: title ?? t('workspace:project.naming'),
    isWorking,
    outcome: OUTCOMES[status],
  })

  const isChatAlone =
    isWaiting || (status === 'FAILED' && allResultsOf(results).length === 0 && !!conversationId)
  const chat = useMovable(
    conversationId && (
      <ProjectChat
        conversationId={conversationId}
        project={isWaiting ? null : screen.chatProject}
        layout={isChatAlone ? 'page' : 'column'}
        beforeSending={beforeSending}
      />
    ),
    isChatAlone ? 'alone' : isNarrow,
  )
  return (
    <>
      {chat.source}
      {isChatAlone ? (
        <WaitingWorkspace
          collectionId={collection.id}
          title={title}
          isEdit={collection.requestedOperationTypeCounts.FULL > 0}
          runId={collection.activeRunId}
          chat={chat.place}
        />
      ) : (
        <ClipsStudioProvider
          collection={{ id: collection.id, originRunId: screen.originRunId }}
          projectId={screen.selected?.projectId ?? null}
        >
          <ResultTranscriptContext value={screen.transcript}>
            <ResultsWorkspace
              screen={screen}
              chat={chat.place}
              isNarrow={isNarrow}
              isArriving={isArriving}
            />
            <CollectionDialogs screen={screen} />
          </ResultTranscriptContext>
        </ClipsStudioProvider>
      )}
    </>
  )
}
