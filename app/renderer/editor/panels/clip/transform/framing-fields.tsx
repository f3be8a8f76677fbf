/*
 * Edits the crop, zoom, pan and corner radius of a framed clip or one of its cells. Zoom, pan and
 * radius go straight to framePart, while a crop side goes through cropSide because it changes the
 * box as well. The pan sliders depend on both of the others: their range follows from the visible
 * fraction and the zoom factor.
 */
import type { FieldsOf, FramedClip, LayoutCell } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import { editOf, type EditorHost } from '../../../host/index.ts'
import { NumberField, SliderField } from '../../../inspector/index.ts'
import { type ClipPart, framePart, visibleFractionsOf } from '../placement/index.ts'
import { FieldGroup } from './field-group.tsx'
import { cropSide } from './transform-edits.ts'

const asPercent = (value: number) => `${Math.round(value)}%`

type FramingFieldsProps = {
  host: EditorHost
  clip: FramedClip
  part: ClipPart
  disabled: boolean
}

export function FramingFields({ host, clip, part, disabled }: FramingFieldsProps) {
  const { t } = useTranslation('native-editor')
  const { crop, zoom = { factor: 1 }, transform } = clip
  const visible = visibleFractionsOf(crop)
  // The corner radius is stored as a share of this side, and the slider shows it in pixels.
  const shorterSide = Math.min(transform.width, transform.height)
  const field = { host, disabled }
  // Zoom is handed over as a whole object, so callers copy the current one and replace a single
  // field. Otherwise a new factor would lose the centre.
  const frame = (fields: FieldsOf<LayoutCell>) =>
    editOf((project) => framePart(project, part, fields))

  // The slider counts percent of the whole source, while the stored centre is a fraction of the
  // cropped part, so fraction converts between them. With half the source visible at factor 2, the
  // reach is 0.5 * 0.5 * 50 = 12.5. The far end stores 0.5 + 0.125 / 0.5 = 0.75, where the window
  // just touches the edge of the crop. The step is then 12.5 / 13, about 0.96.
  function panField(label: string, centre: 'centerX' | 'centerY', fraction: number) {
    // Without a zoom there is no way to go, and the thumb rests in the middle.
    const reach = fraction * (1 - 1 / zoom.factor) * 50 || 1
    return (
      <SliderField
        {...field}
        label={label}
        min={-reach}
        max={reach}
        // About a percent, so that the steps meet both the middle and the edges.
        step={reach / Math.ceil(reach)}
        disabled={disabled || zoom.factor === 1}
        format={asPercent}
        value={((zoom[centre] ?? 0.5) - 0.5) * fraction * 100}
        edit={(percent) => frame({ zoom: { ...zoom, [centre]: 0.5 + percent / 100 / fraction } })}
      />
    )
  }

  return (
    <>
      <hr className="border-outline" />
      <FieldGroup title={t('editor_form.crop')}>
        <div className="grid grid-cols-2 gap-2">
          {(['left', 'top', 'right', 'bottom'] as const).map((side) => (
            <NumberField
              key={side}
              {...field}
              label={t(`editor_form.crop_${side}`)}
              unit="%"
              value={(crop?.[side] ?? 0) * 100}
              isValid={(percent) => percent >= 0 && percent <= 50}
              edit={(percent) =>
                editOf((project) => cropSide(project, clip, part, side, percent / 100))
              }
            />
          ))}
        </div>
      </FieldGroup>
      <hr className="border-outline" />
      <SliderField
        {...field}
        label={t('editor_form.zoom')}
        min={100}
        max={400}
        format={asPercent}
        value={Math.round(zoom.factor * 100)}
        edit={(percent) => frame({ zoom: { ...zoom, factor: percent / 100 } })}
      />
      <FieldGroup title={t('editor_form.pan')}>
        <div className="grid grid-cols-2 gap-4">
          {panField(t('x'), 'centerX', visible.width)}
          {panField(t('y'), 'centerY', visible.height)}
        </div>
      </FieldGroup>
      <hr className="border-outline" />
      <SliderField
        {...field}
        label={t('editor_form.border_radius')}
        max={500}
        value={(clip.cornerRadius?.[0] ?? 0) * shorterSide}
        edit={(pixels) => {
          // On a shorter side of 400, 100 pixels store 0.25, and anything above 400 is held at 1.
          // A side of 0 gives 0 instead of a division by zero. The slider reads the first corner
          // but sets all four alike.
          const radius = shorterSide > 0 ? Math.min(1, pixels / shorterSide) : 0
          return frame({ cornerRadius: [radius, radius, radius, radius] })
        }}
      />
    </>
  )
}
