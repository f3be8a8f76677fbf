/*
 * Plays recorded parts through one video element and draws a clickable progress bar for each shown
 * part. The parent owns which part is current, through index and onIndexChange; only the started,
 * paused and position state lives here. When a part ends or a bar is clicked, moveTo reports the
 * new index, and the changed url used as key mounts a fresh video, which starts by itself once
 * playback has begun.
 */
import { PauseIcon, PlayIcon } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { type RecordedPart, totalDurationMs } from '../../capture/index.ts'
import { formatElapsed } from '../controls/index.ts'

type TakePreviewProps = {
  parts: readonly RecordedPart[]
  /**
   * Counts within parts, even when only that one part is shown.
   */
  index: number
  onIndexChange: (index: number) => void
  isWholeTake: boolean
  /** Otherwise the first part waits for the play sign; those after it start by themselves. */
  isAutoplaying?: boolean
  isLooping?: boolean
  hasTimeLabel?: boolean
  className?: string
}

/** Plays the parts as one video, or one of them alone. */
export function TakePreview({
  parts,
  index,
  isWholeTake,
  isAutoplaying = false,
  hasTimeLabel = true,
  ...props
}: TakePreviewProps) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record' })
  const video = useRef<HTMLVideoElement>(null)
  // Feeds autoPlay. The first play event turns it on and nothing turns it off, so a part mounted
  // later starts without a press.
  const [isStarted, setStarted] = useState(isAutoplaying)
  // Follows the video's own events. The pause that comes with the end of a part doesn't count, so
  // the play sign stays hidden between parts; onEnded sets it when nothing follows.
  const [isPaused, setPaused] = useState(!isAutoplaying)
  // The position carries the url it was read from, so a reading left over from the previous part
  // counts as 0 for the new one.
  const [played, setPlayed] = useState({ url: '', ms: 0 })
  // An index beyond the list falls back to the last part; an empty list renders nothing.
  const current = parts[index] ?? parts.at(-1)
  if (!current) return null

  const shown = isWholeTake ? parts : [current]
  const place = shown.indexOf(current)
  const positionMs = played.url === current.url ? played.ms : 0
  const totalMs = totalDurationMs(shown)
  // With parts of 4 s and 6 s, 1.5 s into the second gives 5.5 s of 10 s. The cap matters when the
  // video's clock runs past the recorded duration.
  const elapsedMs = Math.min(totalMs, totalDurationMs(shown.slice(0, place)) + positionMs)
  // play() rejects when the browser refuses to start or a new load interrupts it. Ignoring that is
  // enough, as isPaused changes only on real events.
  const play = () => void video.current?.play().catch(() => {})

  function moveTo(part: RecordedPart): void {
    setPlayed({ url: part.url, ms: 0 })
    // Staying on the same part, as when a single part loops, changes no key and mounts no new
    // video, so it has to be rewound and started by hand.
    if (part !== current) return props.onIndexChange(parts.indexOf(part))
    video.current!.currentTime = 0
    play()
  }

  function onEnded(): void {
    const next = shown[place + 1] ?? (props.isLooping ? shown[0] : undefined)
    if (next) return moveTo(next)
    setPaused(true)
    // The last time update can fall short of the recorded duration; this fills the bar completely.
    setPlayed({ url: current!.url, ms: current!.durationMs })
  }

  return (
    <div className={cn('relative overflow-hidden bg-black text-white', props.className)}>
      <video
        key={current.url}
        ref={video}
        src={`${current.url}#t=0.1`}
        autoPlay={isStarted}
        playsInline
        disablePictureInPicture
        className="absolute inset-0 size-full object-cover"
        onPlay={() => {
          setStarted(true)
          setPaused(false)
        }}
        onPause={({ currentTarget }) => setPaused(!currentTarget.ended)}
        onTimeUpdate={({ currentTarget }) =>
          setPlayed({ url: current.url, ms: currentTarget.currentTime * 1000 })
        }
        onEnded={onEnded}
      />
      <button
        type="button"
        aria-label={t(isPaused ? 'review.play' : 'pause')}
        className="group absolute inset-0 grid cursor-pointer place-items-center outline-none"
        onClick={() => (video.current?.paused ? play() : video.current?.pause())}
      >
        <span
          className={cn(
            'grid size-16 place-items-center rounded-full bg-black/55 transition-opacity group-focus-visible:opacity-100 group-focus-visible:ring-2 [&_svg]:size-7 [&_svg]:fill-current',
            !isPaused && 'opacity-0',
          )}
        >
          {isPaused ? <PlayIcon /> : <PauseIcon />}
        </span>
      </button>
      {hasTimeLabel && (
        <span className="pointer-events-none absolute top-3 left-3 rounded-full bg-black/60 px-2.5 py-1 text-caption-highlight tabular-nums">
          {`${formatElapsed(elapsedMs)} / ${formatElapsed(totalMs)}`}
        </span>
      )}
      <div className="toasts-above absolute inset-x-0 bottom-0 flex gap-1 bg-linear-to-t from-black/50 px-3 pb-1">
        {shown.map((part, at) => (
          <PartBar
            key={part.id}
            label={t('parts.part', { index: parts.indexOf(part) + 1 })}
            weight={part.durationMs}
            filled={at === place ? Math.min(1, positionMs / part.durationMs) : Number(at < place)}
            onClick={() => moveTo(part)}
          />
        ))}
      </div>
    </div>
  )
}

type PartBarProps = { label: string; weight: number; filled: number; onClick: () => void }

/**
 * A zero basis with the duration as flex-grow shares out the width: 4 s and 6 s take about 40% and
 * 60%. The fill is scaled sideways by filled, from 0 to 1.
 */
function PartBar({ label, weight, filled, onClick }: PartBarProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      className="focus-ring min-w-1 basis-0 cursor-pointer py-2.5"
      style={{ flexGrow: weight }}
      onClick={onClick}
    >
      <span className="block h-1 overflow-hidden rounded-full bg-white/35">
        <span
          className="block h-full origin-left bg-white transition-transform duration-250 ease-linear"
          style={{ scale: `${filled} 1` }}
        />
      </span>
    </button>
  )
}
