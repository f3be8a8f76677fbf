/*
 * Lets the user pick a look-up table for the selected clip, with the colour form above the
 * choices. A click goes through `choose` to `chooseLut`, which imports the table and then edits
 * the targets; meanwhile `loading` keeps the picked tile pressed. With the box for all ticked, the
 * targets are the framed clips of the whole project.
 */
import { type FramedClip, isFramedClip } from '@kavrix/editor-document'
import type { LutId } from '@kavrix/engine/catalogue'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { type SidePanelProps, singleSelectedItem } from '../../../host/index.ts'
import { ApplyToAllDialog, PanelHeader } from '../../../parts/index.ts'
import { NamedTile, PanelBody, PanelFrame, TileGrid, useCloseWithout } from '../../parts/index.ts'
import { ColourForm } from './colour-form.tsx'
import { framedClipsOf } from './look-edits.ts'
import { chooseLut, currentLutOf, LUT_CHOICES } from './lut-choices.ts'
import { LutStill } from './lut-still.tsx'

export function FiltersPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const [isForAll, setForAll] = useState(false)
  const [loading, setLoading] = useState<{ clipId: string; key: LutId }>()
  const item = singleSelectedItem(host)?.item
  const clip = isFramedClip(item) ? item : undefined
  // Has to stay above the early return, since React needs the same hooks to run in each render.
  useCloseWithout(clip, onClose)
  if (!clip) return null
  // The clip has its new table only once that is loaded.
  const current = loading?.clipId === clip.id ? loading.key : currentLutOf(host, clip)

  const choose = (key: LutId, targets: readonly FramedClip[]): void => {
    const choice = { clipId: clip.id, key }
    setLoading(choice)
    // Compares by identity: if a second table is picked while the first one loads, the end of the
    // first must not clear the mark of the second. It runs after a failure, too, and the tile
    // falls back to what the clip really has.
    const endLoading = () => setLoading((latest) => (latest === choice ? undefined : latest))
    host.run(() => chooseLut(host, key, targets).finally(endLoading))
  }

  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.filters')} onClose={onClose} />
      <PanelBody>
        <ColourForm host={host} clip={clip} />
        <TileGrid className="border-t border-outline pt-4">
          {LUT_CHOICES.map(({ key, label }) => (
            <NamedTile
              key={key}
              name={label}
              isPressed={key === current}
              onClick={() => choose(key, isForAll ? framedClipsOf(host.project) : [clip])}
            >
              <LutStill lut={key} />
            </NamedTile>
          ))}
        </TileGrid>
      </PanelBody>
      <ApplyToAllDialog
        label={t('filters_form.apply_to_all')}
        description={t('filters_form.apply_to_all_confirm_description')}
        checked={isForAll}
        onCheckedChange={(isOn) => {
          setForAll(isOn)
          // Ticking the box spreads the table on display at once, even one still loading.
          // Unticking changes no clip.
          if (isOn && current) choose(current, framedClipsOf(host.project))
        }}
      />
    </PanelFrame>
  )
}
