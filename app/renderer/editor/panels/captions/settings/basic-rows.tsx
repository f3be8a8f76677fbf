/*
 * Draws the basic text controls for captions: font, bold, italic, uppercase, alignment and
 * spacing. Every control shows a value from the current style. Buttons apply a partial style at
 * once, while the spacing sliders receive the edit builder and the host to work with.
 */
import { BoldIcon, CaseUpperIcon, ItalicIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { ToolbarDivider } from '../../../inspector/index.ts'
import { ALIGNMENT_ICONS, isBold, SpacingSlider, ToolbarIconButton } from '../../lettering/index.ts'
import { CaptionFontControls } from '../caption-font-controls.tsx'
import type { CaptionStyling } from '../caption-styling.ts'

/**
 * Also the order of the buttons. A style without an alignment shows center as active.
 */
const captionAlignments = ['left', 'center', 'right'] as const

/**
 * Pairs each style property with its label key, as the two are spelled differently; the property
 * also serves as the React key.
 */
const SPACINGS = [
  ['letterSpacing', 'letter_spacing'],
  ['wordSpacing', 'word_spacing'],
  ['lineHeight', 'line_height'],
] as const

export function BasicRows(styling: CaptionStyling) {
  const { host, style, styleEdit, applyStyle } = styling
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel.text_settings' })
  // Bold is switched off by writing weight '400' explicitly, whereas italic and uppercase are
  // switched off by setting their property to undefined. A weight of '700' therefore toggles to
  // '400', and 'italic' to no font style.
  const bold = isBold(style.fontWeight)
  const italic = style.fontStyle === 'italic'
  const uppercase = style.textTransform === 'uppercase'
  return (
    <>
      <CaptionFontControls {...styling} />
      <div className="flex items-center justify-between">
        <ToolbarIconButton
          ariaLabel={t('bold')}
          active={bold}
          onClick={() => applyStyle({ fontWeight: bold ? '400' : '700' })}
        >
          <BoldIcon />
        </ToolbarIconButton>
        <ToolbarIconButton
          ariaLabel={t('italic')}
          active={italic}
          onClick={() => applyStyle({ fontStyle: italic ? undefined : 'italic' })}
        >
          <ItalicIcon />
        </ToolbarIconButton>
        <ToolbarIconButton
          ariaLabel={t('uppercase')}
          active={uppercase}
          onClick={() => applyStyle({ textTransform: uppercase ? undefined : 'uppercase' })}
        >
          <CaseUpperIcon />
        </ToolbarIconButton>
        <ToolbarDivider />
        {captionAlignments.map((align) => (
          <ToolbarIconButton
            key={align}
            ariaLabel={t(`align_${align}`)}
            active={(style.align ?? 'center') === align}
            onClick={() => applyStyle({ align })}
          >
            {ALIGNMENT_ICONS[align]}
          </ToolbarIconButton>
        ))}
      </div>
      {SPACINGS.map(([property, label]) => (
        <SpacingSlider
          key={property}
          host={host}
          label={t(label)}
          property={property}
          value={style[property]}
          edit={styleEdit}
        />
      ))}
    </>
  )
}
