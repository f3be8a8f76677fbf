import { useState } from 'react'

import type { ChatProject } from '../../assistant/conversation/index.ts'
import { ProjectChat } from '../../assistant/conversation/project-chat.tsx'
import { useIsBelowDesktop, useMovable } from '../../design-system/index.ts'
import { EmptyResultsState } from '../frame/index.ts'
import {
  ConversationWorkspaceLayout,
  type LayoutProps,
  MobileConversationWorkspace,
} from './conversation-layouts.tsx'
import { WorkspaceResultStage } from './workspace-result-stage.tsx'

type ConversationWorkspaceProps = Pick<LayoutProps, 'outputs' | 'conversationId' | 'name'> & {
  /** What the chat is about. */
  subject: ChatProject | null
}

/** The stage and the chat live on when the window gets narrow or wide. */
export function ConversationWorkspace({ subject, ...page }: ConversationWorkspaceProps) {
  const isNarrow = useIsBelowDesktop()
  const { selected, isGenerating } = page.outputs
  const [outputsChoice, chooseOutputs] = useState<boolean | null>(null)
  const chat = useMovable(
    <ProjectChat conversationId={page.conversationId} project={subject} />,
    isNarrow,
  )
  const stage = useMovable(
    selected ? (
      <WorkspaceResultStage projectId={selected.id} />
    ) : (
      <EmptyResultsState isBuilding={isGenerating} />
    ),
    isNarrow,
  )
  const places = { ...page, chat: chat.place, stage: stage.place }
  return (
    <>
      {chat.source}
      {stage.source}
      {isNarrow ? (
        <MobileConversationWorkspace {...places} />
      ) : (
        <ConversationWorkspaceLayout
          {...places}
          outputsChoice={outputsChoice}
          chooseOutputs={chooseOutputs}
        />
      )}
    </>
  )
}
