/*
 * Composes the desktop recording stage by laying prompter, timer, pills and controls over the
 * camera picture. The permission and countdown overlays are mounted from the start, while the rest
 * waits until the camera is ready. All of it reads the one session and the controls act on it, so
 * the stage holds no state of its own.
 */
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import { type ProposalRecorder, wordsExcerpt } from '../capture/index.ts'
import { ElapsedTime, formatElapsed, LimitBar, RecordControls } from './controls/index.ts'
import {
  CameraPermissionOverlay,
  CameraPreview,
  CountdownOverlay,
  LimitPill,
  StatusPill,
} from './preview/index.ts'
import { TeleprompterOverlay } from './prompter/index.ts'
import type { ProposalStudioViewProps } from './studio-props.ts'
import { CheckVerdictText } from './tools/index.ts'

type StageProps = Pick<ProposalStudioViewProps, 'session' | 'limitReachedText' | 'prompterSize'> & {
  /** Also in a wide window, where the checks stand beside the stage. */
  hasCueOnDesktop?: boolean
}

const RETAKE_EXCERPT_WORDS = 4

export function DesktopStage({
  session,
  limitReachedText,
  prompterSize,
  hasCueOnDesktop = false,
}: StageProps) {
  // The cue gives way while the session is rolling. A short limit adds both the bar here and the
  // total in the timer.
  const { take, cue, shortLimitMs } = session
  // The width is the smaller of what the surrounding container's width and height allow, less 32px
  // each. In an area of 800 by 932 the height decides: 900 * 9/16 gives 506.25px, below the 768px
  // that the width would permit.
  return (
    <CameraPreview
      session={session}
      className="@container aspect-9/16 w-[min(100cqw-32px,(100cqh-32px)*9/16)] rounded-panel ring-1 ring-outline"
    >
      <CameraPermissionOverlay session={session} />
      <CountdownOverlay session={session} />
      {session.isCameraReady && (
        <>
          {session.hasPrompter && <TeleprompterOverlay session={session} size={prompterSize} />}
          <TimerPill session={session} />
          {/* One stack, so that no pill can cover another, the controls or the face. */}
          <div className="toasts-above absolute inset-x-3 bottom-4 flex flex-col items-center gap-2">
            <RetakePill session={session} />
            <LimitPill session={session} text={limitReachedText} />
            {cue && !session.isRolling && (
              <StatusPill className={cn(!hasCueOnDesktop && 'lg:hidden')}>
                <CheckVerdictText check={cue} />
              </StatusPill>
            )}
            {shortLimitMs && <LimitBar elapsedMs={take.elapsedMs} limitMs={shortLimitMs} />}
            <RecordControls session={session} />
          </div>
        </>
      )}
    </CameraPreview>
  )
}

function TimerPill({
  session: { take, isRecording, shortLimitMs },
}: {
  session: ProposalRecorder
}) {
  // The elapsed time goes to the clock as a live value, while the limit is formatted here as plain
  // text. The dot is lit only while recording, so a countdown or a pause shows it pale.
  return (
    <span
      role="timer"
      className="absolute top-3 left-3 flex h-6 items-center gap-1.5 rounded-full bg-black/60 px-2.5 text-caption-highlight tabular-nums"
    >
      <span
        className={cn(
          'size-2 rounded-full',
          isRecording ? 'bg-recording motion-safe:animate-record-pulse' : 'bg-white/60',
        )}
      />
      <ElapsedTime elapsedMs={take.elapsedMs} />
      {shortLimitMs && ` / ${formatElapsed(shortLimitMs)}`}
    </span>
  )
}

function RetakePill({ session: { take, hasScript } }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record.parts' })
  // The pill quotes the script, so a retake target alone is not enough to show it.
  if (!take.retakeTarget || !hasScript) return null
  // Quotes the last words before the place where the retake ends. An endWord of 10 takes the range
  // 6 to 10; with 2 the start would be -2, so it is held at 0 and the excerpt is just shorter.
  // Kinds other than replace read as filling.
  const { kind, endWord } = take.retakeTarget
  const end = wordsExcerpt(take.words, Math.max(0, endWord - RETAKE_EXCERPT_WORDS), endWord)
  return <StatusPill>{t(kind === 'replace' ? 'retaking' : 'filling', { end })}</StatusPill>
}
