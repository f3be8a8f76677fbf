import { ChevronDownIcon, DownloadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn, IconButton } from '../../design-system/index.ts'
import {
  isEditedResult,
  isReadyResult,
  resultProjectId,
} from '../../features/collection-results/index.ts'
import { ShareButton } from '../../publishing/export-dialog/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

/** The header's one solid button: it takes the selected result away. */
export function ResultAction({
  screen: { selected, openShare, downloadResult },
}: {
  screen: CollectionScreen
}) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  if (selected && resultProjectId(selected)) {
    return <ShareButton isDisabled={!isReadyResult(selected)} onShare={() => openShare()} />
  }
  const hasQualities = selected !== null && isEditedResult(selected)
  return (
    <div className="flex gap-px">
      <Button
        size="sm"
        disabled={!selected}
        className={cn(hasQualities && 'rounded-r-none')}
        onClick={() => selected && downloadResult(selected)}
      >
        <DownloadIcon aria-hidden />
        {t('download')}
      </Button>
      {hasQualities && (
        <IconButton
          size="sm"
          variant="solid"
          intent="main"
          className="rounded-l-none"
          aria-label={t('download_quality')}
          title={t('download_quality')}
          onClick={() => openShare('choose-quality')}
        >
          <ChevronDownIcon />
        </IconButton>
      )}
    </div>
  )
}
