import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { BottomSheet, cn, useIsBelowDesktop } from '../../../design-system/index.ts'
import { useProposalRecorder } from '../../capture/index.ts'
import {
  PrompterSettingsPanel,
  type PrompterSize,
  ProposalStudioView,
  type StudioTool,
} from '../../proposal/index.ts'
import type { RecordChat } from '../chat/index.ts'
import { type RecordingProject, trackRecordingAdded } from '../hand-over/index.ts'
import { EMPTY_RECORDER_SCRIPT, scriptTextOf } from '../script/index.ts'
import { SETTLING_EASE } from './entrances.ts'
import { ScriptBeatsEditor } from './script-beats-editor.tsx'

type RecordStudioPaneProps = {
  chat: RecordChat
  project: RecordingProject
  /** Shown in a sheet where the window has no room for it beside the studio. */
  column: ReactNode
  tool: StudioTool | null
  onToolChange: (tool: StudioTool | null) => void
  isChatHidden: boolean
  onShowChat: () => void
  isSheetOpen: boolean
  onSheetOpenChange: (isOpen: boolean) => void
  onClose: () => void
}

export function RecordStudioPane({
  chat,
  project,
  column,
  isChatHidden,
  onShowChat,
  isSheetOpen,
  onSheetOpenChange,
  ...view
}: RecordStudioPaneProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const isCompact = useIsBelowDesktop()
  const [prompterSize, setPrompterSize] = useState<PrompterSize>('medium')
  const session = useProposalRecorder({
    script: chat.recorderScript ?? EMPTY_RECORDER_SCRIPT,
    canFollowVoice: false,
    isSaving: project.isSaving,
    wpm: chat.wpm,
    onWpmChange: chat.setWpm,
    onBusyChange: chat.setIsRecordingBusy,
    onFinished(recording) {
      const hasScreen = Boolean(session.screen.stream) && session.layout !== 'camera'
      trackRecordingAdded(recording, hasScreen ? 'webcam_and_screen' : 'webcam')
      project.create(recording, chat.recorderScript)
    },
  })
  return (
    <div
      className={cn(
        'flex min-w-0 flex-1 flex-col duration-450 motion-safe:transition-[opacity,translate] starting:translate-x-6 starting:opacity-0',
        SETTLING_EASE,
      )}
    >
      <ProposalStudioView
        {...view}
        session={session}
        breadcrumb={t('new_recording')}
        title={chat.idea || t('without_script_title')}
        scriptPanel={
          chat.script && (
            <>
              <PrompterSettingsPanel
                session={session}
                size={prompterSize}
                onSizeChange={setPrompterSize}
              />
              <ScriptBeatsEditor
                script={chat.script}
                wpm={session.wpm}
                onBeatChange={chat.editBeat}
              />
            </>
          )
        }
        chat={{
          isHidden: isChatHidden,
          onShow: onShowChat,
          onOpenMobile: () => onSheetOpenChange(true),
        }}
        prompterSize={prompterSize}
        scriptEditing={{ text: scriptTextOf(chat.script), onSave: chat.replaceText }}
        // The uploads go on in the conversation, so there is no progress to wait for here.
        saving={project.isSaving ? { progress: 100, hasFailed: project.hasFailed } : undefined}
      />
      <BottomSheet
        open={isCompact && isSheetOpen}
        onOpenChange={onSheetOpenChange}
        title={t('label')}
        className="h-[75dvh] not-has-data-dialog-footer:pb-[env(safe-area-inset-bottom)]"
      >
        {column}
      </BottomSheet>
    </div>
  )
}
