import type { TextStyle } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import { FontPicker, NumberStepper } from '../../inspector/controls/index.ts'

type FontControlsProps = {
  family: string
  isFamilyMixed?: boolean
  weight: TextStyle['fontWeight']
  size: number | 'mixed' | undefined
  sizeLabel: string
  compact?: boolean
  onChange: (style: Pick<TextStyle, 'fontFamily' | 'fontWeight' | 'fontSize'>) => void
}

export function FontControls(props: FontControlsProps) {
  const { family, isFamilyMixed, weight, size, sizeLabel, compact, onChange } = props
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel.toolbar' })
  return (
    <div className={compact ? 'flex items-center gap-1' : 'flex items-center gap-2'}>
      <FontPicker
        compact={compact}
        className={compact ? 'w-28' : 'min-w-0 flex-1'}
        value={family}
        weight={weight}
        ariaLabel={t('font')}
        placeholder={t(isFamilyMixed ? 'multiple_fonts' : 'font')}
        onChange={(fontFamily) => onChange({ fontFamily })}
        onWeightChange={(fontFamily, fontWeight) =>
          onChange({ fontFamily, fontWeight: fontWeight as TextStyle['fontWeight'] })
        }
      />
      <NumberStepper
        compact={compact}
        value={size}
        ariaLabel={sizeLabel}
        onChange={(fontSize) => onChange({ fontSize })}
      />
    </div>
  )
}
