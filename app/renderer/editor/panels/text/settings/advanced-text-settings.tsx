/*
 * Shows the advanced settings of the selected text in a side panel. The selected text and the host
 * are bound into one styling object, which is spread into the rows, so they read and write the
 * same text in the same way. The object is made again on each render and so follows the current
 * text.
 */
import { useTranslation } from 'react-i18next'

import type { SidePanelProps } from '../../../host/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { SettingsSection } from '../../lettering/index.ts'
import { PanelBody, PanelFrame, useCloseWithout } from '../../parts/index.ts'
import { TextFontControls } from '../font-controls.tsx'
import { selectedTextItem } from '../text-style.ts'
import { BackgroundRows, GlowRows, ShadowRows, StrokeRows } from './effect-rows.tsx'
import { FillRows } from './fill-rows.tsx'
import { textStylingOf } from './text-styling.ts'
import { TypographyRow } from './typography-row.tsx'

export function AdvancedTextSettings({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const text = selectedTextItem(host)
  // Called before the early return, because hooks must run in the same order on every render.
  useCloseWithout(text, onClose)
  if (!text) return null
  const styling = textStylingOf(host, text)
  // The body is keyed by the text's id, so choosing another text mounts fresh controls instead of
  // carrying over their local state.
  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.advanced_settings')} onClose={onClose} />
      <PanelBody key={text.id} className="gap-3">
        <TextFontControls host={host} text={text} sizeLabel={t('text_advanced.font_size')} />
        <TypographyRow {...styling} />
        <SettingsSection title={t('text_advanced.basic')}>
          <FillRows {...styling} />
          <StrokeRows {...styling} />
          <BackgroundRows {...styling} />
          <ShadowRows {...styling} />
          <GlowRows {...styling} />
        </SettingsSection>
      </PanelBody>
    </PanelFrame>
  )
}
