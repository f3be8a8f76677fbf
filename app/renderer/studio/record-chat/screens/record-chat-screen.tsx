import { useState } from 'react'

import { ChatPageFrame, ChatPanelFrame } from '../../../features/chat-kit/index.ts'
import { trackLocalMediaAdded } from '../../../features/uploads/index.ts'
import { useWorkspacePanels } from '../../../shell/panels/index.ts'
import type { StudioTool } from '../../proposal/index.ts'
import { useRecordChat } from '../chat/index.ts'
import { useRecordingProject } from '../hand-over/index.ts'
import { RecordChatColumn } from './record-chat-column.tsx'
import { RecordStudioPane } from './record-studio-pane.tsx'
import { useTakeGuard } from './use-take-guard.tsx'

export type RecordChatProps = {
  /** The conversation that the recording joins; without one it starts a new one. */
  conversationId?: string
  onClose: () => void
}

export function RecordChatScreen({ conversationId, onClose }: RecordChatProps) {
  const chat = useRecordChat()
  const project = useRecordingProject(
    conversationId ? { conversationId, onAttached: onClose } : undefined,
  )
  const { chatWidth, isChatHidden, setChatHidden } = useWorkspacePanels()
  const [tool, setTool] = useState<StudioTool | null>(null)
  const [isSheetOpen, setSheetOpen] = useState(false)
  const guard = useTakeGuard(chat.isRecordingBusy && !project.isSaving)

  function takeVideo(file: File): void {
    trackLocalMediaAdded([file])
    project.createFromVideo(file, chat.recorderScript)
  }

  const column = (
    <RecordChatColumn
      chat={chat}
      project={project}
      split={chat.isSplit ? { onHide: () => setChatHidden(true) } : null}
      onClose={onClose}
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
          isSheetOpen={isSheetOpen}
          onSheetOpenChange={setSheetOpen}
          onClose={() => guard.ask(chat.leaveRecorder)}
        />
      )}
      {guard.question}
    </ChatPageFrame>
  )
}
