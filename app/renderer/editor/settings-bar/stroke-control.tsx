/*
 * Edits the stroke of a single framed clip through style buttons, a weight slider and a colour
 * swatch. All three read the current style, weight and colour, lay their one change over them and
 * write a complete new stroke. Choosing the style none or a weight of 0 produces undefined
 * instead, which removes the stroke.
 */
import type { ClipStroke } from '@kavrix/editor-document'
import { BanIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import {
  ColourSwatchButton,
  pickerColourOf,
  SettingsPopoverButton,
  SliderField,
} from '../inspector/index.ts'
import { type BarControlProps, framingEdit, singleFramedClip } from './clip-controls.tsx'

const strokeStyles = ['none', 'solid', 'long_dash', 'dash', 'dot'] as const
/**
 * Dash and gap lengths for the button icons only; the clip stores the style's name. There is no
 * entry for none, whose button shows another icon.
 */
const strokeDashPatterns = { solid: undefined, long_dash: '15 4', dash: '10 4', dot: '2 2' }
/**
 * In slider units: 50 becomes a stroke width of 75.
 */
const strokeWeightMax = 50
const strokeDefaultWeight = 4
const strokeDefaultColour = '#000000'
const strokeUnitWidth = 1.5

/**
 * The weight is in slider units, not the stored width, and the style none exists only here, never
 * in a stored stroke.
 */
type StrokeSettings = { style: (typeof strokeStyles)[number]; weight: number; colour: string }

function clipStrokeOf({ style, weight, colour }: StrokeSettings): ClipStroke | undefined {
  if (style === 'none' || weight <= 0) return undefined
  return { width: strokeUnitWidth * weight, paint: pickerColourOf(colour), style }
}

export function StrokeControl({ host, items }: BarControlProps) {
  const { t } = useTranslation('editor')
  const clip = singleFramedClip(items)
  if (!clip) return null
  const { stroke } = clip
  // The inverse of the conversion above: a width of 6 gives 4, and no stroke gives 0. It stays
  // unrounded, so changing the style of a stroke 7 wide keeps its width although the slider shows
  // 5.
  const weight = (stroke?.width ?? 0) / strokeUnitWidth
  const colour = typeof stroke?.paint === 'string' ? stroke.paint : strokeDefaultColour
  // The change is spread last and so wins. Without a stroke the style falls back to solid, which
  // lets the slider alone start one. The style buttons replace a weight of 0 by the default, since
  // 0 would yield no stroke at all.
  const strokeEdit = (change: Partial<StrokeSettings>) =>
    framingEdit(clip.id)({
      stroke: clipStrokeOf({ style: stroke?.style ?? 'solid', weight, colour, ...change }),
    })

  // The colour row waits for a stroke: at weight 0 a colour edit would produce undefined and be
  // lost.
  return (
    <SettingsPopoverButton label={t('forms.stroke.weight')} icon={<WeightsIcon />}>
      <div className="grid grid-cols-5 gap-1.5">
        {strokeStyles.map((style) => (
          <IconButton
            key={style}
            size="sm"
            className="h-8 w-full rounded-large"
            aria-label={t(`forms.stroke.styles.${style}`)}
            title={t(`forms.stroke.styles.${style}`)}
            aria-pressed={style === (stroke?.style ?? 'none')}
            onClick={() =>
              host.run(() =>
                host.apply(strokeEdit({ style, weight: weight || strokeDefaultWeight })),
              )
            }
          >
            {style === 'none' ? <BanIcon /> : <DashIcon pattern={strokeDashPatterns[style]} />}
          </IconButton>
        ))}
      </div>
      <SliderField
        host={host}
        label={t('forms.stroke.weight')}
        max={strokeWeightMax}
        value={Math.round(weight)}
        edit={(weight) => strokeEdit({ weight })}
      />
      {stroke && (
        <div className="flex items-center justify-between text-caption font-medium text-on-surface-muted">
          {t('forms.stroke.color')}
          <ColourSwatchButton
            host={host}
            label={t('forms.stroke.color')}
            value={colour}
            edit={(colour) => strokeEdit({ colour })}
          />
        </div>
      )}
    </SettingsPopoverButton>
  )
}

/**
 * Four bars of thickness 1, 2, 3 and 4.
 */
function WeightsIcon() {
  return (
    <svg aria-hidden viewBox="0 0 24 24" fill="currentColor">
      <path d="M3 3h18v1H3zM3 7h18v2H3zM3 12h18v3H3zM3 18h18v4H3z" />
    </svg>
  )
}

/**
 * An undefined pattern leaves the dash attribute out, which draws the solid line.
 */
function DashIcon({ pattern }: { pattern: string | undefined }) {
  return (
    <svg aria-hidden viewBox="0 0 34 16" className="w-7!" stroke="currentColor" strokeWidth={2.5}>
      <path d="M0 8h34" strokeDasharray={pattern} />
    </svg>
  )
}
