import { MessageSquareIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { SegmentedControl, Spinner } from '../../design-system/index.ts'
import { allResultsOf, type CollectionResults } from '../../features/collection-results/index.ts'

const MAX_THUMBNAILS = 3

export type OutputsChatToggleProps = {
  results: CollectionResults
  isGenerating: boolean
  /** What is on its way is an edited video, not clips. */
  isEditGenerating: boolean
  isOutputsOpen: boolean
  onOutputsOpenChange: (isOpen: boolean) => void
}

export function OutputsChatToggle({
  results,
  isGenerating,
  isEditGenerating,
  ...tabs
}: OutputsChatToggleProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const clipCount = results.clips.filter(({ isEarlier }) => !isEarlier).length
  const videoCount = results.edited.length
  const counts = [
    clipCount > 0 && t('outputs.clip_count', { count: clipCount }),
    videoCount > 0 && t('outputs.video_count', { count: videoCount }),
  ].filter(Boolean)
  const pictured = allResultsOf(results).filter(({ thumbnailUrl }) => thumbnailUrl)
  const outputs = (
    <>
      <span className="flex shrink-0 -space-x-1.5 empty:hidden">
        {pictured.slice(0, MAX_THUMBNAILS).map(({ id, thumbnailUrl }) => (
          <img
            key={id}
            alt=""
            src={thumbnailUrl!}
            className="h-5.5 w-4 rounded-[3px] bg-neutral-container object-cover ring-1 ring-surface"
          />
        ))}
      </span>
      <span className="truncate tabular-nums">
        {counts.join(' · ') || t(isEditGenerating ? 'outputs.videos' : 'outputs.clips')}
      </span>
      {isGenerating && <Spinner size="xs" intent="main" label={t('generating')} />}
    </>
  )
  const chat = (
    <>
      <MessageSquareIcon aria-hidden className="shrink-0" />
      {t('chat')}
    </>
  )
  return (
    <SegmentedControl
      ariaLabel={t('outputs.label')}
      className="min-w-0 *:flex-none *:px-2 *:text-caption *:first-of-type:min-w-0 *:first-of-type:shrink"
      value={tabs.isOutputsOpen ? 'outputs' : 'chat'}
      onChange={(tab) => tabs.onOutputsOpenChange(tab === 'outputs')}
      options={[
        { value: 'outputs', label: outputs },
        { value: 'chat', label: chat },
      ]}
    />
  )
}
