/*
 * Draws the floating toolbar for the current selection. It collects the selected timeline items,
 * keeps the entries whose rules accept them, and renders either an entry's own control or a button
 * that opens its panel. Dividers are decided after filtering, by comparing each entry with the one
 * shown before it, so a hidden group leaves no stray divider.
 */
import { allLayers, type TimelineItem } from '@kavrix/editor-document'
import { Fragment } from 'react'
import { useTranslation } from 'react-i18next'

import { type EditorHost, selectedIdsOf } from '../host/index.ts'
import { ToolbarButton, ToolbarDivider, ToolbarLabel } from '../inspector/index.ts'
import { type PanelEntry, settingsBarEntries } from './settings-bar-entries.ts'

export function SettingsBar({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor')
  const items = selectedRowItems(host)
  // A panel entry also needs a host that can open its panel; an entry with a control relies on its
  // rule alone.
  const entries = settingsBarEntries.filter(
    (entry) => ('Control' in entry || host.canOpenPanel(entry.panel)) && entry.applies(items, host),
  )
  if (entries.length === 0) return null
  return (
    <div className="pointer-events-none absolute inset-x-2 top-2.5 z-10 flex justify-center">
      <div
        role="toolbar"
        aria-label={t('forms.labels.settings')}
        data-component="settingsbar"
        data-settings-bar=""
        className="pointer-events-auto flex max-w-full cursor-default items-center gap-0.5 overflow-x-auto rounded-extra-large border border-outline bg-surface p-1 shadow-medium select-none scrollbar-thin *:shrink-0"
      >
        {entries.map((entry, index) => (
          <Fragment key={entry.id}>
            {index > 0 && entry.group !== entries[index - 1]?.group && <ToolbarDivider />}
            {'Control' in entry ? (
              <entry.Control host={host} items={items} />
            ) : (
              <PanelButton host={host} entry={entry} />
            )}
          </Fragment>
        ))}
      </div>
    </div>
  )
}

function selectedRowItems(host: EditorHost): TimelineItem[] {
  const ids = new Set(selectedIdsOf(host))
  if (ids.size === 0) return []
  // The result follows the order of layers and clips, not the order of selection, and ids that
  // match no clip drop out.
  return allLayers(host.project).flatMap(({ clips }) => clips.filter(({ id }) => ids.has(id)))
}

function PanelButton({ host, entry }: { host: EditorHost; entry: PanelEntry }) {
  // No namespace is given because the entry labels carry their own, as in
  // 'editor:forms.crop.title'.
  const { t } = useTranslation()
  // An entry with an icon shows no text, so the label also becomes its tooltip.
  const label = t(entry.label)
  return (
    <ToolbarButton
      aria-label={label}
      title={entry.icon && label}
      onClick={() => host.run(() => host.openPanel(entry.panel))}
    >
      {entry.icon ? <entry.icon /> : <ToolbarLabel text={label} />}
    </ToolbarButton>
  )
}
