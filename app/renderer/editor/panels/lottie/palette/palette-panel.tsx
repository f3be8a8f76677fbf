/*
 * Lets the user pick, shuffle and fine-tune the palette of the selected group or of the whole
 * project. It shows either the current swatches above a row of presets per group, or the full grid
 * of one group; the opened state switches between the two. Cards and swatches both produce a
 * complete palette, which edit turns into a project change. The palette in force is read from the
 * host at each render, so the panel follows changes made elsewhere.
 */
import { type Palette, recolourProject, setGroupPalette } from '@kavrix/editor-document'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { editOf, type SidePanelProps } from '../../../host/index.ts'
import { ColourSwatchButton } from '../../../inspector/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import {
  PanelBody,
  PanelFrame,
  PanelSection,
  ScrollingRow,
  useCloseWithout,
} from '../../parts/index.ts'
import { lottieEditTargets } from '../lottie-edit-targets.ts'
import { PaletteCards } from './palette-cards.tsx'

/**
 * These names are sent as the group of the palette request and also complete a translation key, so
 * a new entry needs both.
 */
const PALETTE_GROUPS = ['striking', 'retro', 'pastel', 'grey'] as const

type PaletteGroup = (typeof PALETTE_GROUPS)[number]

export function PalettePanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const [opened, setOpened] = useState<PaletteGroup>()
  const target = lottieEditTargets(host).palette
  // Has to stay above the early return: hooks must run in the same order even in a render where
  // the target is gone.
  useCloseWithout(target, onClose)
  if (!target) return null

  const inForce = target.palette
  // Builds the change without applying it. The cards apply it through host.run, while the swatch
  // button receives it as a function of the chosen colour. A group target changes that group
  // alone; any other recolours the project.
  const edit = (palette: Palette) =>
    editOf((project) =>
      target.kind === 'group'
        ? setGroupPalette(project, target.groupId, palette)
        : recolourProject(project, palette),
    )
  const cards = {
    inForce,
    onChoose: (palette: Palette) => host.run(() => host.apply(edit(palette))),
  }
  const titleOf = (group: PaletteGroup) => t(`assets_sidebar.palette_groups.${group}`)

  if (opened) {
    // The key differs from the unkeyed frame below, so React mounts a new frame when the view
    // switches and the scroll position does not carry over.
    return (
      <PanelFrame key={opened}>
        <PanelHeader
          title={titleOf(opened)}
          onBack={() => setOpened(undefined)}
          onClose={onClose}
        />
        <PanelBody className="grid auto-rows-max grid-cols-3 gap-2">
          <PaletteCards {...cards} group={opened} layout="grid" />
        </PanelBody>
      </PanelFrame>
    )
  }
  // Editing a swatch copies the palette in force and replaces one slot, so presetId survives and
  // the preset's card stays selected with the edited colour.
  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.palettes_styles')} onClose={onClose} />
      {inForce && (
        <div className="flex shrink-0 flex-wrap gap-2 px-4 pb-3">
          {Object.entries(inForce.slots).map(([slot, value]) => (
            <ColourSwatchButton
              key={slot}
              host={host}
              label={`${t('transition_sidebar.palette_label')} ${slot}`}
              value={value}
              edit={(colour) => edit({ ...inForce, slots: { ...inForce.slots, [slot]: colour } })}
            />
          ))}
        </div>
      )}
      <PanelBody>
        {PALETTE_GROUPS.map((group) => (
          <PanelSection
            key={group}
            title={titleOf(group)}
            seeAll={{ label: t('assets_sidebar.see_all'), onClick: () => setOpened(group) }}
          >
            <ScrollingRow>
              <PaletteCards {...cards} group={group} layout="row" />
            </ScrollingRow>
          </PanelSection>
        ))}
      </PanelBody>
    </PanelFrame>
  )
}
