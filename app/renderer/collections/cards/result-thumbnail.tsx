/*
 * Draws the small picture of a result in a frame shaped by its format. The base layer is a
 * spinner, the stored thumbnail, a failure icon or a poster, whichever applies first. For clips
 * with a stored thumbnail, an edited poster is laid over that base.
 */
import { ImageOffIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { EditedPoster, PosterOnceInView } from '../../clip-tools/posters/index.ts'
import { cn, Spinner } from '../../design-system/index.ts'
import {
  ClipNumber,
  type CollectionResult,
  isBusyResult,
} from '../../features/collection-results/index.ts'

/**
 * The long and short sides keep 16:9, or 9:16 when upright: in the rail, a 40px side gives 40 × 9
 * / 16 = 22.5px.
 */
const SIZES = {
  card: { vertical: 'h-16 w-9', square: 'size-12', horizontal: 'h-9 w-16' },
  rail: { vertical: 'h-10 w-[22.5px]', square: 'size-8', horizontal: 'h-[22.5px] w-10' },
}
const PICTURE = 'absolute inset-0 size-full object-cover'

type ResultThumbnailProps = { result: CollectionResult; size: keyof typeof SIZES }

export function ResultThumbnail({ result, size }: ResultThumbnailProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.badge' })
  return (
    <span
      className={cn(
        'relative grid shrink-0 place-items-center overflow-hidden rounded-medium',
        SIZES[size][result.isSquare ? 'square' : result.orientation],
        isBusyResult(result) ? 'bg-main-container' : 'bg-wash/8',
      )}
    >
      <Picture result={result} />
      {result.number !== undefined && (
        <ClipNumber
          number={result.number}
          label={t('number', { number: result.number })}
          className="absolute top-0.5 left-0.5 z-1"
        />
      )}
      {hasStoredClipPoster(result) && (
        <EditedPoster
          projectId={result.projectId!}
          isEdited={result.isEdited}
          className={PICTURE}
        />
      )}
    </span>
  )
}

function Picture({ result }: { result: CollectionResult }) {
  const { thumbnailUrl, kind, projectId, status } = result
  // The failed address is kept rather than a flag, so a result that gets a new thumbnail is tried
  // again without a reset.
  const [brokenUrl, setBrokenUrl] = useState<string>()
  if (isBusyResult(result)) return <Spinner size="sm" intent="main" />
  if (thumbnailUrl) {
    if (thumbnailUrl === brokenUrl) return null
    return (
      <img
        alt=""
        src={thumbnailUrl}
        loading="lazy"
        draggable={false}
        className={PICTURE}
        onError={() => setBrokenUrl(thumbnailUrl)}
      />
    )
  }
  if (status === 'failed')
    return <ImageOffIcon aria-hidden className="size-4 text-on-surface-muted" />
  // Reached only without a thumbnail, while the edited poster needs one, so the two posters never
  // appear together.
  return (
    kind === 'clip' && projectId && <PosterOnceInView projectId={projectId} className={PICTURE} />
  )
}

/**
 * The project id is checked here, which is what lets the caller assert that it isn't null.
 */
const hasStoredClipPoster = (result: CollectionResult): boolean =>
  result.kind === 'clip' &&
  Boolean(result.projectId && result.thumbnailUrl) &&
  !isBusyResult(result)
