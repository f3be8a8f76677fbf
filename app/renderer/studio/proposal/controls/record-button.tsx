/*
 * Draws the phone camera's record button with a progress ring inside it, the elapsed time above
 * and the delete and finish buttons to its right. Everything is read from the session: the shutter
 * works on the take directly, deletion is handed to the caller and finishing asks for a review of
 * the parts. The ring follows the live elapsed time and measures it against the longest duration
 * the session allows.
 */
import { CheckIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'
import { useLive } from '../../../foundation/live-value/index.ts'
import { type ProposalRecorder, totalDurationMs } from '../../capture/index.ts'
import { ElapsedTime } from './clock.tsx'
import { DeleteLastButton, Shutter } from './shutter.tsx'

const RING = { cx: 50, cy: 50, r: 46 }
/**
 * In viewBox units, about 289. Each dash pattern below uses it as its gap, so a dash is drawn once
 * and does not repeat around the ring.
 */
const RING_LENGTH = 2 * Math.PI * RING.r
const MARK_LENGTH = 1.6

type RecordButtonProps = { session: ProposalRecorder; onDeleteLast: () => void }

/** The controls of the full-screen camera. */
export function RecordButton({ session, onDeleteLast }: RecordButtonProps) {
  const { t } = useTranslation('proposal_studio')
  const { take, isRecording } = session
  // A paused take still counts as active, so its time and part marks stay up between parts. When
  // inactive, the time turns invisible but keeps its row, and the shutter does not jump.
  const isActive = isRecording || take.phase === 'paused'
  return (
    <div className="grid w-full grid-cols-[1fr_auto_1fr] items-center gap-x-5 gap-y-2">
      <span
        aria-live="polite"
        className={cn(
          'col-span-3 justify-self-center rounded-full bg-black/45 px-2.5 py-0.5 text-body-2 font-semibold tabular-nums',
          !isActive && 'invisible',
        )}
      >
        <ElapsedTime elapsedMs={take.elapsedMs} />
      </span>
      <Shutter take={take} className={cn('col-start-2 size-21', isRecording && 'bg-white/15')}>
        <RecordProgressRing session={session} isActive={isActive} />
      </Shutter>
      <div className="flex gap-3">
        {take.phase === 'paused' && <DeleteLastButton onClick={onDeleteLast} />}
        {session.canFinish && (
          <IconButton
            variant="solid"
            intent="main"
            shape="pill"
            aria-label={t('record.finish')}
            onClick={() => void session.parts.review()}
          >
            <CheckIcon />
          </IconButton>
        )}
      </div>
    </div>
  )
}

type RingProps = { session: ProposalRecorder; isActive: boolean }

function RecordProgressRing({ session: { take, maxDurationMs }, isActive }: RingProps) {
  // Capped at the full ring, so time past the limit does not wrap. With a limit of 60 000 ms, 15
  // 000 ms gives 0.25 of the ring, about 72 units.
  const lengthOf = (ms: number) => Math.min(1, ms / maxDurationMs) * RING_LENGTH
  const progress = lengthOf(useLive(take.elapsedMs))
  // The first part begins where the ring does and needs no mark. As slice(1) shifts the index by
  // one, slice(0, index + 1) holds the parts before the marked one: parts of 10, 5 and 8 s put
  // marks at 10 and 15 s. The negative offset moves a mark forward along the ring.
  const laterParts = isActive ? take.segments.slice(1) : []
  return (
    <svg
      aria-hidden
      viewBox="0 0 100 100"
      className="absolute inset-0 -rotate-90 fill-none stroke-5"
    >
      <circle {...RING} className={isActive ? 'stroke-white/35' : 'stroke-white'} />
      {progress > 0 && (
        <circle
          {...RING}
          strokeLinecap="round"
          strokeDasharray={`${progress} ${RING_LENGTH}`}
          className="stroke-recording transition-[stroke-dasharray] duration-200"
        />
      )}
      {laterParts.map(({ id }, index) => (
        <circle
          key={id}
          {...RING}
          strokeDasharray={`${MARK_LENGTH} ${RING_LENGTH}`}
          strokeDashoffset={-lengthOf(totalDurationMs(take.segments.slice(0, index + 1)))}
          className="stroke-white"
        />
      ))}
    </svg>
  )
}
