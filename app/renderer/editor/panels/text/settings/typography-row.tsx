/*
 * Draws the row of buttons for weight, slant, underline, alignment, case and spacing. Each button
 * reads the present value from the text and, when clicked, applies the opposite or the next one;
 * no state is kept here, so the buttons change only when the text does. The spacing sliders sit in
 * a popover and use `edit` instead, as their value changes while they are dragged.
 */
import {
  AlignJustifyIcon,
  BoldIcon,
  CaseUpperIcon,
  createLucideIcon,
  ItalicIcon,
  UnderlineIcon,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
} from '../../../../design-system/index.ts'
import { ToolbarDivider } from '../../../inspector/index.ts'
import { ALIGNMENT_ICONS, isBold, SpacingSlider, ToolbarIconButton } from '../../lettering/index.ts'
import { textStyleValue } from '../text-style.ts'
import type { TextStyling } from './text-styling.ts'

/**
 * The order in which the alignment button steps: left, center, right and back to left. Justified
 * text goes to left, and no step leads back to justify, so the button cannot restore it.
 */
const NEXT_ALIGNMENT = { left: 'center', center: 'right', right: 'left', justify: 'left' } as const

const SpacingIcon = createLucideIcon('letter-spacing', [
  ['path', { d: 'm3 13 4-10 4 10M4.4 9.5h5.2M13 3l4 10 4-10', key: 'letters' }],
  ['path', { d: 'M3 19h18M6 16l-3 3 3 3M18 16l3 3-3 3', key: 'arrow' }],
])

export function TypographyRow(styling: TextStyling) {
  const { text, apply } = styling
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  // Alignment and case are read straight from the style of the text as a whole, unlike the three
  // values below, which go through textStyleValue. A text without an alignment counts as centred,
  // so its first click gives right.
  const { align = 'center', textTransform } = text.text.style
  const bold = isBold(textStyleValue(text, 'fontWeight').value)
  const italic = textStyleValue(text, 'fontStyle').value === 'italic'
  // Switching underline off writes 'none', whereas uppercase is switched off by writing undefined,
  // which clears the field.
  const underline = textStyleValue(text, 'textDecoration').value === 'underline'
  const uppercase = textTransform === 'uppercase'
  return (
    <div className="flex items-center justify-between">
      <ToolbarIconButton
        ariaLabel={t('bold')}
        active={bold}
        onClick={() => apply({ fontWeight: bold ? 'normal' : 'bold' })}
      >
        <BoldIcon />
      </ToolbarIconButton>
      <ToolbarIconButton
        ariaLabel={t('italic')}
        active={italic}
        onClick={() => apply({ fontStyle: italic ? 'normal' : 'italic' })}
      >
        <ItalicIcon />
      </ToolbarIconButton>
      <ToolbarIconButton
        ariaLabel={t('underline')}
        active={underline}
        onClick={() => apply({ textDecoration: underline ? 'none' : 'underline' })}
      >
        <UnderlineIcon />
      </ToolbarIconButton>
      <ToolbarDivider />
      <ToolbarIconButton
        ariaLabel={t('align')}
        onClick={() => apply({ align: NEXT_ALIGNMENT[align] })}
      >
        {align === 'justify' ? <AlignJustifyIcon /> : ALIGNMENT_ICONS[align]}
      </ToolbarIconButton>
      <ToolbarIconButton
        ariaLabel={t('uppercase')}
        active={uppercase}
        onClick={() => apply({ textTransform: uppercase ? undefined : 'uppercase' })}
      >
        <CaseUpperIcon />
      </ToolbarIconButton>
      <SpacingPopover {...styling} />
    </div>
  )
}

/**
 * Takes the same styling object as the row but only its `edit`, which the sliders turn into
 * changes themselves. Letter spacing is read through textStyleValue and line height from the style
 * of the whole text.
 */
function SpacingPopover({ host, text, edit }: TextStyling) {
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  // With asChild the icon button itself is the trigger, so no second button is wrapped around it.
  // The portal draws the content outside the row, where the row's flex layout does not reach it.
  return (
    <Popover>
      <PopoverTrigger asChild>
        <ToolbarIconButton ariaLabel={t('spacing')}>
          <SpacingIcon />
        </ToolbarIconButton>
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          aria-label={t('spacing')}
          side="bottom"
          align="start"
          collisionPadding={8}
          className="flex w-67.5 flex-col gap-3 p-3"
        >
          <SpacingSlider
            host={host}
            label={t('letter_spacing')}
            property="letterSpacing"
            value={textStyleValue(text, 'letterSpacing').value}
            edit={edit}
          />
          <SpacingSlider
            host={host}
            label={t('line_height')}
            property="lineHeight"
            value={text.text.style.lineHeight}
            edit={edit}
          />
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
