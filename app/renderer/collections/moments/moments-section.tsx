import { PlusIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { useClipsStudio } from '../../clip-tools/studio/index.ts'
import { CompactButton, Spinner } from '../../design-system/index.ts'
import { type CollectionResult, isReadyResult } from '../../features/collection-results/index.ts'
import type { HighlightMoment, HighlightMoments } from '../../foundation/api/index.ts'
import { GroupToggle } from '../cards/index.ts'
import { MomentCard } from './moment-card.tsx'
import { useMomentsQuery } from './moment-queries.ts'
import { isValidMomentLength } from './moment-rules.ts'
import { useAddMoment } from './use-add-moment.ts'
import { useMomentClipCreation } from './use-moment-clip-creation.ts'
import { useMomentRemoval } from './use-moment-removal.ts'

const MOMENT_FAILURE_MESSAGES = {
  PREPARATION_FAILED: 'failed.preparation_failed',
  NO_MOMENTS: 'failed.no_moments',
  NOT_STARTED: 'failed.not_started',
} as const

const NOTE = 'rounded-extra-large bg-wash/4 p-3 text-caption text-on-surface-muted'

type MomentsSectionProps = {
  collectionId: string
  clips: readonly CollectionResult[]
  /** Out of sight, it still knows what was used and what is being deleted. */
  isHidden: boolean
}

/** The stretches of the source video that could become clips. */
export function MomentsSection(props: MomentsSectionProps) {
  const { data: highlight } = useMomentsQuery(useClipsStudio()?.film?.mediaId)
  return highlight && <Moments {...props} highlight={highlight} />
}

function Moments({
  highlight,
  collectionId,
  clips,
  isHidden,
}: MomentsSectionProps & { highlight: HighlightMoments }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'moments' })
  const [isOpen, setOpen] = useState(true)
  const { canPick, add, watch } = useAddMoment(highlight)
  const removal = useMomentRemoval(highlight)
  const creation = useMomentClipCreation(collectionId, highlight.mediaId)
  const moments = highlight.moments.filter((moment) => !removal.isHidden(moment))
  const hasFinishedClip = clips.some(isReadyResult)
  const blockedReasonOf = (moment: HighlightMoment) => {
    if (!hasFinishedClip) return t('needs_clip')
    return isValidMomentLength(moment) ? undefined : t('wrong_length')
  }
  if (isHidden) return null

  const title = t('title', { count: moments.length })
  return (
    <section aria-label={title} className="flex flex-col gap-2">
      <div className="flex items-center">
        <GroupToggle label={title} isOpen={isOpen} onToggle={() => setOpen(!isOpen)} />
        {canPick && (
          <CompactButton tone="ghost" onClick={add}>
            <PlusIcon aria-hidden />
            {t('add')}
          </CompactButton>
        )}
      </div>
      {isOpen && <MomentsStatusNote highlight={highlight} />}
      {isOpen && moments.length > 0 && !hasFinishedClip && (
        <p className={NOTE}>{t('needs_clip')}</p>
      )}
      {isOpen &&
        moments.map((moment) => (
          <MomentCard
            key={moment.momentId}
            moment={moment}
            isUsed={creation.isUsed(moment)}
            isCreating={creation.isCreating(moment)}
            blockedReason={blockedReasonOf(moment)}
            onUse={() => void creation.createClipOf(moment)}
            onWatch={canPick ? () => watch(moment) : undefined}
            onDelete={moment.origin === 'CUSTOM' ? () => removal.remove(moment) : undefined}
          />
        ))}
    </section>
  )
}

function MomentsStatusNote({
  highlight: { status, failureReason },
}: {
  highlight: HighlightMoments
}) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'moments' })
  if (status === 'READY') return null
  if (status === 'FAILED') {
    return (
      <p className={NOTE}>{t(MOMENT_FAILURE_MESSAGES[failureReason ?? 'PREPARATION_FAILED'])}</p>
    )
  }
  return (
    <div role="status" className={`${NOTE} flex gap-2.5`}>
      <Spinner size="sm" intent="main" />
      <div className="flex flex-col gap-0.5">
        <p className="font-semibold text-on-surface">{t('finding_title')}</p>
        <p>{t('finding_hint')}</p>
      </div>
    </div>
  )
}
