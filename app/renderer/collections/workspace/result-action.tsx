import {
  isEditedResult,
  isReadyResult,
  resultProjectId,
} from '../../features/collection-results/index.ts'
import { ShareButton } from '../../publishing/export-dialog/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { DownloadSplitButton } from './download-split-button.tsx'

/** The header's one solid button: it takes the selected result away. */
export function ResultAction({
  screen: { selected, openShare, downloadResult },
}: {
  screen: CollectionScreen
}) {
  if (selected && resultProjectId(selected)) {
    return <ShareButton isDisabled={!isReadyResult(selected)} onShare={() => openShare()} />
  }
  const hasQualities = selected !== null && isEditedResult(selected)
  return (
    <DownloadSplitButton
      isDisabled={!selected}
      isDownloadBusy={false}
      onDownload={() => selected && downloadResult(selected)}
      onChooseQuality={hasQualities ? () => openShare('choose-quality') : undefined}
    />
  )
}
