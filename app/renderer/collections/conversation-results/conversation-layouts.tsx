/*
 * Arranges a conversation's outputs, chat and stage for wide and for phone screens. Both layouts
 * receive the chat and stage ready-made and read the list and selection from the same outputs
 * object, so they differ in placement, not in data. The wide one also takes the reader's choice of
 * panel, which its owner holds.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import { useWorkspacePanels } from '../../shell/panels/index.ts'
import {
  BackLink,
  MainArea,
  ResultStepper,
  StageFrame,
  WorkspaceChatColumn,
  WorkspaceFrame,
  WorkspaceHeader,
} from '../frame/index.ts'
import { MobileChatLauncher } from '../phone/index.ts'
import { OutputsList } from './outputs-list.tsx'
import type { WorkspaceOutputs } from './use-workspace-outputs.ts'

export type LayoutProps = {
  outputs: WorkspaceOutputs
  conversationId: string
  name: string
  chat: ReactNode
  /** The selected output. */
  stage: ReactNode
}

type WideLayoutProps = LayoutProps & {
  /** Null until the person has chosen between the outputs and the chat. */
  outputsChoice: boolean | null
  chooseOutputs: (isOpen: boolean) => void
}

export function ConversationWorkspaceLayout(props: WideLayoutProps) {
  const { outputs, conversationId, name, chat, stage, outputsChoice, chooseOutputs } = props
  const locale = useAppLocale()
  const { isChatHidden, setChatHidden } = useWorkspacePanels()
  const { results, selected } = outputs
  // The editor link carries the conversation's id in its query, so the editor's address names the
  // chat it was opened from.
  const query = new URLSearchParams({ conversation: conversationId })
  // Until a choice is made, the outputs panel is open exactly when there are results. The ?? keeps
  // an explicit false, so a reader who closed the panel doesn't see it reopen when results arrive.
  // All results go in as edited ones, with no clips. The header falls back to the conversation's
  // name when nothing is selected or the title is empty, and without a selection there is no
  // editor link.
  return (
    <WorkspaceFrame>
      <WorkspaceChatColumn
        isHidden={isChatHidden}
        results={{ edited: results, clips: [] }}
        isGenerating={outputs.isGenerating}
        isEditGenerating
        isOutputsOpen={outputsChoice ?? results.length > 0}
        onOutputsOpenChange={chooseOutputs}
        outputs={<OutputsList outputs={outputs} />}
        chat={chat}
      />
      <MainArea>
        <WorkspaceHeader
          title={selected?.title || name}
          stepper={
            <ResultStepper results={results} selected={selected} onSelect={outputs.select} />
          }
          editorHref={
            selected && `${appPath('projectEditor', { projectId: selected.id }, locale)}?${query}`
          }
          isChatHidden={isChatHidden}
          onShowChat={() => setChatHidden(false)}
        />
        <StageFrame>{stage}</StageFrame>
      </MainArea>
    </WorkspaceFrame>
  )
}

/**
 * The stage takes the height it needs and the list gets the rest, with a minimum that keeps some
 * of it in view. The chat sits behind a launcher instead of taking a column, and the back link
 * leads to the conversation itself.
 */
export function MobileConversationWorkspace(props: LayoutProps) {
  const { outputs, conversationId, name, chat, stage } = props
  const { t } = useTranslation('collection_v2')
  const locale = useAppLocale()
  return (
    <main className="flex h-dvh flex-col overflow-hidden">
      <header className="flex h-14 shrink-0 items-center gap-1 pr-3 pl-1">
        <BackLink to={appPath('assistantConversation', { conversationId }, locale)} />
        <div className="min-w-0 flex-1">
          <h1 className="truncate text-body-2 font-semibold">{name}</h1>
          <p className="truncate text-caption text-on-surface-muted">{outputs.selected?.title}</p>
        </div>
      </header>
      <div className="flex min-h-0">{stage}</div>
      <div className="flex min-h-40 flex-1 flex-col">
        <h2 className="px-5 text-body-2 font-semibold">
          {t('results.count', { count: outputs.results.length })}
        </h2>
        <OutputsList outputs={outputs} />
      </div>
      <MobileChatLauncher chat={chat} />
    </main>
  )
}
