/*
 * Brings the devices, the composed picture, the setup checks and the recording session together
 * into one object for the studio's screens. Camera and screen streams feed the compositor, whose
 * stream the session records, while the checks watch the camera stream directly. The session's
 * phase in turn drives the compositor's frame rate, the keyboard shortcuts and the busy signal.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import {
  useAutoStartWhenPermitted,
  useCameraStream,
  useScreenShare,
} from '../../../features/capture/devices/index.ts'
import { useSpeechRecognizer } from '../../../features/speech/index.ts'
import { useAppLocale } from '../../../foundation/locale/index.ts'
import {
  firstFailingCheck,
  type FrameDetector,
  useCoachingCue,
  useSetupChecks,
} from '../checks/index.ts'
import {
  type ProposalLayout,
  type startCompositor,
  useCompositedStream,
} from '../composite/index.ts'
import type { ProposalScript } from '../script/index.ts'
import { type FinishedRecording, type startTake, useRecordingSession } from '../takes/index.ts'
import { usePartsEditing } from './use-parts-editing.ts'
import { useReadAllSignal } from './use-read-all-signal.ts'
import { useRecordingShortcuts } from './use-recording-shortcuts.ts'

export type ProposalRecorderOptions = {
  script: ProposalScript
  wpm: number
  /**
   * The owner keeps the speed: a change is reported here and must come back through wpm.
   */
  onWpmChange: (wpm: number) => void
  onFinished: (recording: FinishedRecording) => void
  /** Busy from the first countdown or take until no part is left. */
  onBusyChange?: (isBusy: boolean) => void
  maxDurationMs?: number
  canFollowVoice?: boolean
  /** The parts are being handed on: the stage is covered, and its keys rest. */
  isSaving?: boolean
}

/**
 * Replacements for the real devices and machinery. A missing compose falls back to
 * startCompositor.
 */
type Equipment = {
  openCamera?: () => Promise<MediaStream>
  getDetector?: () => Promise<FrameDetector>
  compose?: typeof startCompositor
  record?: typeof startTake
}

export type ProposalRecorder = ReturnType<typeof useProposalRecorder>

/**
 * Ten minutes.
 */
const DEFAULT_MAX_RECORDING_MS = 600_000
/**
 * A limit of up to one minute is also handed on as shortLimitMs, and for a longer one that field
 * is undefined.
 */
const SHORT_LIMIT_MS = 60_000

/** The devices, and the picture and the checks that are made from them. */
function useSources({ openCamera, getDetector, compose }: Equipment) {
  const camera = useCameraStream(openCamera)
  const screen = useScreenShare()
  const videoRef = useRef<HTMLVideoElement>(null)
  const [layout, setLayout] = useState<ProposalLayout>('split')
  // The checks get the raw camera stream, not the composite, so they keep working whatever the
  // layout shows.
  const coach = useSetupChecks(videoRef, camera.stream, getDetector)
  const composite = useCompositedStream(camera.stream, screen.stream, layout, {
    isCameraMirrored: camera.facing === 'user',
    compose,
  })
  useAutoStartWhenPermitted(camera.start)
  return { camera, screen, videoRef, layout, setLayout, coach, composite }
}

function useDeviceLoss(stream: MediaStream | undefined, onLost: () => void): void {
  // An effect event calls the newest handler, so the listeners need not be attached again on each
  // render.
  const lose = useEffectEvent(onLost)
  useEffect(() => {
    const listening = new AbortController()
    for (const track of stream?.getTracks() ?? []) {
      // A track's own stop() does not fire this event, so it stands for a source that ended from
      // outside, such as an unplugged camera.
      track.addEventListener('ended', () => lose(), { signal: listening.signal })
    }
    // One abort removes the listeners from all the tracks, so an old stream can no longer report a
    // loss.
    return () => listening.abort()
  }, [stream])
}

function useBusySignal(isBusy: boolean, onBusyChange?: (isBusy: boolean) => void): void {
  const tell = useEffectEvent((value: boolean) => onBusyChange?.(value))
  useEffect(() => tell(isBusy), [isBusy])
  // A separate effect without dependencies, so that the extra false is sent when the owner
  // unmounts and not between two changes.
  useEffect(() => () => tell(false), [])
}

