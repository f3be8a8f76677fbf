/*
 * Draws the take on its lane: a dashed placeholder from the playhead onwards until recording
 * starts, then a solid block that grows with the playhead and carries the live levels. The wave is
 * cut into stretches of fixed length, so new levels touch only the end of it. Its horizontal unit
 * is one level, and the group's transform scales that to pixels, so zooming does not rebuild the
 * shapes.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'

import { formatDurationText } from '../../../design-system/index.ts'
import { usePlayheadTime } from '../../canvas/interaction/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { LEVEL_SECONDS, useVoiceOverState, type VoiceOverSession } from '../session/index.ts'

const BLOCK =
  'pointer-events-none absolute top-[1.5px] flex h-5.5 items-center overflow-clip rounded-medium text-small font-medium whitespace-nowrap tabular-nums'
const WAVE_HEIGHT = 20
const LEVELS_PER_STRETCH = 200

type VoiceOverTakeProps = {
  host: EditorHost
  session: VoiceOverSession
  duration: number
  pixelsPerSecond: number
}

export function VoiceOverTake({ host, session, duration, pixelsPerSecond }: VoiceOverTakeProps) {
  const { t } = useTranslation('editor')
  const playhead = usePlayheadTime(host.editor)
  const { phase, startTime, liveWave, settings } = useVoiceOverState(session, (state) => state)

  if (phase !== 'recording' && phase !== 'processing') {
    // Reaches to the end of the timeline: with a duration of 10 s, the playhead at 4 s and 20
    // pixels per second it is 120 pixels wide. The minimum keeps it visible near or past the end.
    const width = Math.max(30, (duration - playhead) * pixelsPerSecond)
    return (
      <div
        className={`${BLOCK} border border-dashed border-recording/60 px-2.5 text-on-surface-muted`}
        style={{ left: playhead * pixelsPerSecond, width }}
      >
        {t(`timeline.voice_over.ghost_${settings.source}`, { time: formatDurationText(playhead) })}
      </div>
    )
  }
  // The minimum keeps the block visible at the very start, when the playhead has hardly moved.
  const width = Math.max(4, (playhead - startTime) * pixelsPerSecond)
  return (
    <div
      className={`${BLOCK} bg-recording/20 text-recording ring-1 ring-recording ring-inset`}
      style={{ left: startTime * pixelsPerSecond, width }}
    >
      <svg aria-hidden className="absolute left-0 size-full h-5" fill="currentColor">
        <g
          transform={`translate(0 ${WAVE_HEIGHT / 2}) scale(${LEVEL_SECONDS * pixelsPerSecond} 1)`}
        >
          {Array.from({ length: Math.ceil(liveWave.length / LEVELS_PER_STRETCH) }, (_, index) => {
            const from = index * LEVELS_PER_STRETCH
            // One level more than the stretch length, so neighbours share a point and leave no
            // gap: 450 levels give 0 to 201, 200 to 401 and 400 to 450, each without its end.
            const to = Math.min(liveWave.length, from + LEVELS_PER_STRETCH + 1)
            return <WaveStretch key={from} levels={liveWave} from={from} to={to} />
          })}
        </g>
      </svg>
      {phase === 'processing' && (
        <span className="relative ml-1 rounded-[4px] bg-surface px-1.5 text-on-surface">
          {t('timeline.voice_over.processing')}
        </span>
      )}
    </div>
  )
}

type WaveStretchProps = { levels: readonly number[]; from: number; to: number }

/** Levels are only ever appended, so a long take redraws nothing but its last stretch. */
const WaveStretch = memo(
  function WaveStretch({ levels, from, to }: WaveStretchProps) {
    // Builds one edge of the shape, above the middle line for -1 and below it for 1. A level of 1
    // reaches 10 units from the middle, and silence still 0.5, so a thin line remains.
    const edge = (side: number) =>
      levels
        .slice(from, to)
        .map((level, index) => `${from + index},${side * Math.max(0.5, (level * WAVE_HEIGHT) / 2)}`)
    // The top edge runs left to right and the bottom one back again, which makes a single closed
    // outline.
    return <polygon points={[...edge(-1), ...edge(1).toReversed()].join(' ')} />
  },
  (before, after) => before.to === after.to,
)
