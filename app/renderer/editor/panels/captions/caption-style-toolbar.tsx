import type { Paint } from '@kavrix/editor-document'
import { LayoutGridIcon, Settings2Icon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { captionColourOr, captionSettingsEdit } from '../../captions/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { ToolbarDivider } from '../../inspector/index.ts'
import { type ToolbarSwatch, ToolbarSwatches } from '../lettering/index.ts'
import { PanelOpener } from '../parts/index.ts'
import { CaptionFontControls } from './caption-font-controls.tsx'
import { type CaptionStyling, useCaptionStyling } from './caption-styling.ts'

export function CaptionStyleToolbar({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor')
  const styling = useCaptionStyling(host)
  if (!styling) return null
  return (
    <div className="flex shrink-0 items-center gap-1">
      <CaptionFontControls {...styling} compact />
      <ToolbarSwatches host={host} swatches={swatchesOf(styling)} />
      {host.canOpenPanel('subtitles') && (
        <>
          <ToolbarDivider />
          <PanelOpener
            isIconOnly
            host={host}
            panel="subtitles"
            icon={<LayoutGridIcon />}
            label={t('captions_panel.toolbar.styles')}
          />
          <PanelOpener
            host={host}
            panel="caption-style"
            icon={<Settings2Icon />}
            label={t('forms.labels.advanced_settings')}
          />
        </>
      )}
    </div>
  )
}

function swatchesOf({ host, settings, target, style, box, styleEdit }: CaptionStyling) {
  const { stroke, shadow, backgrounds } = style
  const swatches: ToolbarSwatch[] = []
  const add = (
    label: ToolbarSwatch['label'],
    paint: Paint | undefined,
    edit: ToolbarSwatch['edit'],
  ) => swatches.push({ label, value: captionColourOr(paint, host.project, '#ffffff'), edit })

  add('text_color', style.fill, (fill) => styleEdit({ fill }))
  for (const [label, section] of [
    ['active_word_color', 'activeWord'],
    ['active_line_color', 'activeLine'],
  ] as const) {
    const paint = settings[section]?.fill
    if (paint) add(label, paint, (fill) => captionSettingsEdit(target, section, { fill }))
  }
  if (stroke && stroke.width > 0) {
    add('stroke_color', stroke.color, (color) => styleEdit({ stroke: { ...stroke, color } }))
  }
  if (box?.fill) {
    add('background_color', box.fill, (fill) =>
      styleEdit({
        backgrounds: backgrounds?.map((each) =>
          each.look === box ? { ...each, look: { ...box, fill } } : each,
        ),
      }),
    )
  }
  if (shadow) {
    add('shadow_color', shadow.color, (color) => styleEdit({ shadow: { ...shadow, color } }))
  }
  return swatches
}
