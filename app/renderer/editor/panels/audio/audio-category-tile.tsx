import {
  CastleIcon,
  CloudRainIcon,
  CompassIcon,
  DramaIcon,
  FeatherIcon,
  FlameIcon,
  GhostIcon,
  GlassesIcon,
  HeartIcon,
  LaughIcon,
  SunIcon,
  TreePalmIcon,
  ZapIcon,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { TILE_RING } from '../parts/index.ts'

/** Pictures rather than controls: their colours are the same in both themes. */
const MOOD_LOOKS = {
  adventure: { Icon: CompassIcon, from: '#2fb380', to: '#0b5d5b' },
  dramatic: { Icon: DramaIcon, from: '#a8326e', to: '#3d1146' },
  angry: { Icon: FlameIcon, from: '#f2552c', to: '#8f1220' },
  epic: { Icon: CastleIcon, from: '#d19a3a', to: '#5c3317' },
  happy: { Icon: SunIcon, from: '#ffc233', to: '#d9590d' },
  fear: { Icon: GhostIcon, from: '#4d5a6b', to: '#12161f' },
  meme: { Icon: LaughIcon, from: '#8fd12c', to: '#1d7a3e' },
  energy: { Icon: ZapIcon, from: '#f047c2', to: '#5b21c9' },
  relaxed: { Icon: TreePalmIcon, from: '#45cfd1', to: '#17709e' },
  romantic: { Icon: HeartIcon, from: '#ff86a5', to: '#bf2457' },
  sentimental: { Icon: FeatherIcon, from: '#c79be8', to: '#6a4aa3' },
  sad: { Icon: CloudRainIcon, from: '#7b9cc7', to: '#2f4570' },
  cool: { Icon: GlassesIcon, from: '#4f8dff', to: '#22259c' },
}

export type AudioMood = keyof typeof MOOD_LOOKS

export const audioMoods = Object.keys(MOOD_LOOKS) as AudioMood[]

type AudioCategoryTileProps = {
  mood: AudioMood
  square?: boolean
  onSelect: (mood: AudioMood) => void
}

export function AudioCategoryTile({ mood, square = false, onSelect }: AudioCategoryTileProps) {
  const { t } = useTranslation('editor')
  const { Icon, from, to } = MOOD_LOOKS[mood]
  const rings = [22, 32, 42].map(
    (radius) => `radial-gradient(circle at 60% 38%, #ffffff14 ${radius}%, #0000 ${radius + 0.5}%)`,
  )
  return (
    <button
      type="button"
      className={cn(
        TILE_RING,
        'relative flex items-end rounded-large p-3 text-body-2 font-semibold text-white',
        square ? 'aspect-square min-w-0' : 'h-[143px] w-35',
      )}
      style={{ backgroundImage: [...rings, `linear-gradient(200deg, ${from}, ${to})`].join() }}
      onClick={() => onSelect(mood)}
    >
      <Icon
        aria-hidden
        strokeWidth={1.5}
        className="absolute top-[38%] left-[60%] size-10 -translate-1/2 fill-white/15"
      />
      <span className="truncate">{t(`audio_sidebar.categories.${mood}`)}</span>
    </button>
  )
}
