import { type CSSProperties, memo } from 'react'

import { cn } from '../variants.ts'
import { type GlowStop, glowStopsOf, type GlowTheme } from './horizon-stops.ts'

const RADIUS = 'max(110vw, 100dvh)'
const CENTRE_TOP = '255dvh'
const BASES = {
  light: 'bg-background',
  dark: 'bg-neutral-container',
  either: 'bg-background dark:bg-neutral-container',
}

export type HorizonGlowProps = {
  /** Without one the glow follows the page's theme. */
  theme?: GlowTheme
  hasBase?: boolean
  /** The glow is gone once its scroller has moved this far. */
  fadeOutAfterPx?: number
  className?: string
}

/** A rising sun of the brand's colours that fills its positioned parent. */
export const HorizonGlow = memo(function HorizonGlow({
  theme,
  hasBase = false,
  fadeOutAfterPx,
  className,
}: HorizonGlowProps) {
  return (
    <div
      aria-hidden
      className={cn(
        'pointer-events-none absolute inset-0 overflow-clip',
        hasBase && BASES[theme ?? 'either'],
        fadeOutAfterPx !== undefined && 'horizon-leaving',
        className,
      )}
      style={{ '--horizon-gone-at': `${fadeOutAfterPx ?? 0}px` } as CSSProperties}
    >
      <div className="horizon-box absolute -inset-x-[30vw] -top-[160dvh] -bottom-[40dvh]">
        <div
          className="absolute inset-0 bg-(image:--light) dark:bg-(image:--dark)"
          style={{ ...paintOf(circleOf, theme), transformOrigin: `50% ${CENTRE_TOP}` }}
        />
        <div
          className="absolute inset-x-0 bottom-0 origin-top bg-(image:--light) [mask-image:linear-gradient(transparent,black_30dvh)] dark:bg-(image:--dark)"
          style={{ ...paintOf(columnOf, theme), top: CENTRE_TOP }}
        />
      </div>
    </div>
  )
})

/** One element holds both themes' paint, so that a change of theme does not make it rise again. */
function paintOf(gradientOf: (stops: readonly GlowStop[]) => string, theme: GlowTheme | undefined) {
  return {
    '--light': gradientOf(glowStopsOf(theme ?? 'light')),
    '--dark': gradientOf(glowStopsOf(theme ?? 'dark')),
  }
}

function circleOf(stops: readonly GlowStop[]): string {
  const colours = stops.map(([colour, percent]) => `${colour} ${percent}%`)
  return `radial-gradient(${RADIUS} 95dvh at 50% ${CENTRE_TOP}, ${colours.join()})`
}

function columnOf(stops: readonly GlowStop[]): string {
  const side = (sign: '+' | '-') =>
    stops.map(([colour, percent]) => `${colour} calc(50% ${sign} ${percent / 100} * ${RADIUS})`)
  return `linear-gradient(to right, ${[...side('-').toReversed(), ...side('+')].join()})`
}
