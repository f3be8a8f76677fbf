/*
 * Sliders for the spacing, shadow and box of a text style. Each shows a stored value and turns the
 * chosen number into an edit through the caller's maker. Shadow and box edits hand back the whole
 * object with a change in it, so the other fields survive, while a spacing edit names just its one
 * property. The shadow's angle and the box's measures are converted on the way in and out.
 */
import type { TextStyle } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import type { EditorHost } from '../../host/index.ts'
import { type EditMaker, SliderInputField } from '../../inspector/index.ts'
import type { BoxFields } from './style-values.ts'

type Shadow = NonNullable<TextStyle['shadow']>

const PIXELS = { min: 0, max: 50 }

const SPACING_RANGES = {
  letterSpacing: { min: -0.5, max: 0.5, step: 0.01 },
  wordSpacing: { min: -0.5, max: 1, step: 0.01 },
  lineHeight: { min: 0.8, max: 3, step: 0.05 },
}

type SpacingSliderProps = {
  host: EditorHost
  label: string
  property: keyof typeof SPACING_RANGES
  value: number | undefined
  edit: EditMaker<Pick<TextStyle, keyof typeof SPACING_RANGES>>
}

/**
 * An unset property is shown as 1 for line height and 0 for the two spacings; showing it writes
 * nothing.
 */
export function SpacingSlider({ property, value, edit, ...field }: SpacingSliderProps) {
  return (
    <SliderInputField
      {...field}
      {...SPACING_RANGES[property]}
      value={value ?? (property === 'lineHeight' ? 1 : 0)}
      edit={(chosen) => edit({ [property]: chosen })}
    />
  )
}

type ShadowSlidersProps = { host: EditorHost; shadow: Shadow; edit: EditMaker<Shadow> }

export function ShadowSliders({ host, shadow, edit }: ShadowSlidersProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel.text_settings' })
  const sliderOf = (field: 'distance' | 'blur' | 'opacity') => ({
    host,
    value: shadow[field],
    edit: (value: number) => edit({ ...shadow, [field]: value }),
  })
  // The angle is stored in radians and shown in whole degrees: `Math.PI / 6` appears as 30, and
  // choosing 90 stores about 1.571. The rounding touches the display, not the stored value.
  return (
    <>
      <SliderInputField {...sliderOf('distance')} {...PIXELS} label={t('distance')} />
      <SliderInputField {...sliderOf('blur')} {...PIXELS} label={t('blur')} />
      <SliderInputField {...sliderOf('opacity')} min={0} max={1} step={0.01} label={t('alpha')} />
      <SliderInputField
        host={host}
        label={t('angle')}
        min={0}
        max={360}
        suffix="°"
        value={Math.round((shadow.angle * 180) / Math.PI)}
        edit={(degrees) => edit({ ...shadow, angle: (degrees * Math.PI) / 180 })}
      />
    </>
  )
}

type BoxSlidersProps = {
  host: EditorHost
  box: BoxFields
  fontSize: number
  /**
   * Spread last onto the radius slider, so this `max` replaces the general limit of 50 while the
   * minimum of 0 stays.
   */
  radius: { label: string; max: number }
  edit: EditMaker<BoxFields>
}

/** Shows pixels; a box is stored in multiples of the font size. */
export function BoxSliders({ host, box, fontSize, radius, edit }: BoxSlidersProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel.text_settings' })
  const [top, right, bottom, left] = box.padding ?? [0, 0, 0, 0]
  // At font size 40 a stored 0.25 shows as 10 pixels, and choosing 12 stores 0.3. `fontSize` has
  // to be above zero, since the chosen pixels are divided by it.
  const sliderOf = (ems: number, fieldsOf: (ems: number) => BoxFields) => ({
    ...PIXELS,
    host,
    value: Math.round(ems * fontSize),
    edit: (pixels: number) => edit({ ...box, ...fieldsOf(pixels / fontSize) }),
  })
  // The horizontal slider reads the right side but writes right and left; the vertical one reads
  // the top and writes top and bottom. Uneven padding is therefore evened out on the edited axis
  // only: [1, 2, 3, 4] with a horizontal 5 becomes [1, 5, 3, 5].
  return (
    <>
      <SliderInputField
        {...sliderOf(right, (x) => ({ padding: [top, x, bottom, x] }))}
        label={t('padding_x')}
      />
      <SliderInputField
        {...sliderOf(top, (y) => ({ padding: [y, right, y, left] }))}
        label={t('padding_y')}
      />
      <SliderInputField {...sliderOf(box.radius ?? 0, (radius) => ({ radius }))} {...radius} />
    </>
  )
}
