/*
 * Shows the effect presets as tiles and, while an effect is selected, a card with sliders for its
 * shader values. The target is worked out from the host at each render and decides both which tile
 * is marked as used and whether the card appears. Tiles go through `chooseEffectPreset`, which may
 * replace or add an effect; sliders only ever change the target's effect.
 */
import { EFFECT_PRESETS } from '@kavrix/engine/presets'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import type { EditorHost, SidePanelProps } from '../../host/index.ts'
import { SliderField } from '../../inspector/index.ts'
import { effectPresetDragType } from '../../timeline/state/index.ts'
import { catalogFormatOf, projectOrientationOf, useCatalogItems } from '../catalog/index.ts'
import {
  type EffectPresetItem,
  effectPresetItemOf,
  PresetCard,
  PresetPanel,
} from '../presets/index.ts'
import { chooseEffectPreset } from './effect-presets.ts'
import {
  type EffectTarget,
  effectTargetOf,
  removeTargetEffect,
  targetEffectEdit,
} from './effect-target.ts'

export function EffectsPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const orientation = projectOrientationOf(host.project)
  const query = useCatalogItems('effect', {
    format: catalogFormatOf(orientation),
    // A preset without an orientation fits any project, and a project without one filters nothing
    // out.
    select: (items) =>
      items
        .map(effectPresetItemOf)
        .filter((preset) => !orientation || (preset.orientation ?? orientation) === orientation),
  })
  const target = effectTargetOf(host)

  async function choose(preset: EffectPresetItem): Promise<void> {
    // False means that no span was free and nothing was added. A failure is a rejection instead,
    // which passes to `host.run` without this toast.
    if (await chooseEffectPreset(host, preset)) return
    const description = t('effects_sidebar.no_room')
    showToast({ status: 'info', title: t('effects_sidebar.title'), description })
  }

  return (
    <PresetPanel
      texts="effects_sidebar"
      query={query}
      tiles={{ dragType: effectPresetDragType }}
      usedId={target?.effect.presetId}
      renderCard={(preset) => target && <EffectPresetCard {...{ host, target, preset }} />}
      onChoose={(preset) => host.run(() => choose(preset))}
      onClose={onClose}
    />
  )
}

type EffectPresetCardProps = { host: EditorHost; target: EffectTarget; preset: EffectPresetItem }

function EffectPresetCard({ host, target, preset }: EffectPresetCardProps) {
  const { t } = useTranslation('editor')
  const labels: Record<string, string> = t('effects_sidebar.properties', { returnObjects: true })
  const { effect } = target
  // Widened to a record so that slider ids, which are plain strings here, can index the shader.
  const values: Record<string, unknown> = effect.shader
  // A shader type without an entry in `EFFECT_PRESETS` leaves the card with its title and remove
  // button only.
  const sliders = EFFECT_PRESETS.find(({ id }) => id === effect.shader.type)?.sliders ?? []
  // Sliders are limited to the preset's `visibleParameters`, or all shown when it has no such
  // list. A value the shader lacks is displayed as the slider's default but not written; an edit
  // copies the effect of this render and changes one shader field.
  return (
    <PresetCard
      title={preset.name}
      onRemove={() => host.run(() => removeTargetEffect(host, target))}
    >
      {sliders
        .filter(({ id }) => preset.visibleParameters?.includes(id) ?? true)
        .map(({ id, min, max, step, defaultValue }) => (
          <SliderField
            key={id}
            {...{ host, min, max, step }}
            label={labels[id] ?? id}
            value={Number(values[id] ?? defaultValue)}
            edit={(value) =>
              targetEffectEdit(target, { ...effect, shader: { ...effect.shader, [id]: value } })
            }
          />
        ))}
    </PresetCard>
  )
}
