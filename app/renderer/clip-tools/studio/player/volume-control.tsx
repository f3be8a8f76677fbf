import { Volume1, Volume2, VolumeX } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../../design-system/index.ts'
import type { Sound } from './playback.ts'

const LOW_VOLUME = 0.5

export function VolumeControl(props: { playback: Sound; isMuteOnly?: boolean }) {
  const { isMuted, volume, setVolume, toggleMute } = props.playback
  const { t } = useTranslation('collection_v2')
  const [isOpen, setOpen] = useState(false)
  const level = isMuted ? 0 : volume
  const Glyph = level === 0 ? VolumeX : level < LOW_VOLUME ? Volume1 : Volume2
  return (
    <div
      className="relative flex"
      onPointerEnter={({ pointerType }) => setOpen(pointerType === 'mouse')}
      onPointerLeave={() => setOpen(false)}
    >
      <IconButton
        size="sm"
        variant="ghost"
        intent="neutral"
        aria-label={t(isMuted ? 'player.unmute' : 'player.mute')}
        onClick={toggleMute}
      >
        <Glyph />
      </IconButton>
      {isOpen && !props.isMuteOnly && (
        <div className="absolute bottom-full left-0 z-20 flex w-9 justify-center rounded-field bg-surface py-3 shadow-medium ring-1 ring-outline">
          <input
            type="range"
            min={0}
            max={100}
            value={Math.round(level * 100)}
            aria-label={t('player.volume')}
            aria-orientation="vertical"
            onChange={({ target }) => setVolume(target.valueAsNumber / 100)}
            className="h-24 cursor-pointer accent-main [direction:rtl] [writing-mode:vertical-lr]"
          />
        </div>
      )}
    </div>
  )
}