/** Everything that the studio's screens read and do. Its parts live as long as its owner. */
export function useProposalRecorder(options: ProposalRecorderOptions, equipment: Equipment = {}) {
  const { script, wpm, onWpmChange, onFinished } = options
  const { maxDurationMs = DEFAULT_MAX_RECORDING_MS, canFollowVoice = true } = options
  const { t } = useTranslation('proposal_studio')
  // The composite stays out of the returned object: screens get the sources, and the session gets
  // the stream.
  const { composite, ...sources } = useSources(equipment)
  const { camera, screen, coach } = sources
  const recogniser = useSpeechRecognizer()
  // Without a recogniser, whether unsupported or switched off by the owner, the session starts in
  // pace mode.
  const Recognition = canFollowVoice ? recogniser : undefined
  const take = useRecordingSession(
    {
      script,
      wpm,
      stream: composite?.stream,
      coach,
      locale: useAppLocale(),
      Recognition,
      defaultMode: Recognition ? 'voice' : 'pace',
      maxDurationMs,
      onWpmChange,
      onFinished,
      onFailure: (failure) => showToast({ status: 'alert', title: t(`record.${failure}`) }),
    },
    equipment.record,
  )
  const parts = usePartsEditing(take)
  const [isPrompterHidden, setIsPrompterHidden] = useState(false)
  const isCameraReady = camera.status === 'ready'
  const isRecording = take.phase === 'recording'
  // The countdown counts as rolling, so the picture already runs at full rate when recording
  // begins.
  const isRolling = isRecording || take.phase === 'countdown'
  const hasScript = take.words.length > 0
  const hasPrompter = hasScript && !isPrompterHidden
  const hasParts = take.segmentCount > 0

  // Wraps an action so that it hits the newest part, even when that part is still being closed at
  // the moment of the press.
  const withLastPart = (act: (id: string) => unknown) => async (): Promise<void> => {
    await take.settledParts()
    // Of two presses that waited for the same part, the second means the one before it.
    const last = take.latestParts().at(-1)
    // With no part left the press does nothing.
    if (last) act(last.id)
  }
  const removeLast = withLastPart(parts.remove)

  // The composite is a dependency because a new compositor has to be told the current state, for
  // example after the layout changes.
  useEffect(() => composite?.setRolling(isRolling), [composite, isRolling])
  useBusySignal(take.phase !== 'idle', options.onBusyChange)
  // The take is paused before the camera is given up, as the recorded picture is made from that
  // camera.
  useDeviceLoss(camera.stream, () => {
    take.pause()
    camera.stop()
  })
  // Keys rest during playback and saving. The record key starts an idle camera first, so a take
  // needs another press once the camera is ready.
  useRecordingShortcuts({
    isEnabled: !parts.playback && !options.isSaving,
    phase: take.phase,
    onRecord: isCameraReady ? take.record : () => camera.status === 'idle' && camera.start(),
    onPause: take.pause,
    onRetake: removeLast,
    onTogglePrompter: hasScript ? () => setIsPrompterHidden(hasPrompter) : undefined,
    onWpmStep: hasPrompter && take.mode === 'pace' ? take.stepWpm : undefined,
  })

  return {
    ...sources,
    script,
    wpm,
    onWpmChange,
    maxDurationMs,
    shortLimitMs: maxDurationMs <= SHORT_LIMIT_MS ? maxDurationMs : undefined,
    take,
    parts,
    cue: useCoachingCue(
      isCameraReady ? firstFailingCheck(coach.checks, coach.isTrackingFaces) : undefined,
    ),
    hasWarning: isCameraReady && coach.checks.some(({ isOk }) => !isOk),
    isCameraReady,
    isRecording,
    isRolling,
    isVoiceFollow: take.mode === 'voice',
    isPlaying: parts.playback !== undefined,
    hasScript,
    hasPrompter,
    hasParts,
    hasReadAll: useReadAllSignal(take.isAtEnd && take.phase !== 'idle', wpm),
    canFinish: hasParts || isRecording,
    setIsPrompterHidden,
    // The void drops whatever the two calls return, so callers cannot wait for the share to begin.
    shareScreen: (isOn: boolean) => void (isOn ? screen.start() : screen.stop()),
    followVoice: (isOn: boolean) => take.setMode(isOn ? 'voice' : 'pace'),
    /** With a notice that offers to undo it. */
    removeLast,
    deleteLast: withLastPart(take.removeSegment),
  }
}
