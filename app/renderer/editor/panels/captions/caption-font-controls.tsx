import { useTranslation } from 'react-i18next'

import { firstFamilyOf, FontControls } from '../lettering/index.ts'
import { captionDefaultFontSize, type CaptionStyling } from './caption-styling.ts'

type CaptionFontControlsProps = CaptionStyling & { compact?: boolean }

export function CaptionFontControls({ host, style, styleEdit, compact }: CaptionFontControlsProps) {
  const { t } = useTranslation('editor')
  return (
    <FontControls
      host={host}
      compact={compact}
      family={firstFamilyOf(style.fontFamily)}
      weight={style.fontWeight}
      size={style.fontSize ?? captionDefaultFontSize}
      sizeLabel={t('captions_panel.toolbar.font_size')}
      edit={styleEdit}
    />
  )
}
