/**
 * Turns a short table of colour shares per theme into 51 evenly spaced CSS colour stops for a
 * glow. For each stop, `glowStopsOf` averages the interpolated shares at nearby percentages, and
 * `colourOf` writes the three means as nested `color-mix` calls.
 */
export type GlowTheme = 'dark' | 'light'
export type GlowStop = readonly [colour: string, percent: number]

/** How much of each brand colour shows; what is missing to one is transparent. */
type Mixture = readonly [orange: number, pink: number, lilac: number]
type Stops = readonly (readonly [percent: number, mixture: Mixture])[]

/**
 * The percentages must rise within a theme, since `shareAt` searches for the stops on either side.
 */
const HORIZON_GLOW_STOPS: Record<GlowTheme, Stops> = {
  dark: [
    [0, [1, 0, 0]],
    [26, [1, 0, 0]],
    [38, [0, 1, 0]],
    [50, [0, 0, 1]],
    [62, [0, 0, 1]],
    [72, [0, 0, 0.45]],
    [82, [0, 0, 0]],
  ],
  light: [
    [0, [0.85, 0, 0]],
    [26, [0.8, 0, 0]],
    [38, [0, 0.65, 0]],
    [50, [0, 0, 0.55]],
    [62, [0, 0, 0.5]],
    [72, [0, 0, 0.22]],
    [82, [0, 0, 0]],
  ],
}

const STEP_PERCENT = 2
const NEIGHBOURS = [-12, -9, -6, -3, 0, 3, 6, 9, 12]

/** The eye sees a ring at every corner of a gradient, so each colour is a mean of its neighbours. */
export function glowStopsOf(theme: GlowTheme): GlowStop[] {
  return Array.from({ length: 100 / STEP_PERCENT + 1 }, (_, step) => {
    const percent = step * STEP_PERCENT
    const meanOf = (colour: number) =>
      NEIGHBOURS.reduce(
        (sum, offset) => sum + shareAt(HORIZON_GLOW_STOPS[theme], percent + offset, colour),
        0,
      ) / NEIGHBOURS.length
    return [colourOf([meanOf(0), meanOf(1), meanOf(2)]), percent]
  })
}

/**
 * Interpolates linearly: light orange at 32 lies halfway between 0.8 at 26 and 0 at 38, so 0.4.
 * Outside the table both searches end at the same outer stop, whose share then holds.
 */
function shareAt(stops: Stops, percent: number, colour: number): number {
  const [from, before] = stops.findLast(([at]) => at <= percent) ?? stops[0]!
  const [to, after] = stops.find(([at]) => at > percent) ?? stops.at(-1)!
  const progress = to === from ? 0 : (percent - from) / (to - from)
  return before[colour]! + (after[colour]! - before[colour]!) * progress
}

function colourOf([orange, pink, lilac]: Mixture): string {
  // Where a colour pair is absent its share is 0 / 0, and `|| 0` turns that NaN into 0%. Means of
  // 0, 0 and 0.5 thus end as 50.0% lilac over transparent.
  const mix = (first: string, share: number, second: string) =>
    `color-mix(in srgb, ${first} ${((share || 0) * 100).toFixed(1)}%, ${second})`
  const warm = mix('var(--color-brand-orange)', orange / (orange + pink), 'var(--color-brand-pink)')
  const strength = orange + pink + lilac
  const hue = mix(warm, (orange + pink) / strength, 'var(--color-brand-lilac)')
  return mix(hue, strength, 'transparent')
}
