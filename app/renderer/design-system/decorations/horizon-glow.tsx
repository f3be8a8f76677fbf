import type { CSSProperties } from 'react'

import { cn } from '../variants.ts'

type Theme = 'dark' | 'light'
type Stop = readonly [colour: string, percent: number]

const brand = (name: 'orange' | 'pink' | 'lilac', strength = 100) =>
  `color-mix(in srgb, var(--color-brand-${name}) ${strength}%, transparent)`

const HORIZON_GLOW_STOPS: Record<Theme, readonly Stop[]> = {
  dark: [
    [brand('orange'), 0],
    [brand('orange'), 26],
    [brand('pink'), 38],
    [brand('lilac'), 50],
    [brand('lilac'), 62],
    [brand('lilac', 45), 72],
    ['transparent', 82],
  ],
  light: [
    [brand('orange', 85), 0],
    [brand('orange', 80), 26],
    [brand('pink', 65), 38],
    [brand('lilac', 55), 50],
    [brand('lilac', 50), 62],
    [brand('lilac', 22), 72],
    ['transparent', 82],
  ],
}

const RADIUS = 'max(110vw, 100dvh)'
const CENTRE_TOP = '255dvh'

export type HorizonGlowProps = {
  /** Without one the glow follows the page's theme. */
  theme?: Theme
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

function Glow({ theme, className }: { theme: Theme; className: string }) {
  const stops = HORIZON_GLOW_STOPS[theme]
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

function circleOf(stops: readonly Stop[]): string {
  const colours = stops.map(([colour, percent]) => `${colour} ${percent}%`)
  return `radial-gradient(${RADIUS} 95dvh at 50% ${CENTRE_TOP}, ${colours.join()})`
}

function columnOf(stops: readonly Stop[]): string {
  const side = (sign: '+' | '-') =>
    stops.map(([colour, percent]) => `${colour} calc(50% ${sign} ${percent / 100} * ${RADIUS})`)
  return `linear-gradient(to right, ${[...side('-').toReversed(), ...side('+')].join()})`
}
