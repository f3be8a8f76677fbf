import { useState } from 'react'

import { useMediaQuery } from '../../../design-system/index.ts'
import { ChatPageFrame, ChatPanelFrame } from '../../../features/chat-kit/index.ts'
import { trackLocalMediaAdded } from '../../../features/uploads/index.ts'
import type { LogOutLoss } from '../../../shell/log-out.tsx'
import { useWorkspacePanels } from '../../../shell/panels/index.ts'
import { useSidebar } from '../../../shell/sidebar-state/index.ts'
import type { StudioTool } from '../../proposal/index.ts'
import { useRecordChat } from '../chat/index.ts'
import { useRecordingProject } from '../hand-over/index.ts'
import { RecordChatColumn } from './record-chat-column.tsx'
import { RecordStudioPane } from './record-studio-pane.tsx'
import { useTakeGuard } from './use-take-guard.tsx'

export type RecordChatProps = {
  /** The conversation that the recording joins; without one it starts a new one. */
  conversationId?: string
  /** What leaving that conversation would end. */
  chatLoss?: LogOutLoss | false
  onClose: () => void
}

/** The picture, an open tool and the tabs, side by side. */
const STUDIO_WITH_TOOL_WIDTH = 740

/** Where the window cannot hold both, the chat gives way to an open tool, and the picture stays large. */
function useChatOrTool() {
  const { sidebarWidth, chatWidth, isChatHidden, setChatHidden } = useWorkspacePanels()
  const [tool, setTool] = useState<StudioTool | null>(null)
  const taken = chatWidth + (useSidebar().isCollapsed ? 0 : sidebarWidth)
  const isTight = useMediaQuery(`(width < ${taken + STUDIO_WITH_TOOL_WIDTH}px)`)
  return {
    tool,
    setTool,
    chatWidth,
    isChatHidden: isChatHidden || (isTight && tool !== null),
    hideChat: () => setChatHidden(true),
    showChat(): void {
      setChatHidden(false)
      if (isTight) setTool(null)
    },
  }
}

export function RecordChatScreen({ conversationId, chatLoss = false, onClose }: RecordChatProps) {
  const chat = useRecordChat()
  const project = useRecordingProject(
    conversationId ? { conversationId, onAttached: onClose } : undefined,
  )
  const { tool, setTool, chatWidth, isChatHidden, hideChat, showChat } = useChatOrTool()
  const [isSheetOpen, setSheetOpen] = useState(false)
  const guard = useTakeGuard(
    chat.isRecordingBusy && (!project.isSaving || project.isKeeping),
    chatLoss,
  )

  function takeVideo(file: File): void {
    trackLocalMediaAdded([file])
    project.createFromVideo(file, chat.recorderScript)
  }

  const column = (
    <RecordChatColumn
      chat={chat}
      project={project}
      split={chat.isSplit ? { onHide: hideChat } : null}
      leadsBackToChat={conversationId !== undefined}
      onClose={() => guard.ask(onClose)}
      onVideoPicked={(file) => guard.ask(() => takeVideo(file))}
      onChannelVideoPicked={(video) => guard.ask(() => project.createFromChannelVideo(video))}
      onOpenScript={() => {
        setTool('script')
        setSheetOpen(false)
      }}
    />
  )
  return (
    <ChatPageFrame>
      <ChatPanelFrame
        isSplit={chat.isSplit}
        isHidden={chat.isSplit && isChatHidden}
        width={chatWidth}
      >
        {column}
      </ChatPanelFrame>
      {chat.isSplit && (
        <RecordStudioPane
          chat={chat}
          project={project}
          column={column}
          tool={tool}
          onToolChange={setTool}
          isChatHidden={isChatHidden}
          onShowChat={showChat}
          isSheetOpen={isSheetOpen}
          onSheetOpenChange={setSheetOpen}
          // Only the full-screen camera leads back, and it has asked about its parts itself.
          onClose={chat.leaveRecorder}
        />
      )}
      {guard.question}
    </ChatPageFrame>
  )
}
