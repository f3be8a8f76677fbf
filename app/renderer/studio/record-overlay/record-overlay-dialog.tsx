import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Dialog,
  DialogContent,
  DialogPortal,
  useIsBelowDesktop,
} from '../../design-system/index.ts'
import { useLeaveQuestion } from '../../shell/leave-conditions.ts'
import { MobileRecorderFrame } from '../phone/index.ts'
import type { Orientation } from './geometry/index.ts'
import type { RecordMode } from './recorder/index.ts'
import { type RecordingHandlers, RecordingProvider } from './recording/index.ts'
import { ExitConfirmDialog, ModeScreen, RecorderScreen } from './screens/index.ts'

export type RecordOverlayDialogProps = RecordingHandlers & {
  open: boolean
  /** What the mode screen starts with. */
  orientation?: Orientation
  /** The caller already holds recordings of this visit. */
  hasRecordings?: boolean
  /** With it, leaving asks first once something was recorded. */
  onDiscardAndExit?: () => void
}

export function RecordOverlayDialog({ open, ...props }: RecordOverlayDialogProps) {
  return open && <OpenRecordOverlay {...props} />
}

function OpenRecordOverlay({
  orientation: firstOrientation = 'landscape',
  hasRecordings = false,
  onDiscardAndExit,
  ...given
}: Omit<RecordOverlayDialogProps, 'open'>) {
  const { t } = useTranslation('studio')
  const isCompact = useIsBelowDesktop()
  const [mode, setMode] = useState<RecordMode>()
  const [orientation, setOrientation] = useState(firstOrientation)
  const [hasContent, setHasContent] = useState(false)
  const [hasHandedOn, setHandedOn] = useState(false)
  const [isAskingToLeave, setAskingToLeave] = useState(false)
  const handlers: RecordingHandlers = {
    ...given,
    onRecordingFile(...recording) {
      given.onRecordingFile(...recording)
      setHandedOn(true)
    },
  }

  function goBack(): void {
    if (onDiscardAndExit && (hasRecordings || hasContent)) setAskingToLeave(true)
    else if (mode) setMode(undefined)
    else handlers.onClose()
  }

  return (
    <Dialog open onOpenChange={goBack}>
      <DialogPortal>
        <DialogContent
          size="fullscreen"
          aria-labelledby="record-overlay-title"
          className="border-0 bg-background p-0 outline-none not-has-data-dialog-footer:pb-0"
        >
          {mode ? (
            <RecordingProvider
              {...handlers}
              mode={mode}
              orientation={orientation}
              onHasContentChange={setHasContent}
            >
              <RecorderScreen onBack={goBack} />
            </RecordingProvider>
          ) : isCompact || hasContent ? (
            // A recorder that holds something stays, however the window changes.
            <>
              <h1 id="record-overlay-title" className="sr-only">
                {t('record_overlay.page_title')}
              </h1>
              <MobileRecorderFrame {...handlers} onHasContentChange={setHasContent} />
            </>
          ) : (
            <ModeScreen
              orientation={orientation}
              onOrientationChange={setOrientation}
              onChoose={setMode}
              onBack={goBack}
            />
          )}
          {hasContent && <PageChangeQuestion losesOnlyRest={hasHandedOn} />}
          {onDiscardAndExit && (
            <ExitConfirmDialog
              open={isAskingToLeave}
              onOpenChange={setAskingToLeave}
              onConfirmLeave={onDiscardAndExit}
              losesOnlyRest={hasHandedOn}
            />
          )}
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

/** Asks before a change of page ends the recording. */
function PageChangeQuestion({ losesOnlyRest }: { losesOnlyRest: boolean }) {
  const { isAsked, leave, stay } = useLeaveQuestion()
  return (
    <ExitConfirmDialog
      open={isAsked}
      onOpenChange={stay}
      onConfirmLeave={leave}
      losesOnlyRest={losesOnlyRest}
    />
  )
}
