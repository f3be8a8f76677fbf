import { type CSSProperties, useMemo } from 'react'

import { cn } from '../variants.ts'
import { type GlowStop, glowStopsOf, type GlowTheme } from './horizon-stops.ts'

const RADIUS = 'max(110vw, 100dvh)'
const CENTRE_TOP = '255dvh'

export type HorizonGlowProps = {
  /** Without one the glow follows the page's theme. */
  theme?: GlowTheme
  hasBase?: boolean
  /** The glow is gone once its scroller has moved this far. */
  fadeOutAfterPx?: number
  className?: string
}

/** A rising sun of the brand's colours that fills its positioned parent. */
export function HorizonGlow({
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
        fadeOutAfterPx !== undefined && 'horizon-leaving',
        className,
      )}
      style={{ '--horizon-gone-at': `${fadeOutAfterPx ?? 0}px` } as CSSProperties}
    >
      {theme !== 'dark' && (
        <Glow theme="light" className={cn(hasBase && 'bg-background', !theme && 'dark:hidden')} />
      )}
      {theme !== 'light' && (
        <Glow
          theme="dark"
          className={cn(hasBase && 'bg-neutral-container', !theme && 'hidden dark:block')}
        />
      )}
    </div>
  )
}

function Glow({ theme, className }: { theme: GlowTheme; className: string }) {
  const stops = useMemo(() => glowStopsOf(theme), [theme])
  return (
    <div className={cn('absolute inset-0', className)}>
      <div className="horizon-box absolute -inset-x-[30vw] -top-[160dvh] -bottom-[40dvh]">
        <div
          className="absolute inset-0"
          style={{ background: circleOf(stops), transformOrigin: `50% ${CENTRE_TOP}` }}
        />
        <div
          className="absolute inset-x-0 bottom-0 origin-top [mask-image:linear-gradient(transparent,black_30dvh)]"
          style={{ top: CENTRE_TOP, background: columnOf(stops) }}
        />
      </div>
    </div>
  )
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
