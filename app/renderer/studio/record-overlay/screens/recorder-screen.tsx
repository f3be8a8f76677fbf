/*
 * Puts together the recording screen: the stage in the shared frame, with controls above and
 * toolbar below, plus the dialogs and teleprompter that lie over it. The parts don't talk to each
 * other directly but meet in the recording context, where one sets a flag and another shows
 * itself.
 */
import { Trash2Icon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../../design-system/index.ts'
import { FloatingTeleprompter } from '../../../features/capture/index.ts'
import { useRecordingContext } from '../recording/index.ts'
import { RecorderToolbar } from '../toolbar/index.ts'
import { RecordOverlayLayout } from './record-overlay-layout.tsx'
import { RecorderControls } from './recorder-controls.tsx'
import { RecorderStage } from './recorder-stage.tsx'

export function RecorderScreen({ onBack }: { onBack: () => void }) {
  const { rewindClip, renderTrimModal, handleRewindClose, handleRewindSave } = useRecordingContext()
  // The trim dialog is called as a plain function, and only while a clip exists. It must therefore
  // return an element and use no hooks directly, since these would join this component's own and
  // change their number between renders.
  return (
    <>
      <RecordOverlayLayout
        onBack={onBack}
        controls={<RecorderControls />}
        footer={<RecorderToolbar />}
      >
        <RecorderStage />
      </RecordOverlayLayout>
      <DiscardDialog />
      <StudioTeleprompter />
      {rewindClip &&
        renderTrimModal?.({
          clip: rewindClip,
          onClose: handleRewindClose,
          onSave: handleRewindSave,
        })}
    </>
  )
}

/**
 * Opened by the flag that the delete button sets. Nothing is discarded until the user confirms;
 * cancelling just resets the flag.
 */
function DiscardDialog() {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { rec, showDiscardConfirm, setShowDiscardConfirm } = useRecordingContext()
  return (
    <StatusDialogModal
      raiseAboveModal
      open={showDiscardConfirm}
      onOpenChange={setShowDiscardConfirm}
      status="danger"
      icon={<Trash2Icon />}
      title={t('discard_dialog_title')}
      description={t('discard_dialog_description')}
      closeLabel={t('discard_dialog_cancel')}
      cancelLabel={t('discard_dialog_cancel')}
      confirmLabel={t('discard_dialog_confirm')}
      onConfirm={() => {
        rec.discardRecording()
        setShowDiscardConfirm(false)
      }}
    />
  )
}

/**
 * The text belongs to the owner and the open flag to the provider, so closing the teleprompter
 * doesn't lose what was typed.
 */
function StudioTeleprompter() {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { prompterOpen, setPrompterOpen, prompterText, onPrompterTextChange } =
    useRecordingContext()
  return (
    <FloatingTeleprompter
      open={prompterOpen}
      onClose={() => setPrompterOpen(false)}
      text={prompterText}
      onTextChange={onPrompterTextChange}
      labels={{
        close: t('back'),
        placeholder: t('prompter_placeholder'),
        speed: t('prompter_speed'),
        rewind: t('prompter_rewind'),
        forward: t('prompter_forward'),
        play: t('prompter_play'),
        pause: t('prompter_pause'),
        fontSmaller: t('prompter_font_smaller'),
        fontLarger: t('prompter_font_larger'),
      }}
    />
  )
}
