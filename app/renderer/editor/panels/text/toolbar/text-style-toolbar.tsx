/*
 * Shows the quick controls for a selected text: font and size, colour swatches, and buttons that
 * open the fuller panels. It works on the first item it is given and renders nothing when that is
 * missing or not a text. Swatches are worked out from the host's current project at each render,
 * so they follow edits made elsewhere.
 */
import type { TimelineItem } from '@kavrix/editor-document'
import { Settings2Icon, WandSparklesIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { EditorHost } from '../../../host/index.ts'
import { ToolbarDivider } from '../../../inspector/index.ts'
import { ToolbarSwatches } from '../../lettering/index.ts'
import { PanelOpener } from '../../parts/index.ts'
import { TextFontControls } from '../font-controls.tsx'
import { textSwatchesOf } from './text-swatches.ts'

type TextStyleToolbarProps = { host: EditorHost; items: readonly TimelineItem[] }

export function TextStyleToolbar({ host, items: [text] }: TextStyleToolbarProps) {
  const { t } = useTranslation(['editor', 'native-editor'])
  if (text?.kind !== 'text') return null
  // The key remounts the controls when another text is selected, so a half-typed value does not
  // carry over to it.
  return (
    <div key={text.id} className="flex shrink-0 items-center gap-1">
      <TextFontControls
        compact
        host={host}
        text={text}
        sizeLabel={t('captions_panel.toolbar.font_size')}
      />
      <ToolbarSwatches host={host} swatches={textSwatchesOf(host.project, text)} />
      <ToolbarDivider />
      <PanelOpener
        host={host}
        panel="text-style"
        icon={<Settings2Icon />}
        label={t('forms.labels.advanced_settings')}
      />
      {host.canOpenPanel('text-animation') && (
        <PanelOpener
          host={host}
          panel="text-animation"
          icon={<WandSparklesIcon />}
          label={t('native-editor:text_style.animation')}
        />
      )}
    </div>
  )
}
