/*
 * Draws the controls at the bottom of the phone recorder: the scene counter, the record button
 * with its countdown, and the buttons to finish or delete. What appears follows from the recorder
 * state in `rec`, while taps go back to the recorder, which decides what they mean. The one piece
 * of state kept here is whether the delete dialog is open.
 */
import { CheckIcon, Trash2Icon, VideoIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../design-system/index.ts'
import { RoundButton } from './camera-parts.tsx'
import { DeleteScenesDialog } from './delete-scenes-dialog.tsx'
import type { MobileRecording } from './use-mobile-recorder.ts'

/**
 * Paused means that scenes exist and none is running, which also holds during the countdown to a
 * further scene. Deleting is disabled in that countdown, but finishing is not: the recorder leaves
 * the countdown as soon as it is over. While paused the record button sits higher, to make room
 * for the delete panel.
 */
export function MobileSceneBar({ rec }: { rec: MobileRecording }) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  // The dialog is drawn outside the paused block, so it stays mounted until its own `onClose`,
  // even when deleting the last scene ends the paused state.
  const [isAskingToDelete, setAskingToDelete] = useState(false)
  const count = rec.scenes.length
  return (
    <>
      <div
        className={cn(
          'absolute left-1/2 size-19 -translate-x-1/2',
          rec.isPaused ? 'bottom-[118px]' : 'bottom-8',
        )}
      >
        {count > 0 && (
          <span
            role="img"
            aria-label={t('scene_count', { count })}
            className="absolute top-4 -left-20 grid size-11 place-items-center rounded-extra-large bg-black/45 ring-1 ring-white/15"
          >
            <VideoIcon className="size-[18px] text-white/80" />
            <span className="absolute -top-2 -right-2 grid h-5 min-w-5 place-items-center rounded-full bg-recording px-1 text-caption-highlight tabular-nums">
              {count}
            </span>
          </span>
        )}
        <MobileRecordButton rec={rec} />
        {rec.isPaused && (
          <RoundButton
            label={t('finish_recording')}
            className="absolute top-2.5 left-[98px] size-14 bg-white text-black enabled:hover:bg-white/85 [&_svg]:size-[22px]"
            onClick={() => void rec.recorder?.finish()}
          >
            <CheckIcon strokeWidth={2.5} />
          </RoundButton>
        )}
      </div>
      {rec.isPaused && (
        <div className="absolute inset-x-0 bottom-0 rounded-t-card bg-black/70 p-5 pb-[max(20px,env(safe-area-inset-bottom))]">
          <button
            type="button"
            disabled={rec.countdown !== null}
            className="focus-ring mx-auto flex h-12 w-full max-w-md items-center justify-center gap-2 rounded-full bg-white/12 text-body-2 font-semibold enabled:hover:bg-white/20 disabled:opacity-dim-2"
            onClick={() => setAskingToDelete(true)}
          >
            <Trash2Icon aria-hidden className="size-4" />
            {t('delete')}
          </button>
        </div>
      )}
      {isAskingToDelete && (
        <DeleteScenesDialog rec={rec} onClose={() => setAskingToDelete(false)} />
      )}
    </>
  )
}

/**
 * A missing camera disables the button unless the recording is paused. With two scenes and no
 * camera it stays enabled, as the tap then asks for the camera again; with no scenes it is
 * disabled. The countdown is keyed by its number, so 3, 2 and 1 each mount a new element and the
 * pop animation restarts.
 */
function MobileRecordButton({ rec }: { rec: MobileRecording }) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { isRecording, isStopping, countdown } = rec
  // The label while no scene is running: the first scene is started, and later ones resume the
  // recording.
  const resting = rec.isEffectivelyIdle ? 'start_recording' : 'resume_recording'
  return (
    <>
      <button
        type="button"
        aria-label={t(isRecording ? 'pause_recording' : resting)}
        aria-busy={isStopping}
        disabled={(!rec.streamsReady && !rec.isPaused) || countdown !== null}
        className={cn(
          'focus-ring grid size-full place-items-center rounded-full border-5 border-white bg-recording disabled:opacity-50',
          isRecording && !isStopping && 'motion-safe:animate-pulse',
        )}
        onClick={rec.recorder?.handleRecordTap}
      >
        {isStopping ? (
          <Spinner size="md" intent="white" />
        ) : (
          isRecording && <span className="size-6 rounded-medium bg-black/80" />
        )}
      </button>
      {countdown !== null && (
        <span
          key={countdown}
          role="status"
          className="pointer-events-none absolute inset-0 grid place-items-center text-display motion-safe:animate-count-pop"
        >
          {countdown}
        </span>
      )}
    </>
  )
}
