/*
 * Shows the layouts as thumbnail buttons and applies the chosen one to the framed clip, or to all
 * framed clips of the main row while the apply-to-all setting is on. A click goes through the
 * remembered preferences first, so the clip gets the layout with its last regions and boundaries,
 * and the result is remembered again. Turning the setting on copies the present framing to the
 * other clips. Both paths compose their edits into one before handing it to the host.
 */
import { composeEdits, type FramedClip } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import type { EditorHost, SidePanelProps } from '../host/index.ts'
import { ApplyToAllDialog, PanelHeader } from '../parts/index.ts'
import {
  applyFramingLayout,
  copyFraming,
  isFramingLocked,
  mainRowFramedClips,
  openedPictureOf,
  useFramedClip,
} from './edits/index.ts'
import { type FramingLayout, framingLayouts, LayoutThumbnail } from './layouts/index.ts'
import { layoutPreferences, templateSplitsOf } from './preferences/index.ts'

export function FramingLayoutsPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const clip = useFramedClip(host)
  const names: Record<string, string | undefined> = t('sidebar.layouts.templates', {
    returnObjects: true,
  })

  function setApplyToAll(isOn: boolean): void {
    host.setApplyToAllFramings(isOn)
    // Without a layout on the clip there is nothing to copy, so only the setting changes.
    if (isOn && clip?.layout) host.run(() => spreadFraming(host, clip))
  }

  return (
    <div className="flex h-full min-h-0 flex-col">
      <PanelHeader title={t('sidebar.framing')} onClose={onClose} />
      <div className="grid min-h-0 flex-1 auto-rows-max grid-cols-2 gap-3 overflow-y-auto px-4 pt-1.5 pb-4">
        {framingLayouts.map((layout) => {
          // A click on the chosen layout does nothing, so adjustments made on the clip since then
          // are not overwritten.
          const isChosen = clip?.layout?.presetId === layout.id
          return (
            <button
              key={layout.id}
              type="button"
              aria-label={names[layout.id] ?? layout.id}
              title={names[layout.id]}
              aria-pressed={isChosen}
              disabled={!clip || isFramingLocked(host.project)}
              className="focus-ring aspect-[303/539] overflow-hidden rounded-extra-large ring-offset-2 ring-offset-surface transition-shadow not-aria-pressed:ring-outline-high enabled:hover:ring-2 disabled:opacity-dim-2 aria-pressed:ring-2 aria-pressed:ring-main-solid"
              onClick={() => clip && !isChosen && host.run(() => chooseLayout(host, layout, clip))}
            >
              <LayoutThumbnail layout={layout} className="size-full" />
            </button>
          )
        })}
      </div>
      <ApplyToAllDialog
        label={t('sidebar.layouts.apply_to_all')}
        description={t('sidebar.layouts.apply_to_all_confirm_description')}
        checked={host.applyToAllFramings}
        onCheckedChange={setApplyToAll}
      />
    </div>
  )
}

function chooseLayout(host: EditorHost, chosen: FramingLayout, clip: FramedClip): void {
  const layout = layoutPreferences.appliedTo(chosen)
  const targets = host.applyToAllFramings ? mainRowFramedClips(host.project) : [clip]
  // One composed edit makes the whole row a single step, however many clips it holds.
  host.apply(composeEdits(targets.map((target) => applyFramingLayout(host, layout, target))))
  layoutPreferences.remember(layout, templateSplitsOf(layout))
}

function spreadFraming(host: EditorHost, source: FramedClip): void {
  const own = openedPictureOf(host, source)
  const edits = mainRowFramedClips(host.project)
    .filter(({ id }) => id !== source.id)
    .map((target) => {
      const picture = openedPictureOf(host, target)
      // Cross products compare the two shapes without division: 1920 by 1080 and 1280 by 720 both
      // give 1382400. If either size is unknown, the pictures do not count as alike.
      const isAlike = own && picture && own.width * picture.height === own.height * picture.width
      return copyFraming(source, target.id, isAlike ? undefined : picture)
    })
  if (edits.length > 0) host.apply(composeEdits(edits))
}
