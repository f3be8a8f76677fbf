import { Maximize, Pause, Play } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn, formatClock, IconButton } from '../../../design-system/index.ts'
import type { Playback, Sound } from './playback.ts'
import { SeekBar } from './seek-bar.tsx'
import { useSpaceToPlay } from './use-space-to-play.ts'
import { VolumeControl } from './volume-control.tsx'

const QUIET = { size: 'sm', variant: 'ghost', intent: 'neutral' } as const

type PlayerControlsProps = { playback: Playback; sound?: Sound | null; isCompact?: boolean }

export function PlayerControls({ playback, sound, isCompact = false }: PlayerControlsProps) {
  const { t } = useTranslation('collection_v2')
  const { isPlaying, currentTime, knownDuration = playback.duration } = playback
  const { togglePlay, toggleFullscreen } = playback
  useSpaceToPlay(togglePlay)
  const Glyph = isPlaying ? Pause : Play
  return (
    <div className={cn('@container flex items-center gap-1', isCompact && 'toasts-above')}>
      <IconButton
        {...QUIET}
        aria-label={t(isPlaying ? 'player.pause' : 'player.play')}
        disabled={playback.canPlay === false}
        onClick={togglePlay}
      >
        <Glyph className="fill-current" />
      </IconButton>
      <SeekBar playback={playback} />
      <span className="px-1 text-caption whitespace-nowrap tabular-nums">
        {formatClock(currentTime)}
        <span className="text-on-surface-muted @max-3xs:hidden">{` / ${formatClock(knownDuration)}`}</span>
      </span>
      {sound && <VolumeControl playback={sound} isMuteOnly={isCompact} />}
      {sound && !isCompact && (
        <Button
          {...QUIET}
          className="px-2 tabular-nums"
          aria-label={t('player.speed', { speed: sound.speed })}
          onClick={sound.cycleSpeed}
        >
          {sound.speed}×
        </Button>
      )}
      {!isCompact && (
        <IconButton {...QUIET} aria-label={t('player.fullscreen')} onClick={toggleFullscreen}>
          <Maximize />
        </IconButton>
      )}
    </div>
  )
}
