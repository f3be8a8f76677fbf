/*
 * Draws the two switches for a text's fill, solid and gradient, and the choice of direction. Both
 * switches write the same `fill` field, so turning one on replaces what the other had set, and
 * turning either off leaves the text transparent. Colours carry over between the two where they
 * can.
 */
import { useTranslation } from 'react-i18next'

import { cn } from '../../../../design-system/index.ts'
import { ColourToggleRow, GradientToggleRow } from '../../../inspector/index.ts'
import { TILE_RING } from '../../parts/index.ts'
import { linearGradient, setGradientStop, textFill, transparentColour } from '../text-style.ts'
import type { TextStyling } from './text-styling.ts'

const SECOND_COLOUR = '#ff2d95'
/**
 * Degrees as in a CSS linear-gradient: 90 runs to the right and 180 downwards.
 */
const ACROSS = 90
const DOWN = 180

const gradientDirections = [
  { angle: ACROSS, label: 'gradient_h' },
  { angle: DOWN, label: 'gradient_v' },
] as const

type Gradient = { from: string; to: string; angle: number }

export function FillRows({ host, text, edit, apply }: TextStyling) {
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  const fill = textFill(host.project, text)
  // A gradient or a mixed fill has no one solid colour and reads as transparent here; the switch
  // below looks at `mixed` separately, so that it still shows as on.
  const solid = fill.kind === 'solid' ? fill.color : transparentColour
  const isDrawn = solid !== transparentColour
  // Without a gradient, this is the one that the switch would create: from the present solid
  // colour, or white if there is none, down to the second colour. Its `from` is also what the
  // solid switch writes, so a gradient turned solid keeps its first colour.
  const gradient: Gradient =
    fill.kind === 'gradient'
      ? fill
      : { from: isDrawn ? solid : '#ffffff', to: SECOND_COLOUR, angle: DOWN }
  const { from, to, angle } = gradient
  return (
    <>
      <ColourToggleRow
        host={host}
        label={t('solid')}
        enabled={isDrawn || fill.kind === 'mixed'}
        color={solid}
        colorEdit={(fill) => edit({ fill })}
        onToggle={(isOn) => apply({ fill: isOn ? from : transparentColour })}
      />
      <GradientToggleRow
        host={host}
        label={t('gradient')}
        enabled={fill.kind === 'gradient'}
        colors={[from, to]}
        colorEdit={(index, colour) => edit({ fill: setGradientStop(text, index, colour) })}
        onToggle={(isOn) =>
          apply({ fill: isOn ? linearGradient(from, to, angle) : transparentColour })
        }
      />
      {fill.kind === 'gradient' && (
        <GradientDirectionPicker
          gradient={gradient}
          onSelect={(chosen) => apply({ fill: linearGradient(from, to, chosen) })}
        />
      )}
    </>
  )
}

type DirectionPickerProps = { gradient: Gradient; onSelect: (angle: number) => void }

function GradientDirectionPicker({ gradient, onSelect }: DirectionPickerProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'text_advanced' })
  // Only two directions are offered, so a gradient at another angle, such as 45, shows the
  // downward tile as pressed. Its own angle stays until a tile is clicked.
  const selected = gradient.angle === ACROSS ? ACROSS : DOWN
  return (
    <div className="flex gap-3 py-1">
      {gradientDirections.map(({ angle, label }) => (
        <button
          key={angle}
          type="button"
          aria-label={t(label)}
          aria-pressed={angle === selected}
          title={t(label)}
          className={cn(TILE_RING, 'h-8 flex-1 rounded-large inset-ring inset-ring-on-surface/15')}
          style={{ background: `linear-gradient(${angle}deg, ${gradient.from}, ${gradient.to})` }}
          onClick={() => onSelect(angle)}
        />
      ))}
    </div>
  )
}
