import type { Palette } from '@kavrix/editor-document'
import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { useDomain } from '../../../foundation/api/index.ts'
import { commitDraft, type EditorHost } from '../../host/index.ts'
import { ColourSwatchButton, type EditMaker } from '../../inspector/index.ts'
import { TILE_RING } from '../parts/index.ts'

const PALETTE_LIMIT = 100

export function SwatchRow({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className="flex flex-col gap-1.5">
      <span className="text-caption font-medium text-on-surface-muted">{title}</span>
      <div className="flex flex-wrap gap-1.5">{children}</div>
    </div>
  )
}

type TransitionPalettePickerProps = {
  host: EditorHost
  palette: Palette
  edit: EditMaker<Palette>
  onApplied: () => void
}

export function TransitionPalettePicker(props: TransitionPalettePickerProps) {
  const { host, palette, edit, onApplied } = props
  const { t } = useTranslation('editor')
  const { domain } = useDomain()
  const { data: presets = [] } = useQuery({
    queryKey: ['native-editor-palettes'],
    queryFn: async () =>
      (await domain.getPaletteContext().getPalettes({ limit: PALETTE_LIMIT })).elements,
  })
  const title = t('transition_sidebar.palette_label')
  return (
    <>
      <SwatchRow title={title}>
        {Object.entries(palette.slots).map(([slot, colour]) => (
          <ColourSwatchButton
            key={slot}
            host={host}
            label={`${title} ${slot}`}
            value={colour}
            edit={(picked) => edit({ slots: { ...palette.slots, [slot]: picked } })}
            onApplied={onApplied}
          />
        ))}
      </SwatchRow>
      <div className="-mx-1 grid max-h-36 auto-rows-max grid-cols-2 gap-2 overflow-y-auto p-1 scrollbar-thin empty:hidden">
        {presets.map(({ id, palette: name, colors }) => (
          <button
            key={id}
            type="button"
            aria-label={name}
            title={name}
            aria-pressed={palette.presetId === id}
            className={`${TILE_RING} flex h-6 overflow-hidden rounded-medium`}
            onClick={() =>
              commitDraft(
                host,
                edit({ slots: Object.fromEntries(colors), presetId: id }),
                onApplied,
              )
            }
          >
            {Array.from(colors, ([slot, colour]) => (
              <span key={slot} className="flex-1" style={{ backgroundColor: colour }} />
            ))}
          </button>
        ))}
      </div>
    </>
  )
}
