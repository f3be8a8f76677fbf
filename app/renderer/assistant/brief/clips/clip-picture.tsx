/*
 * Draws a finished clip's small square picture and, where there is one, its number. The edited
 * poster is laid over the thumbnail at full size and learns from the head revision whether the
 * clip is edited: 1 means no, 2 and above mean yes. Only an undefined number is left out, so 0
 * would still be drawn.
 */
import { useTranslation } from 'react-i18next'

import { EditedPoster } from '../../../clip-tools/posters/index.ts'
import { ClipNumber } from '../../../features/collection-results/index.ts'
import type { Project } from '../../../foundation/api/index.ts'
import { DemoThumbnail } from '../../../shell/thumbnails/index.ts'

/** How a finished clip looks now, with the number by which everybody counts it */
export function ClipPicture({ clip }: { clip: Project }) {
  const { t } = useTranslation('assistant')
  const { projectId, number, posterUrl, headRevision } = clip
  return (
    <>
      <span className="relative size-12 shrink-0 overflow-hidden rounded-medium bg-surface-variant">
        <DemoThumbnail src={posterUrl} width={48} height={48} />
        <EditedPoster
          projectId={projectId}
          isEdited={headRevision > 1}
          className="absolute inset-0 size-full bg-surface-variant object-contain"
        />
      </span>
      {number !== undefined && (
        <ClipNumber number={number} label={t('result.number', { number })} />
      )}
    </>
  )
}
