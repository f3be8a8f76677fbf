import { type ReactNode, useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { useMediaQuery } from '../../design-system/index.ts'
import { UnsavedClipNotice } from '../../features/clip-documents/index.ts'
import {
  isReadyResult,
  resultProjectId,
  sortClipResults,
} from '../../features/collection-results/index.ts'
import { useWorkspacePanels } from '../../shell/panels/index.ts'
import { CollectionHeaderMenu } from '../actions/index.ts'
import {
  EmptyResultsState,
  MainArea,
  ResultStepper,
  StageFrame,
  WorkspaceChatColumn,
  WorkspaceFrame,
  WorkspaceHeader,
} from '../frame/index.ts'
import { ResultsRail } from '../results/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { ChatPlaceholder, WaitingConversation } from '../waiting/index.ts'
import { ResultAction } from './result-action.tsx'
import { StageWithTools } from './stage-with-tools.tsx'
import { useArrivalMotion } from './use-arrival-motion.ts'

export type WorkspaceLayoutProps = {
  screen: CollectionScreen
  chat: ReactNode
  stage: ReactNode
  /** The body of the open tool. */
  tool: ReactNode
  /** The page waited for these results. */
  isArriving: boolean
  /** They are the first thing that it shows since then. */
  isFirstView: boolean
  /** Null until the person has chosen between the outputs and the chat. */
  outputsChoice: boolean | null
  chooseOutputs: (isOpen: boolean) => void
}

export function WorkspaceLayout({
  screen,
  chat,
  stage,
  tool,
  isArriving,
  isFirstView,
  outputsChoice,
  chooseOutputs,
}: WorkspaceLayoutProps) {
  const { t } = useTranslation('collection_v2')
  const { collection, keptResults, selected, clipSort, touchedIds } = screen
  const { chatRef, mainRef } = useArrivalMotion(isArriving && isFirstView)
  const { isChatHidden, showChat } = useChatRoom(screen)
  const ordered = useMemo(
    () => [...keptResults.edited, ...sortClipResults(keptResults.clips, clipSort, touchedIds)],
    [keptResults, clipSort, touchedIds],
  )
  // Were each step to put its clip first, "next" would go to and fro between two clips.
  const step = (id: string) => screen.select(id, { keepsOrder: clipSort === 'recent' })
  const isBuilding = collection.status === 'BUILDING'
  const editedProjectId = selected && resultProjectId(selected)
  const arrival = isArriving && (
    <WaitingConversation
      collectionId={collection.id}
      title={collection.name}
      isEdit={keptResults.edited.length > 0}
      isReady
    />
  )
  return (
    <WorkspaceFrame>
      <WorkspaceChatColumn
        ref={chatRef}
        isHidden={isChatHidden}
        results={keptResults}
        isGenerating={isBuilding || Boolean(collection.activeRunId)}
        isEditGenerating={collection.requestedOperationTypeCounts.FULL > 0}
        isOutputsOpen={outputsChoice ?? screen.offersClips}
        onOutputsOpenChange={chooseOutputs}
        menu={<CollectionHeaderMenu screen={screen} />}
        outputs={<ResultsRail screen={screen} isSheet />}
        chat={chat || <ChatPlaceholder conversation={arrival} />}
      />
      <MainArea ref={mainRef}>
        <WorkspaceHeader
          title={selected?.title || collection.name || t('header.untitled')}
          stepper={<ResultStepper results={ordered} selected={selected} onSelect={step} />}
          editorHref={selected && isReadyResult(selected) ? screen.editorHref : null}
          isChatHidden={isChatHidden}
          onShowChat={showChat}
          notice={editedProjectId && <UnsavedClipNotice projectId={editedProjectId} />}
          action={<ResultAction screen={screen} />}
        />
        <StageFrame>
          {selected ? (
            <StageWithTools screen={screen} result={selected} stage={stage} tool={tool} />
          ) : (
            <EmptyResultsState isBuilding={isBuilding} />
          )}
        </StageFrame>
      </MainArea>
    </WorkspaceFrame>
  )
}

/** In a small window the chat gives way to an open tool, or the two would leave no stage. */
function useChatRoom({ layout }: CollectionScreen) {
  const { isChatHidden, setChatHidden } = useWorkspacePanels()
  const givesWay = useMediaQuery('(max-width: 1319px)') && layout.tool !== null
  function showChat(): void {
    setChatHidden(false)
    if (givesWay) layout.closeTool()
  }
  return { isChatHidden: isChatHidden || givesWay, showChat }
}
