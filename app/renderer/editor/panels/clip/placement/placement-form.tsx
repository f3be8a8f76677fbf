/*
 * Edits the position, scale and rotation of the selected caption's placement. The stored values
 * are fractions and radians, while the fields show pixels from the middle of the display, percent
 * and degrees, so each field converts both ways. Every edit goes through place, which writes the
 * whole placement back to the target that selectedCaptionSettings chose.
 */
import type { CaptionPlacement } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import {
  selectedCaptionSettings,
  setCaptionSetting,
  useCaptionGeneration,
} from '../../../captions/index.ts'
import { editOf, type EditorHost } from '../../../host/index.ts'
import { NumberField } from '../../../inspector/index.ts'
import { degreesOf, radiansOf } from './box-changes.ts'

export function PlacementForm({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor')
  const selected = selectedCaptionSettings(host, useCaptionGeneration().applyToAll)
  if (!selected) return null
  const { placement } = selected.settings
  // On a display 1920 wide, a stored x of 0.75 shows as 480, and entering 480 stores 0.5 + 480 /
  // 1920 = 0.75 again.
  const { width, height } = host.project.display
  // The setting is replaced as one object, so the fields not being edited are copied in first. The
  // scale field reads scaleX alone but writes both axes, which makes them equal.
  const place = (fields: Partial<CaptionPlacement>) =>
    editOf((project) =>
      setCaptionSetting(project, selected.target, 'placement', { ...placement, ...fields }),
    )
  return (
    <div className="grid grid-cols-2 gap-x-2 gap-y-3">
      <NumberField
        host={host}
        label={t('forms.position.x')}
        unit="px"
        value={(placement.x - 0.5) * width}
        edit={(x) => place({ x: 0.5 + x / width })}
      />
      <NumberField
        host={host}
        label={t('forms.position.y')}
        unit="px"
        value={(placement.y - 0.5) * height}
        edit={(y) => place({ y: 0.5 + y / height })}
      />
      <NumberField
        host={host}
        label={t('forms.visual_settings.scale')}
        unit="%"
        value={(placement.scaleX ?? 1) * 100}
        isValid={(scale) => scale > 0}
        edit={(scale) => place({ scaleX: scale / 100, scaleY: scale / 100 })}
      />
      <NumberField
        host={host}
        label={t('forms.position.rotate')}
        unit="°"
        value={degreesOf(placement.rotation ?? 0)}
        edit={(degrees) => place({ rotation: radiansOf(degrees) })}
      />
    </div>
  )
}
