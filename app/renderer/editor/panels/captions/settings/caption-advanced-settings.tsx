/*
 * Lays out the advanced caption settings as titled sections, each with its own reset. One styling
 * object, derived from the host, is spread into every section, so all of them read and edit the
 * same caption target. Without a styling the panel renders nothing.
 */
import { useTranslation } from 'react-i18next'

import type { SidePanelProps } from '../../../host/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { SettingsSection } from '../../lettering/index.ts'
import { PanelBody, PanelFrame, useCloseWithout } from '../../parts/index.ts'
import { type CaptionStyling, useCaptionStyling } from '../caption-styling.ts'
import { BasicRows } from './basic-rows.tsx'
import { ActiveFillRow, BackgroundRows, FillRows, ShadowRows } from './colour-rows.tsx'
import { LayoutRows } from './layout-rows.tsx'
import { useSectionResets } from './use-section-resets.ts'

export function CaptionAdvancedSettings({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const styling = useCaptionStyling(host)
  // Runs before the early return below, since hooks must be called in the same order on every
  // render. It gets the possibly missing styling along with the panel's onClose.
  useCloseWithout(styling, onClose)
  if (!styling) return null
  return (
    <PanelFrame>
      <PanelHeader title={t('captions_panel.toolbar.advanced_settings')} onClose={onClose} />
      <Sections {...styling} />
    </PanelFrame>
  )
}

/**
 * A component of its own because its hook needs a styling that exists, and a hook cannot follow
 * the early return above.
 */
function Sections(styling: CaptionStyling) {
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel' })
  // May be undefined, in which case the sections get no reset handler.
  const resets = useSectionResets(styling)
  return (
    <PanelBody>
      <SettingsSection title={t('text_settings.basic')} onReset={resets?.basic}>
        <BasicRows {...styling} />
      </SettingsSection>
      <SettingsSection title={t('text_settings.fill')} onReset={resets?.fill}>
        <FillRows {...styling} />
      </SettingsSection>
      <SettingsSection title={t('text_settings.background')} onReset={resets?.background}>
        <BackgroundRows {...styling} />
      </SettingsSection>
      <SettingsSection title={t('text_settings.shadow')} onReset={resets?.shadow}>
        <ShadowRows {...styling} />
      </SettingsSection>
      <SettingsSection title={t('text_settings.active_word')} onReset={resets?.activeWord}>
        <ActiveFillRow {...styling} section="activeWord" />
      </SettingsSection>
      <SettingsSection title={t('text_settings.active_line')} onReset={resets?.activeLine}>
        <ActiveFillRow {...styling} section="activeLine" />
      </SettingsSection>
      <SettingsSection title={t('toolbar.full_config')} onReset={resets?.layout}>
        <LayoutRows {...styling} />
      </SettingsSection>
    </PanelBody>
  )
}
