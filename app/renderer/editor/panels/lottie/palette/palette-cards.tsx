/*
 * Loads the preset palettes of one group and shows them as cards to choose from. A click passes a
 * palette to onChoose; the caller applies it and hands it back as inForce, which then marks its
 * card as selected by presetId. Clicking that card again sends the same colours in another order.
 * The choice itself is not stored here, so several rows of cards can follow the same inForce.
 */
import type { Palette } from '@kavrix/editor-document'
import type { PalettePreset } from '@kavrix/service-records'
import { useQuery } from '@tanstack/react-query'
import { ShuffleIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, Skeleton } from '../../../../design-system/index.ts'
import { useDomain } from '../../../../foundation/api/index.ts'
import { TILE_RING } from '../../parts/index.ts'
import { PaletteStrip } from '../palette-strip.tsx'
import { shufflePalette } from './shuffle-palette.ts'

/**
 * The limit goes into the request, and placeholders is the number of skeletons shown while it
 * runs. Skeletons and cards share the class name, so the layout keeps its tile size when the
 * presets arrive.
 */
const LAYOUTS = {
  row: { limit: 8, placeholders: 5, className: 'size-26 rounded-field' },
  grid: { limit: 50, placeholders: 9, className: 'h-26 rounded-field' },
}

type PaletteCardsProps = {
  group: string
  layout: keyof typeof LAYOUTS
  inForce: Palette | undefined
  onChoose: (palette: Palette) => void
}

function usePalettes(group: string, limit: number) {
  const { domain } = useDomain()
  // The limit is part of the key, so the row's 8 presets and the grid's 50 are cached apart and
  // the grid is not filled from the shorter list.
  return useQuery({
    queryKey: ['palettes', group, limit],
    queryFn: async () => (await domain.getPaletteContext().getPalettes({ group, limit })).elements,
  })
}

/**
 * Turns the preset's number-to-colour entries into plain slots: 1 with #110000 becomes the key
 * "1". The presetId is what later links a palette in force to its card, even after its colours
 * were moved or edited.
 */
function paletteFromPreset({ id, colors }: PalettePreset): Palette {
  return { slots: Object.fromEntries(colors), presetId: id }
}

/** A group's presets. The one in force shows the colours as they stand, and shuffles them. */
export function PaletteCards({ group, layout, inForce, onChoose }: PaletteCardsProps) {
  const { t } = useTranslation('editor')
  const { limit, placeholders, className } = LAYOUTS[layout]
  // If the request fails, isPending is false and the empty default applies, so no cards are shown.
  const { data: presets = [], isPending } = usePalettes(group, limit)
  if (isPending) {
    return Array.from({ length: placeholders }, (_, key) => (
      <Skeleton key={key} className={className} />
    ))
  }
  return presets.map((preset) => {
    const selected = inForce?.presetId === preset.id
    // The card in force draws the current colours, which may differ from the preset after a
    // shuffle or a swatch edit. A click shuffles those, so edited colours are kept.
    const palette = selected ? inForce : paletteFromPreset(preset)
    const name = selected ? t('forms.actions.shuffle_palette') : preset.palette
    return (
      <button
        key={preset.id}
        type="button"
        aria-label={name}
        aria-pressed={selected}
        title={name}
        className={cn(TILE_RING, 'group relative', className)}
        onClick={() => onChoose(selected ? shufflePalette(palette) : palette)}
      >
        <PaletteStrip palette={palette} className="size-full rounded-[inherit]" />
        {selected && (
          <span className="absolute inset-0 grid place-items-center rounded-[inherit] bg-black/40 text-white opacity-0 transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100">
            <ShuffleIcon className="size-5" />
          </span>
        )}
      </button>
    )
  })
}
