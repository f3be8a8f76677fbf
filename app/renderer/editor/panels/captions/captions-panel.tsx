import { CaptionsIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, Switch } from '../../../design-system/index.ts'
import {
  captionedVideoClips,
  captionSources,
  captionsVisible,
  removeClipCaptions,
  setCaptionsVisible,
  useCaptionGeneration,
} from '../../captions/index.ts'
import { usePublicCaptionStyles } from '../../captions/presets/index.ts'
import { editOf, type EditorHost, emptySelection, type SidePanelProps } from '../../host/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import { LoadFailure, PanelFrame } from '../parts/index.ts'
import { CaptionStyleGrid } from './caption-style-grid.tsx'
import { CaptionSourcesPicker } from './generation/caption-sources-picker.tsx'
import { GenerationProgress } from './generation/generation-progress.tsx'
import { useCaptionGenerator } from './generation/use-caption-generator.ts'
import { useChosenPreset } from './use-chosen-preset.ts'
import { useFollowPlayhead } from './use-follow-playhead.ts'

export function CaptionsPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel' })
  const presets = usePublicCaptionStyles()
  const [preset, choosePreset] = useChosenPreset(presets.styles)
  const { pending, ...choice } = useSourceChoice(host)
  const { running, generate } = useCaptionGenerator(host)
  const hasCaptions = captionedVideoClips(host.project).length > 0
  useFollowPlayhead(host)
  return (
    <PanelFrame>
      <PanelHeader
        title={t('header_title')}
        onClose={onClose}
        trailing={hasCaptions && <VisibilitySwitch host={host} />}
      />
      {running ? (
        <GenerationProgress {...running} />
      ) : hasCaptions ? (
        <CaptionStyleGrid host={host} chosen={preset} onChoose={choosePreset} />
      ) : (
        <div className="flex min-h-0 flex-1 flex-col justify-center-safe gap-4 overflow-y-auto p-4">
          {presets.isError ? <LoadFailure onRetry={presets.refetch} /> : <Invitation />}
        </div>
      )}
      <footer className="flex shrink-0 flex-col gap-2 border-t border-outline px-4 py-3">
        <CaptionSourcesPicker {...choice} />
        <Button
          size="sm"
          isLoading={running !== undefined}
          loadingText={t('generating')}
          disabled={running !== undefined || pending.length === 0 || presets.isPending}
          onClick={() => host.run(() => generate(pending, preset))}
        >
          {t('generate_button')}
        </Button>
      </footer>
    </PanelFrame>
  )
}

function VisibilitySwitch({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor')
  return (
    <Switch
      size="sm"
      aria-label={t('captions_panel.toggle_visibility')}
      checked={captionsVisible(host.project)}
      onCheckedChange={(isOn) =>
        host.run(() => host.apply(editOf((project) => setCaptionsVisible(project, isOn))))
      }
    />
  )
}

function Invitation() {
  const { t } = useTranslation('editor')
  return (
    <div className="flex flex-col items-center gap-1 text-center">
      <span className="mb-2 grid size-11 place-items-center rounded-full bg-main-container text-on-main-container">
        <CaptionsIcon className="size-5" />
      </span>
      <h3 className="text-body-2 font-semibold text-balance">{t('captions_panel.title')}</h3>
      <p className="text-caption text-balance text-on-surface-muted">
        {t('captions_panel.subtitle')}
      </p>
    </div>
  )
}

function useSourceChoice(host: EditorHost) {
  const [excludedIds, setExcludedIds] = useState<ReadonlySet<string>>(new Set())
  const { generating } = useCaptionGeneration()
  const sources = captionSources(host.document)
  // A generation outlasts the panel that started it.
  const pending = sources.filter(
    ({ id, captioned, clipIds }) =>
      !captioned && !excludedIds.has(id) && !clipIds.some((clipId) => generating.has(clipId)),
  )

  function onToggle(ids: string[], checked: boolean): void {
    const toggled = new Set(ids)
    setExcludedIds(checked ? excludedIds.difference(toggled) : excludedIds.union(toggled))
    if (checked) return
    const captionedIds = new Set(captionedVideoClips(host.project).map(({ clip }) => clip.id))
    const losing = sources
      .flatMap(({ id, clipIds }) => (toggled.has(id) ? clipIds : []))
      .filter((clipId) => captionedIds.has(clipId))
    if (losing.length === 0) return
    host.run(() => {
      host.apply(editOf((project) => removeClipCaptions(project, losing)))
      const { selection } = host
      if (selection.kind === 'caption' && losing.includes(selection.clipId))
        host.select(emptySelection)
    })
  }

  return { sources, pending, excludedIds, onToggle }
}
