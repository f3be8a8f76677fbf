import { MaximizeIcon, PauseIcon, PlayIcon, Volume2Icon, VolumeXIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { formatDurationText, Slider, SliderThumb, SliderTrack } from '../../design-system/index.ts'
import type { VideoPlayback } from './use-video-playback.ts'

export type PlayerControlsProps = {
  playback: VideoPlayback
  layout: 'inline' | 'overlay'
  onFullScreen: () => void
}

export function PlayerControls({ playback, layout, onFullScreen }: PlayerControlsProps) {
  const { t } = useTranslation('calendar', { keyPrefix: 'player' })
  const { isPlaying, isMuted, volume, time, duration } = playback
  const play = (
    <ControlButton label={t(isPlaying ? 'pause' : 'play')} onClick={playback.toggle}>
      {isPlaying ? <PauseIcon /> : <PlayIcon />}
    </ControlButton>
  )
  const mute = (
    <ControlButton label={t(isMuted ? 'unmute' : 'mute')} onClick={playback.toggleMute}>
      {isMuted ? <VolumeXIcon /> : <Volume2Icon />}
    </ControlButton>
  )
  const fullScreen = (
    <ControlButton label={t('fullscreen')} onClick={onFullScreen}>
      <MaximizeIcon />
    </ControlButton>
  )
  const seek = (
    <Range
      label={t('seek')}
      value={time}
      max={duration || 100}
      step={0.1}
      onChange={playback.seek}
      className="flex-1"
    />
  )
  const [now, length] = [time, duration].map((seconds) => formatDurationText(seconds))
  if (layout === 'overlay') {
    return (
      <>
        <div className="flex px-1.5">{seek}</div>
        <div className="flex items-center gap-1">
          {play}
          {mute}
          <span className="flex-1">
            {now} / {length}
          </span>
          {fullScreen}
        </div>
      </>
    )
  }
  return (
    <div className="flex items-center gap-2">
      {play}
      {now}
      {seek}
      {length}
      {mute}
      <Range
        label={t('volume')}
        value={isMuted ? 0 : volume}
        max={1}
        step={0.05}
        onChange={playback.setVolume}
        className="w-16 max-sm:hidden"
      />
      {fullScreen}
    </div>
  )
}

export function ControlButton({
  label,
  onClick,
  children,
}: {
  label: string
  onClick: () => void
  children: ReactNode
}) {
  return (
    <button
      type="button"
      aria-label={label}
      onClick={onClick}
      className="focus-ring grid size-8 shrink-0 place-items-center rounded-full hover:bg-white/20 [&_svg]:size-4"
    >
      {children}
    </button>
  )
}

type RangeProps = {
  label: string
  value: number
  max: number
  step: number
  onChange: (value: number) => void
  className: string
}

function Range({ label, value, onChange, ...rest }: RangeProps) {
  return (
    <Slider
      aria-label={label}
      shape="rounded"
      value={[value]}
      onValueChange={([next = 0]) => onChange(next)}
      {...rest}
    >
      <SliderTrack className="bg-white/30" />
      <SliderThumb />
    </Slider>
  )
}
