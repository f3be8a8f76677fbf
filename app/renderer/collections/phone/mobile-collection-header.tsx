import { EllipsisIcon, ShareIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn, formatClock, IconButton } from '../../design-system/index.ts'
import { UnsavedClipNotice } from '../../features/clip-documents/index.ts'
import {
  type CollectionResult,
  isReadyResult,
  isVerticalResult,
  resultProjectId,
} from '../../features/collection-results/index.ts'
import { BackLink } from '../frame/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

type MobileCollectionHeaderProps = {
  screen: CollectionScreen
  name: string
  isShareCalledOut: boolean
  onOpenMenu: () => void
}

export function MobileCollectionHeader({
  screen,
  name,
  isShareCalledOut,
  onOpenMenu,
}: MobileCollectionHeaderProps) {
  const { t } = useTranslation('collection_v2')
  const { selected } = screen
  const projectId = selected && resultProjectId(selected)
  const metaLineOf = (result: CollectionResult) => {
    const { kind, isOrientationPending, durationSeconds, score } = result
    const isWideClip = kind === 'clip' && !isVerticalResult(result)
    return [
      name,
      !isOrientationPending && t(`meta.${isWideClip ? 'clip-horizontal' : kind}`),
      durationSeconds !== null && formatClock(durationSeconds),
      kind === 'clip' && score !== null && t('meta_virality', { score }),
    ]
      .filter(Boolean)
      .join(' · ')
  }
  return (
    <header className="flex h-14 shrink-0 items-center gap-1 pr-3 pl-1">
      <BackLink to={screen.backHref} />
      <div className="min-w-0 flex-1">
        <h1 className="truncate text-body-2 font-semibold">{selected?.title || name}</h1>
        {selected && (
          <div className="flex items-center gap-1.5">
            {projectId && <UnsavedClipNotice projectId={projectId} />}
            <p className="flex-1 truncate text-caption text-on-surface-muted">
              {metaLineOf(selected)}
            </p>
          </div>
        )}
      </div>
      <IconButton size="sm" variant="ghost" aria-label={t('header.more')} onClick={onOpenMenu}>
        <EllipsisIcon />
      </IconButton>
      <Button
        size="sm"
        disabled={!selected || !isReadyResult(selected)}
        className={cn(isShareCalledOut && 'ring-4 ring-main/30')}
        onClick={() => screen.openShare()}
      >
        <ShareIcon aria-hidden />
        {t('mobile.share')}
      </Button>
    </header>
  )
}
