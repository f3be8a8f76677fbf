import type { PublicCaptionStyle } from '@kavrix/service-records'
import { useTranslation } from 'react-i18next'

import { Checkbox, Skeleton, useInfiniteScrollSentinel } from '../../../design-system/index.ts'
import {
  applyCaptionStyle,
  captionGenerationStore,
  captionsVisible,
  type CaptionTarget,
  selectedCaptionSettings,
  setCaptionsVisible,
  useCaptionGeneration,
} from '../../captions/index.ts'
import { captionStyleFromPreset, usePublicCaptionStyles } from '../../captions/presets/index.ts'
import { editOf, type EditorHost, hasSelection } from '../../host/index.ts'
import { LoadFailure, PanelBody, PreviewTile } from '../parts/index.ts'
import { captionAtPlayhead } from './use-follow-playhead.ts'

const TILE = 'aspect-4/3 rounded-field'

type CaptionStyleGridProps = {
  host: EditorHost
  chosen: PublicCaptionStyle | undefined
  onChoose: (preset: PublicCaptionStyle) => void
}

export function CaptionStyleGrid({ host, chosen, onChoose }: CaptionStyleGridProps) {
  const { t } = useTranslation('editor')
  const { applyToAll } = useCaptionGeneration()
  const query = usePublicCaptionStyles()
  const sentinel = useInfiniteScrollSentinel({ ...query, rootMargin: '50px' })
  const settings = selectedCaptionSettings(host, applyToAll)?.settings ?? host.project.captions
  const shownId = settings?.presetId ?? String(chosen?.id)
  const placeholders = query.isPending ? 8 : query.isFetchingNextPage ? 2 : 0
  return (
    <>
      <label className="mx-4 mb-2 flex shrink-0 cursor-pointer items-center gap-2.5 text-body-2">
        <Checkbox checked={applyToAll} onCheckedChange={captionGenerationStore.setApplyToAll} />
        {t('captions_panel.text_settings.apply_to_all_captions')}
      </label>
      <PanelBody className="gap-0">
        <div className="grid grid-cols-2 gap-2 not-empty:mb-2">
          {query.styles.map((preset) => (
            <PreviewTile
              key={preset.id}
              className={TILE}
              name={preset.name}
              thumbnail={preset.previewUrl}
              selected={String(preset.id) === shownId}
              onClick={() => {
                onChoose(preset)
                host.run(() => applyPreset(host, preset, applyToAll))
              }}
            />
          ))}
          {Array.from({ length: placeholders }, (_, index) => (
            <Skeleton key={index} className={TILE} />
          ))}
        </div>
        <div ref={sentinel} />
        {query.isError && <LoadFailure onRetry={query.refetch} />}
      </PanelBody>
    </>
  )
}

function applyPreset(host: EditorHost, preset: PublicCaptionStyle, applyToAll: boolean): void {
  const { selection } = host
  const clipId = selection.kind === 'caption' ? selection.clipId : captionAtPlayhead(host)?.id
  if (!applyToAll && clipId === undefined) return
  const target: CaptionTarget = applyToAll ? { kind: 'all' } : { kind: 'clip', clipId: clipId! }
  const style = captionStyleFromPreset(preset, host.project)
  host.apply(
    editOf((project) => {
      const shown = captionsVisible(project) ? project : setCaptionsVisible(project, true)
      return applyCaptionStyle(shown, style, target)
    }),
  )
  if (clipId !== undefined && !hasSelection(host)) host.select({ kind: 'caption', clipId })
}
