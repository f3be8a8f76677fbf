/*
 * Builds the full-screen phone camera from the viewfinder, its sheets, the playback of the whole
 * take and the progress of saving. The screen state is created once at the top and shared, so a
 * button in the viewfinder can open a sheet that is rendered elsewhere. Recording, parts and
 * playback belong to the session from the props. Progress of saving replaces everything else,
 * except while the take is being watched.
 */
import { ArrowLeftIcon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton, showToast } from '../../../design-system/index.ts'
import { RecordButton } from '../controls/index.ts'
import {
  CameraPermissionOverlay,
  CameraPreview,
  CountdownOverlay,
  LimitPill,
} from '../preview/index.ts'
import { WholeTakePlayback } from '../review/index.ts'
import { SaveProgressPanel } from '../save-progress-panel.tsx'
import type { ProposalStudioViewProps, ScriptEditing } from '../studio-props.ts'
import { StudioToolsDrawer } from '../tools/index.ts'
import { CameraConfirmation, CountdownTimerSheet, PrompterSettingsSheet } from './camera-sheets.tsx'
import { type CameraAction, CameraSideToolbar } from './camera-side-toolbar.tsx'
import { FloatingPrompterPanel } from './floating-prompter-panel.tsx'
import { ScriptEditorSheet } from './script-editor-sheet.tsx'
import { useCameraGestures } from './use-camera-gestures.ts'
import { type CameraScreenState, useCameraScreenState } from './use-camera-screen-state.ts'

/**
 * Script editing is required here, because the editor sheet reads its text and save handler
 * without a check.
 */
type ScreenProps = ProposalStudioViewProps & { scriptEditing: ScriptEditing }

type PartProps = ScreenProps & { screen: CameraScreenState }

export function CameraStudioScreen(props: ScreenProps) {
  const { session, saving } = props
  const screen = useCameraScreenState(props)
  const isWatching = session.isPlaying

  // Called as a plain function and not rendered as a component. A component declared in here would
  // be a new type on each render, so React would remount the viewfinder every time and the
  // prompter would lose its place.
  function contentOf() {
    if (saving && !isWatching) return <SaveProgressPanel {...saving} />
    return (
      <>
        {isWatching && <WholeTakePlayback session={session} />}
        {/* Only hidden meanwhile, so that the prompter keeps its place in the script. */}
        <div className={cn('size-full', isWatching && 'hidden')}>
          <Viewfinder {...props} screen={screen} />
        </div>
        {!isWatching && <CameraSheets {...props} screen={screen} />}
      </>
    )
  }

  // 56.25dvh is 9/16 of the window's height: a window 800px high limits the column to 450px. Below
  // a height of 640px the 360px take over.
  return (
    <div className="size-full min-w-0 flex-1 bg-black text-white">
      {/* A wide window would cut the portrait picture down to a strip, and hide what is recorded. */}
      <div className="relative mx-auto h-full max-w-[max(360px,56.25dvh)]">{contentOf()}</div>
    </div>
  )
}

function Viewfinder({ session, screen, chat, onClose, limitReachedText }: PartProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const { camera, isCameraReady, isRolling, hasParts } = session
  // Gestures rest while a part is rolling, so that a stray double tap cannot flip the camera in
  // the middle of it. Zooming also needs a camera that reports a range.
  const gestures = useCameraGestures({
    isEnabled: isCameraReady && !isRolling,
    canZoom: camera.zoomRange !== undefined,
    currentZoom: camera.currentZoom,
    onZoom: camera.setZoom,
    onDoubleTap: () => void camera.flip(),
  })
  // Appended in the order in which the expanded toolbar shows them, and only where the feature is
  // there to be used.
  const extraActions: CameraAction[] = []
  if (chat) extraActions.push('chat')
  if (session.screen.isSupported) extraActions.push('screen')
  // With recorded parts the corner button asks through the leave sheet first; without any there is
  // nothing to lose and it closes directly. It disappears with the toolbar while rolling, but the
  // prompter panel stays, as that is when it is read. The surface turns off the browser's own
  // touch handling, which would otherwise compete with the camera gestures.
  return (
    <div {...gestures} className="relative size-full touch-none overflow-hidden select-none">
      <CameraPreview session={session} className="size-full">
        <CameraPermissionOverlay session={session} />
        <CountdownOverlay session={session} />
      </CameraPreview>
      {!isRolling && (
        <IconButton
          variant="solid"
          intent="overlay"
          shape="pill"
          aria-label={t(hasParts ? 'back' : 'camera.close')}
          className="absolute top-[calc(env(safe-area-inset-top)+10px)] left-3 size-10 min-w-10 bg-black/35"
          onClick={hasParts ? () => screen.setSheet('leave') : onClose}
        >
          {hasParts ? <ArrowLeftIcon /> : <XIcon />}
        </IconButton>
      )}
      {isCameraReady && !isRolling && (
        <CameraSideToolbar
          extraActions={extraActions}
          isCardShown={screen.isCardShown}
          hasWarning={session.hasWarning}
          onAction={screen.act}
        />
      )}
      {isCameraReady && screen.isCardShown && (
        <FloatingPrompterPanel
          session={session}
          look={screen.look}
          isPreviewing={screen.sheet === 'settings'}
          onOpenSettings={() => screen.setSheet('settings')}
          onHide={screen.togglePrompter}
          onEdit={() => screen.setSheet('editor')}
        />
      )}
      {/* Parts can still be finished when the camera has gone. */}
      {(isCameraReady || hasParts) && (
        <div className="toasts-above absolute inset-x-3 bottom-[calc(env(safe-area-inset-bottom)+16px)] flex flex-col items-center gap-3">
          <LimitPill session={session} text={limitReachedText} />
          <RecordButton session={session} onDeleteLast={() => screen.setSheet('remove')} />
        </div>
      )}
    </div>
  )
}

/**
 * Rendered beside the viewfinder and not inside it, so that touches on a sheet do not bubble up
 * into the camera gestures.
 */
function CameraSheets({ screen, ...props }: PartProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const { session, scriptEditing, tool } = props
  const { look, setLook, openingOf } = screen
  const closeEditor = () => screen.setSheet(undefined)
  // The editor is mounted only while open, so each opening starts from the current script; the
  // other sheets stay mounted and are told whether they are open. Deleting a part reaches the
  // session only through the confirmation here. The drawer gets null for the script tool, which
  // has its own panel and editor on this screen.
  return (
    <>
      <CountdownTimerSheet {...openingOf('timer')} onStart={session.take.recordWithCountdown} />
      <PrompterSettingsSheet {...openingOf('settings')} look={look} onLookChange={setLook} />
      {screen.sheet === 'editor' && (
        <ScriptEditorSheet
          text={scriptEditing.text}
          textStep={look.textStep}
          onTextStepChange={(textStep) => setLook({ ...look, textStep })}
          onClose={closeEditor}
          onSave={(text) => {
            // Saving changes the script and leaves the recorded parts alone, which is why the
            // notice below appears only when there are some.
            scriptEditing.onSave(text)
            closeEditor()
            // The recorded parts belong to the words as they were.
            if (session.hasParts) {
              showToast({ status: 'neutral', title: t('after_take') }, { position: 'bottom-left' })
            }
          }}
        />
      )}
      <CameraConfirmation
        {...openingOf('remove')}
        subject="remove"
        onConfirm={() => void session.deleteLast()}
      />
      <CameraConfirmation {...openingOf('leave')} subject="leave" onConfirm={props.onClose} />
      <StudioToolsDrawer {...props} tool={tool === 'script' ? null : tool} />
    </>
  )
}
