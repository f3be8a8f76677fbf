import type { CatalogItem } from '@kavrix/service-records'
import { useEffect, useEffectEvent, useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import type { SidePanelProps } from '../../host/index.ts'
import { ApplyToAllDialog } from '../../parts/index.ts'
import { transitionPresetDragType } from '../../timeline/state/index.ts'
import { catalogFormatOf, projectOrientationOf, useCatalogItems } from '../catalog/index.ts'
import { PresetPanel, type TransitionPresetItem, transitionPresetItemOf } from '../presets/index.ts'
import { setTransitionApplyToAll, useTransitionApplyToAll } from './apply-to-all.ts'
import {
  cutForSelection,
  maxTransitionSeconds,
  previewTransition,
  selectedCutOf,
  transitionCuts,
} from './transition-cuts.ts'
import {
  chooseTransitionPreset,
  cutsReachedFrom,
  spreadTransition,
  transitionsEdit,
} from './transition-edits.ts'
import { TransitionSettings } from './transition-settings.tsx'

const presetsOf = (items: CatalogItem[]) => items.map(transitionPresetItemOf)

export function TransitionsPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const orientation = projectOrientationOf(host.project)
  const query = useCatalogItems('transition', {
    format: catalogFormatOf(orientation),
    enabled: orientation !== null,
    select: presetsOf,
  })
  const isForAll = useTransitionApplyToAll()
  const cuts = useMemo(() => transitionCuts(host.project), [host.project])
  const selected = selectedCutOf(host, cuts)
  useSquareWarning(orientation === null)

  function choose(preset: TransitionPresetItem) {
    const cut = cutForSelection(host, cuts)
    if (cut) {
      const reached = cutsReachedFrom(cut, cuts, isForAll)
      return host.run(() => chooseTransitionPreset(host, preset, cut, reached, isForAll))
    }
    const description = t('transition_sidebar.select_boundary_hint')
    showToast({ status: 'info', title: t('transition_sidebar.title'), description })
  }

  function renderCard({ name }: TransitionPresetItem) {
    if (!selected?.transition) return null
    const reached = cutsReachedFrom(selected, cuts, isForAll)
    return (
      <TransitionSettings
        host={host}
        title={name}
        transition={selected.transition}
        maxSeconds={maxTransitionSeconds(selected)}
        editTo={(transition) => transitionsEdit(reached, transition)}
        onApplied={() => host.run(() => previewTransition(host, selected.clipId))}
        onRemove={() => host.run(() => host.apply(transitionsEdit(reached, undefined)))}
      />
    )
  }

  return (
    <PresetPanel
      texts="transition_sidebar"
      query={orientation ? query : { ...query, data: [] }}
      emptyText={orientation ? undefined : t('transition_sidebar.unsupported_orientation')}
      tiles={{
        dragType: transitionPresetDragType,
        playsOnHover: true,
        selectedText: t('transition_sidebar.selected'),
      }}
      usedId={selected?.transition?.presetId}
      renderCard={renderCard}
      onChoose={choose}
      onClose={onClose}
      footer={
        <ApplyToAllDialog
          label={t('transition_sidebar.apply_to_all')}
          description={t('transition_sidebar.apply_to_all_confirm_description')}
          checked={isForAll}
          onCheckedChange={(isOn) => {
            setTransitionApplyToAll(isOn)
            if (isOn) host.run(() => spreadTransition(host, cuts))
          }}
        />
      }
    />
  )
}

function useSquareWarning(isSquare: boolean): void {
  const { t } = useTranslation('editor')
  const warn = useEffectEvent(() =>
    showToast({
      status: 'error',
      title: t('transition_sidebar.unsupported_orientation_title'),
      description: t('transition_sidebar.unsupported_orientation'),
    }),
  )
  useEffect(() => {
    if (isSquare) warn()
  }, [isSquare])
}
