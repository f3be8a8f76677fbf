/*
 * Draws the settings rows for a text's stroke, background, shadow and glow. Each reads the effect
 * from the text, shows a switch with a colour, and adds sliders below while there is something to
 * adjust. Colours and sliders go through `edit`, switches through `apply`. An edit writes the
 * whole effect with one field changed, so the other fields have to be spread in or they would be
 * lost.
 */
import { useTranslation } from 'react-i18next'

import { ColourToggleRow, SliderInputField, textBoxSettings } from '../../../inspector/index.ts'
import {
  type BoxFields,
  BoxSliders,
  DEFAULT_SHADOW,
  DEFAULT_STROKE,
  ShadowSliders,
} from '../../lettering/index.ts'
import { textBackgroundsWithBox, textStyleValue, themeColour } from '../text-style.ts'
import type { TextStyling } from './text-styling.ts'

/**
 * The radius is a fraction of the font size; the size slider shows it as 35.
 */
const DEFAULT_GLOW = { color: '#ffffff', radius: 0.35, strength: 3, blend: 'normal' } as const

export function StrokeRows({ host, text, edit, apply }: TextStyling) {
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  const { mixed, value } = textStyleValue(text, 'stroke')
  // Without a value the row still needs a colour and a width to show and to build edits on, so it
  // takes the default stroke at width 0. Switching on writes the default with its real width
  // instead.
  const stroke = value ?? { ...DEFAULT_STROKE, width: 0 }
  // A mixed stroke counts as on although it may have no single value, so the thickness slider is
  // there to give it one.
  const isOn = mixed || value !== undefined
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('stroke')}
        enabled={isOn}
        color={themeColour(host.project, stroke.color)}
        colorEdit={(color) => edit({ stroke: { ...stroke, color } })}
        onToggle={(isWanted) => apply({ stroke: isWanted ? DEFAULT_STROKE : undefined })}
      />
      {isOn && (
        <SliderInputField
          host={host}
          label={t('thickness')}
          min={0}
          max={50}
          value={stroke.width}
          edit={(width) => edit({ stroke: { ...stroke, width } })}
        />
      )}
    </>
  )
}

export function BackgroundRows({ host, text, edit, apply }: TextStyling) {
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  // This colour is both what the swatch shows and the fill that a newly switched-on background
  // gets, so switching on does not change the swatch.
  const { box, fontSize, color = '#000000' } = textBoxSettings(host.project, text)
  // The box is one part of the text's backgrounds, so edits go through textBackgroundsWithBox and
  // not to a field of their own. Leaving out the look stands for no box. A change of colour
  // spreads the present box in, to keep its other settings.
  const styleOf = (look?: BoxFields) => ({ backgrounds: textBackgroundsWithBox(text, look) })
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('background')}
        enabled={box !== undefined}
        color={color}
        colorEdit={(fill) => edit(styleOf({ ...box, fill }))}
        onToggle={(isOn) => apply(styleOf(isOn ? { fill: color } : undefined))}
      />
      {box && (
        <BoxSliders
          host={host}
          box={box}
          fontSize={fontSize}
          radius={{ label: t('border_radius'), max: 100 }}
          edit={(look) => edit(styleOf(look))}
        />
      )}
    </>
  )
}

export function ShadowRows({ host, text, edit, apply }: TextStyling) {
  // The intensity label lives in a second namespace, so there is no key prefix here and the keys
  // are written out in full.
  const { t } = useTranslation(['editor', 'native-editor'])
  const { mixed, value: shadow } = textStyleValue(text, 'shadow')
  // Mixed shadows turn the switch on, but the colour edit and the sliders need an actual shadow to
  // spread from and are left out without one.
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('text_advanced.drop_shadow')}
        enabled={mixed || shadow !== undefined}
        color={shadow && themeColour(host.project, shadow.color)}
        colorEdit={shadow && ((color) => edit({ shadow: { ...shadow, color } }))}
        onToggle={(isOn) => apply({ shadow: isOn ? DEFAULT_SHADOW : undefined })}
      />
      {shadow && (
        <>
          <ShadowSliders host={host} shadow={shadow} edit={(shadow) => edit({ shadow })} />
          <SliderInputField
            host={host}
            label={t('native-editor:text_style.shadow_intensity')}
            min={1}
            max={20}
            step={0.1}
            value={shadow.strength}
            edit={(strength) => edit({ shadow: { ...shadow, strength } })}
          />
        </>
      )}
    </>
  )
}

export function GlowRows({ host, text, edit, apply }: TextStyling) {
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  // As with the shadow, a mixed glow without a value shows only the switch. The size slider works
  // in hundredths: the neon hook's radius of 24 / 38 shows as 63, and a move to 50 writes 0.5.
  // Dragging it to 0 removes the glow altogether, and both sliders disappear with it.
  const { mixed, value: glow } = textStyleValue(text, 'glow')
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('glow')}
        enabled={mixed || glow !== undefined}
        color={glow && themeColour(host.project, glow.color)}
        colorEdit={glow && ((color) => edit({ glow: { ...glow, color } }))}
        onToggle={(isOn) => apply({ glow: isOn ? DEFAULT_GLOW : undefined })}
      />
      {glow && (
        <>
          <SliderInputField
            host={host}
            label={t('glow_size')}
            min={0}
            max={100}
            value={Math.round(glow.radius * 100)}
            edit={(size) => edit({ glow: size > 0 ? { ...glow, radius: size / 100 } : undefined })}
          />
          <SliderInputField
            host={host}
            label={t('glow_intensity')}
            min={1}
            max={6}
            step={0.1}
            value={glow.strength}
            edit={(strength) => edit({ glow: { ...glow, strength } })}
          />
        </>
      )}
    </>
  )
}
