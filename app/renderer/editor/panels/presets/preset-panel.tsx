/*
 * Lays out a catalogue of presets by category, with the settings of the preset in use under its
 * row. At first each group shows a single row, and "see all" opens one group in full. The open
 * group and the last pressed group are local state; which preset is in use comes from the caller
 * through usedId. A press records its group first and then hands the preset to onChoose.
 */
import { Fragment, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { PanelHeader } from '../../parts/index.ts'
import { CatalogNote, PanelBody, PanelFrame, PanelSection, TileGrid } from '../parts/index.ts'
import { categoryLabelOf, groupPresetsByCategory } from './preset-groups.ts'
import type { PresetItem } from './preset-items.ts'
import { PresetTile, type TileTraits } from './preset-tile.tsx'

/**
 * Row ends are computed from this number, so it has to equal the columns that TileGrid lays out,
 * or the card would split a row.
 */
const PRESETS_PER_ROW = 3

type PresetPanelProps<Preset> = {
  texts: 'effects_sidebar' | 'transition_sidebar'
  query: { isLoading: boolean; isError: boolean; data: readonly Preset[] | undefined }
  /** Replaces the text for an empty list. */
  emptyText?: string
  tiles: TileTraits
  usedId: string | undefined
  /** The settings of the preset in use, which stand under its row. */
  renderCard: (preset: Preset) => ReactNode
  onChoose: (preset: Preset) => void
  onClose: () => void
  footer?: ReactNode
}

/**
 * Defined outside the component so that the ref keeps its identity: React then calls it when the
 * card appears and not on every render. It gets null when the card goes away.
 */
const scrollIntoView = (card: HTMLElement | null) =>
  card?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })

export function PresetPanel<Preset extends PresetItem>(props: PresetPanelProps<Preset>) {
  const { texts, query, usedId } = props
  const { t } = useTranslation('editor')
  const [openKey, setOpenKey] = useState<string>()
  // A preset of several groups has a card in each: only the one that was asked for comes into view.
  const [pressedKey, setPressedKey] = useState<string>()
  const groups = groupPresetsByCategory(query.data ?? [])
  // Looked up anew on each render, so a group that vanishes from the data falls back to the full
  // list. Test this object rather than openKey, since '' is a valid key.
  const open = groups.find(({ key }) => key === openKey)
  const titleOf = (key: string) => (key ? categoryLabelOf(t, key) : t(`${texts}.uncategorized`))
  // The effects panel names an open group in its header, and so has no use for a heading.
  const isNamedAbove = open && texts === 'effects_sidebar'

  // Puts the card after the last tile of the row that holds the used preset, where it spans the
  // full width.
  const rowsOf = (key: string, presets: Preset[]) => (
    <TileGrid>
      {presets.map((preset, index) => {
        // The last preset also ends a row, as that row may be short.
        const isRowEnd = (index + 1) % PRESETS_PER_ROW === 0 || index === presets.length - 1
        // From the start of the row up to this tile: index 5 gives slice(3, 6), and a short row
        // ending at index 4 gives slice(3, 5).
        const row = presets.slice(index - (index % PRESETS_PER_ROW), index + 1)
        const used = isRowEnd && row.find(({ id }) => id === usedId)
        return (
          <Fragment key={preset.id}>
            <PresetTile
              {...props.tiles}
              preset={preset}
              isSelected={preset.id === usedId}
              onSelect={() => {
                setPressedKey(key)
                props.onChoose(preset)
              }}
            />
            {used && (
              <div
                ref={key === pressedKey ? scrollIntoView : undefined}
                className="col-span-full scroll-my-4"
              >
                {props.renderCard(used)}
              </div>
            )}
          </Fragment>
        )
      })}
    </TileGrid>
  )

  // The key on PanelBody changes with the open group, so the body mounts afresh; the 'group '
  // prefix keeps a category named 'all' apart from the full list.
  return (
    <PanelFrame>
      <PanelHeader
        title={isNamedAbove ? titleOf(open.key) : t(`${texts}.title`)}
        onClose={props.onClose}
        onBack={open && (() => setOpenKey(undefined))}
      />
      <PanelBody key={open ? `group ${open.key}` : 'all'}>
        <CatalogNote
          query={query}
          emptyText={groups.length === 0 ? (props.emptyText ?? t(`${texts}.empty`)) : undefined}
        />
        {isNamedAbove
          ? rowsOf(open.key, open.presets)
          : (open ? [open] : groups).map(({ key, presets }) => (
              <PanelSection
                key={key}
                title={titleOf(key)}
                seeAll={
                  !open && presets.length > PRESETS_PER_ROW
                    ? { label: t(`${texts}.see_all`), onClick: () => setOpenKey(key) }
                    : undefined
                }
              >
                {rowsOf(key, open ? presets : presets.slice(0, PRESETS_PER_ROW))}
              </PanelSection>
            ))}
      </PanelBody>
      {props.footer}
    </PanelFrame>
  )
}
