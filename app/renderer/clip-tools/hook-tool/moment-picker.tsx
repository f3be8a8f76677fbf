import { skipToken, useQuery } from '@tanstack/react-query'
import { Play, Scissors } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, formatClock } from '../../design-system/index.ts'
import { captureVideoThumbnail } from '../../features/uploads/index.ts'
import type { KeptRange } from '../hook/ranges/index.ts'
import {
  clipTimeOfSourceTime,
  matchingCandidate,
  TEASER_MAX_SECS,
} from '../hook/suggestions/index.ts'
import { playableSourceUrl, useClipsStudio } from '../studio/index.ts'
import type { ClipHook } from './use-clip-hook.ts'

const THUMBNAIL_SIZE = { width: 192, height: 108 }
const CHIP = { size: 'sm', variant: 'tinted', intent: 'basic', className: 'grow' } as const

export function MomentPicker({ clipHook }: { clipHook: ClipHook }) {
  const { t } = useTranslation('collection_v2')
  const { teaser, teaserCandidates, scenes } = clipHook
  const studio = useClipsStudio()
  const playback = studio?.playback
  const sourceUrl = playableSourceUrl(studio?.source)
  const titleId = useId()
  const selected = teaser && matchingCandidate(teaserCandidates, teaser)

  function playFromStart(): void {
    playback?.seek(0)
    playback?.play()
  }
  function pick(range: KeptRange): void {
    clipHook.setTeaserWindow(range)
    playFromStart()
  }
  function pickManually(): void {
    const startTime = scenes[0]?.startTime ?? 0
    const endTime = Math.min(startTime + TEASER_MAX_SECS, scenes[0]?.endTime ?? Infinity)
    const range = teaser ?? { startTime, endTime }
    studio?.pickSourceRange({
      range,
      isOfClip: true,
      maxSecs: TEASER_MAX_SECS,
      maxDurationNote: t('hook.moment.too_long', { seconds: TEASER_MAX_SECS }),
      onPick: pick,
    })
  }

  return (
    <div className="flex flex-col gap-2">
      <h4 id={titleId} className="text-caption-highlight text-on-surface-muted">
        {t('hook.moment.which')}
      </h4>
      {!teaser && teaserCandidates.length === 0 && (
        <p className="text-body-2 text-on-surface-muted">{t('hook.moment.none')}</p>
      )}
      <div role="radiogroup" aria-labelledby={titleId} className="-mx-1.5 flex flex-col gap-0.5">
        {teaserCandidates.map((each, index) => (
          <MomentOption
            key={each.startTime}
            group={titleId}
            sourceUrl={sourceUrl}
            startTime={each.startTime}
            clipTime={each.clipTime}
            label={each.quote ? `«${each.quote}»` : t(`hook.moment.reasons.${each.reason}`)}
            badge={index === 0 ? t('hook.moment.best') : undefined}
            isSelected={each === selected}
            onSelect={() => pick(each)}
          />
        ))}
        {teaser && !selected && (
          <MomentOption
            group={titleId}
            sourceUrl={sourceUrl}
            startTime={teaser.startTime}
            clipTime={clipTimeOfSourceTime(scenes, teaser.startTime)}
            label={t('hook.moment.custom')}
            isSelected
            onSelect={pickManually}
          />
        )}
      </div>
      <div className="mt-1 flex flex-wrap gap-2">
        <Button {...CHIP} disabled={!teaser || !playback} onClick={playFromStart}>
          <Play />
          {t('hook.moment.preview')}
        </Button>
        <Button {...CHIP} disabled={!sourceUrl} onClick={pickManually}>
          <Scissors />
          {t('hook.moment.pick_other')}
        </Button>
      </div>
    </div>
  )
}

type MomentOptionProps = {
  group: string
  sourceUrl: string | null
  startTime: number
  clipTime: number | null
  label: string
  badge?: string
  isSelected: boolean
  onSelect: () => void
}

function MomentOption(props: MomentOptionProps) {
  const { group, sourceUrl, startTime, clipTime, label, badge, isSelected, onSelect } = props
  const { data: thumbnail } = useQuery({
    queryKey: ['teaser-thumbnail', sourceUrl, Math.round(startTime * 10)],
    queryFn: sourceUrl
      ? () => captureVideoThumbnail(sourceUrl, startTime, THUMBNAIL_SIZE)
      : skipToken,
    staleTime: Infinity,
    retry: false,
  })
  return (
    <label className="relative flex items-center gap-3 rounded-extra-large border-2 border-transparent p-1 pr-2 transition-colors not-has-checked:hover:bg-surface-variant has-checked:border-main-solid has-checked:bg-main-container">
      {/* A click, not a change: the chosen moment answers too. */}
      <input
        type="radio"
        name={group}
        checked={isSelected}
        readOnly
        onClick={onSelect}
        className="focus-ring absolute inset-0 size-full cursor-pointer appearance-none rounded-extra-large"
      />
      <span className="aspect-video w-24 shrink-0 overflow-hidden rounded-large bg-surface-variant">
        {thumbnail && <img src={thumbnail} alt="" className="size-full object-cover" />}
      </span>
      <span className="flex min-w-0 flex-col gap-0.5">
        <span className="flex gap-2 text-caption text-on-surface-muted tabular-nums">
          {clipTime !== null && <span>{formatClock(clipTime)}</span>}
          {badge && <span className="font-semibold text-on-main-container">{badge}</span>}
        </span>
        <span className="line-clamp-2 text-body-2">{label}</span>
      </span>
    </label>
  )
}
