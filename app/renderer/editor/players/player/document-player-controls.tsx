import { PauseIcon, PlayIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  formatDurationText,
  IconButton,
  Slider,
  SliderThumb,
  SliderTrack,
} from '../../../design-system/index.ts'
import {
  isLoadedStatus,
  isPlayingStatus,
  type PlayerControls,
  useDocumentPlayerTime,
} from './player-controls.ts'

const FRAME_STEP_SECONDS = 1 / 30

function PlayerPosition({ player }: { player: PlayerControls }) {
  const { t } = useTranslation('native-editor')
  const { durationSeconds, status, jump } = player
  const time = Math.min(useDocumentPlayerTime(player.playback), durationSeconds)
  const total = Math.round(durationSeconds)
  return (
    <>
      <Slider
        aria-label={t('document_player.position')}
        className="mx-2 min-w-0 flex-1"
        shape="rounded"
        disabled={!isLoadedStatus(status)}
        value={[time]}
        min={0}
        max={Math.max(durationSeconds, FRAME_STEP_SECONDS)}
        step={FRAME_STEP_SECONDS}
        onValueChange={([seconds = 0]) => jump(seconds)}
      >
        <SliderTrack />
        <SliderThumb />
      </Slider>
      <span className="shrink-0 text-caption text-on-background/64 tabular-nums">
        {formatDurationText(time < durationSeconds ? time : total)} / {formatDurationText(total)}
      </span>
    </>
  )
}

export function DocumentPlayerControls({ player }: { player: PlayerControls }) {
  const { t } = useTranslation('native-editor')
  const isPlaying = isPlayingStatus(player.status)
  const Icon = isPlaying ? PauseIcon : PlayIcon
  return (
    <div className="flex w-full items-center gap-3">
      <IconButton
        aria-label={t(isPlaying ? 'document_player.pause' : 'document_player.play')}
        shape="pill"
        size="sm"
        disabled={!isLoadedStatus(player.status)}
        onClick={isPlaying ? player.pause : player.play}
      >
        <Icon fill="currentColor" />
      </IconButton>
      <PlayerPosition player={player} />
    </div>
  )
}
