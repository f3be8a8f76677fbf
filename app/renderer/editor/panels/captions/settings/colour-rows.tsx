/*
 * Draws the colour sections of the caption settings: fill and stroke, background, shadow, and the
 * active word or line. Each row pairs a switch with a colour, and a property counts as on when it
 * is defined, so switching off writes undefined. Sliders appear only while their property exists.
 * Edits spread the current value first, so changing one field keeps the others.
 */
import { useTranslation } from 'react-i18next'

import { captionColourOr, captionSettingsEdit } from '../../../captions/index.ts'
import { ColourToggleRow, SliderInputField } from '../../../inspector/index.ts'
import {
  type BoxFields,
  BoxSliders,
  DEFAULT_SHADOW,
  DEFAULT_STROKE,
  ShadowSliders,
  withBox,
} from '../../lettering/index.ts'
import { captionDefaultFontSize, type CaptionStyling } from '../caption-styling.ts'

/**
 * These colours are shown while a property is unset, and are also what its switch writes when
 * turned on.
 */
const TEXT_FILL = '#ffffff'
const BOX_FILL = '#000000'
const ACTIVE_FILL = '#ffff00'

const useLabels = () => useTranslation('editor', { keyPrefix: 'captions_panel.text_settings' }).t

/**
 * The fill can be recoloured even while off, which sets it. The stroke has no colour edit until it
 * exists, because a colour alone would lack the width.
 */
export function FillRows({ host, style: { fill, stroke }, styleEdit, applyStyle }: CaptionStyling) {
  const t = useLabels()
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('fill')}
        enabled={fill !== undefined}
        color={captionColourOr(fill, host.project, TEXT_FILL)}
        colorEdit={(fill) => styleEdit({ fill })}
        onToggle={(isOn) => applyStyle({ fill: isOn ? TEXT_FILL : undefined })}
      />
      <ColourToggleRow
        host={host}
        label={t('stroke')}
        enabled={stroke !== undefined}
        color={captionColourOr(stroke?.color, host.project, DEFAULT_STROKE.color)}
        colorEdit={stroke && ((color) => styleEdit({ stroke: { ...stroke, color } }))}
        onToggle={(isOn) => applyStyle({ stroke: isOn ? DEFAULT_STROKE : undefined })}
      />
      {stroke && (
        <SliderInputField
          host={host}
          label={t('thickness')}
          min={0}
          max={50}
          value={stroke.width}
          edit={(width) => styleEdit({ stroke: { ...stroke, width } })}
        />
      )}
    </>
  )
}

/**
 * The box is one entry within the style's backgrounds, so each change goes through withBox, which
 * is given the current list.
 */
export function BackgroundRows({ host, style, box, styleEdit, apply }: CaptionStyling) {
  const t = useLabels()
  // Called without a look when the switch is turned off. A colour picked while there is no box
  // yields a look with just that fill. Opacity is stored as a fraction but edited in percent: 0.4
  // shows as 40, 35 is saved as 0.35, and a missing opacity shows as 100.
  const boxEdit = (look?: BoxFields) => styleEdit({ backgrounds: withBox(style.backgrounds, look) })
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('background')}
        enabled={box !== undefined}
        color={captionColourOr(box?.fill, host.project, BOX_FILL)}
        colorEdit={(fill) => boxEdit({ ...box, fill })}
        onToggle={(isOn) => apply(boxEdit(isOn ? { fill: BOX_FILL } : undefined))}
      />
      {box && (
        <>
          <BoxSliders
            host={host}
            box={box}
            fontSize={style.fontSize ?? captionDefaultFontSize}
            radius={{ label: t('border_radius'), max: 200 }}
            edit={boxEdit}
          />
          <SliderInputField
            host={host}
            label={t('opacity')}
            min={0}
            max={100}
            suffix="%"
            value={Math.round((box.opacity ?? 1) * 100)}
            edit={(percent) => boxEdit({ ...box, opacity: percent / 100 })}
          />
        </>
      )}
    </>
  )
}

/**
 * As with the stroke, the colour can be edited only once a shadow exists, since the edit has to
 * carry over its other fields.
 */
export function ShadowRows({ host, style: { shadow }, styleEdit, applyStyle }: CaptionStyling) {
  const t = useLabels()
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('shadow')}
        enabled={shadow !== undefined}
        color={captionColourOr(shadow?.color, host.project, DEFAULT_SHADOW.color)}
        colorEdit={shadow && ((color) => styleEdit({ shadow: { ...shadow, color } }))}
        onToggle={(isOn) => applyStyle({ shadow: isOn ? DEFAULT_SHADOW : undefined })}
      />
      {shadow && (
        <ShadowSliders host={host} shadow={shadow} edit={(shadow) => styleEdit({ shadow })} />
      )}
    </>
  )
}

type ActiveFillRowProps = CaptionStyling & { section: 'activeWord' | 'activeLine' }

/**
 * Serves both active sections. Their fill lies in the caption settings under the section's name,
 * not in the style, so the edit is built for the target directly instead of through styleEdit.
 */
export function ActiveFillRow({ host, settings, target, apply, section }: ActiveFillRowProps) {
  const t = useLabels()
  const paint = settings[section]?.fill
  const fillEdit = (fill: string | undefined) => captionSettingsEdit(target, section, { fill })
  return (
    <ColourToggleRow
      host={host}
      label={t('fill')}
      enabled={paint !== undefined}
      color={captionColourOr(paint, host.project, ACTIVE_FILL)}
      colorEdit={fillEdit}
      onToggle={(isOn) => apply(fillEdit(isOn ? ACTIVE_FILL : undefined))}
    />
  )
}
