/*
 * A font picker and a size stepper side by side, both feeding the same `edit` maker with just the
 * fields that changed. Picker choices are applied here at once, while the stepper is handed the
 * host and a maker of its own.
 */
import type { TextStyle } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import type { EditorHost } from '../../host/index.ts'
import { type EditMaker, FontPicker, NumberStepper } from '../../inspector/index.ts'

type FontFields = Pick<TextStyle, 'fontFamily' | 'fontWeight' | 'fontSize'>

type FontControlsProps = {
  host: EditorHost
  family: string
  isFamilyMixed?: boolean
  weight: TextStyle['fontWeight']
  size: number | 'mixed' | undefined
  sizeLabel: string
  compact?: boolean
  edit: EditMaker<FontFields>
}

export function FontControls(props: FontControlsProps) {
  const { host, family, isFamilyMixed, weight, size, sizeLabel, compact, edit } = props
  // The maker is called inside `host.run` too, so an error from it reaches `host.run` first.
  const apply = (fields: FontFields) => host.run(() => host.apply(edit(fields)))
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel.toolbar' })
  // A new weight is written together with its family, so the two match even where several families
  // were in use. A new family leaves the weight out of the edit. `isFamilyMixed` changes the
  // placeholder and nothing else.
  return (
    <div className={compact ? 'flex items-center gap-1' : 'flex items-center gap-2'}>
      <FontPicker
        compact={compact}
        className={compact ? 'w-28' : 'min-w-0 flex-1'}
        value={family}
        weight={weight}
        ariaLabel={t('font')}
        placeholder={t(isFamilyMixed ? 'multiple_fonts' : 'font')}
        onChange={(fontFamily) => apply({ fontFamily })}
        onWeightChange={(fontFamily, fontWeight) =>
          apply({ fontFamily, fontWeight: fontWeight as TextStyle['fontWeight'] })
        }
      />
      <NumberStepper
        host={host}
        compact={compact}
        value={size}
        ariaLabel={sizeLabel}
        edit={(fontSize) => edit({ fontSize })}
      />
    </div>
  )
}
