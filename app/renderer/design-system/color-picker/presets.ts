/**
 * Holds gradient presets and colour swatches, and turns a gradient into CSS text or a canvas fill.
 * Both outputs read the same angle and stops, with offsets as fractions from 0 to 1. Angles follow
 * CSS: 0 runs upwards and 90 to the right.
 */
export type GradientStop = { color: string; offset: number }
export type GradientPreset = { id: string; angle: number; stops: GradientStop[] }

/**
 * The three colours land at 0, 0.5 and 1, running from the top left towards the bottom right.
 */
function diagonal(id: string, ...colors: [string, string, string]): GradientPreset {
  return { id, angle: 135, stops: colors.map((color, index) => ({ color, offset: index / 2 })) }
}

/** Saved projects name a preset by its place in this list. */
export const GRADIENT_PRESETS: readonly GradientPreset[] = [
  diagonal('sunset', '#f9a8d4', '#fbbf24', '#f472b6'),
  diagonal('violet', '#818cf8', '#c084fc', '#f472b6'),
  diagonal('mint', '#6ee7b7', '#3b82f6', '#f472b6'),
  diagonal('coral', '#fb923c', '#f472b6', '#a78bfa'),
  diagonal('ocean', '#67e8f9', '#3b82f6', '#6366f1'),
  diagonal('ember', '#fde047', '#f97316', '#ef4444'),
  diagonal('lilac', '#c084fc', '#818cf8', '#f472b6'),
  diagonal('meadow', '#a3e635', '#fbbf24', '#3b82f6'),
]

/** One row for each hue, from light to dark. */
export const COLOR_SWATCHES: readonly (readonly string[])[] = [
  '#ffffff #f6f6f6 #e4e4e4 #bebebe #999999 #767676 #313131 #0d0d0d #000000',
  '#ffeaea #ffcbcb #ffa4a4 #ff7676 #ff5353 #ff2c2c #ff0000 #dc0000 #a80000',
  '#fff7ee #ffe8cb #ffd8a9 #ffc782 #ffb55a #ff9f2a #ff8c00 #d97700 #ae6000',
  '#feffe8 #fdffb9 #fbff8b #f9ff59 #f7ff18 #eef604 #c7ce00 #a5aa00 #808400',
  '#eefff0 #c8ffd0 #96ffab #60ff82 #38ff65 #14ff4e #00e639 #00c030 #009626',
  '#eef4ff #cce0ff #a4c8ff #76acff #5394ff #2c7aff #0066ff #0055d9 #0044ae',
  '#f5eeff #e0ccff #c8a4ff #ac76ff #9453ff #7a2cff #6600ff #5500d9 #4400ae',
].map((row) => row.split(' '))

export function gradientCss({ angle, stops }: Omit<GradientPreset, 'id'>): string {
  // CSS wants percentages, so an offset of 0.5 is written as 50%.
  const stopTexts = stops.map(({ color, offset }) => `${color} ${offset * 100}%`)
  return `linear-gradient(${[`${angle}deg`, ...stopTexts].join(', ')})`
}

/** Fills a canvas area as the style sheet's gradient of the same angle would. */
export function fillPresetGradient(
  context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
  { angle, stops }: Omit<GradientPreset, 'id'>,
  width: number,
  height: number,
): void {
  const radians = (angle * Math.PI) / 180
  const [sin, cos] = [Math.sin(radians), Math.cos(radians)]
  // CSS makes the gradient line just long enough for the corners to get the pure end colours. At
  // 135 degrees on 200 by 100 half of it is about 106, so it runs from 25, -25 to 175, 125, partly
  // outside the area.
  const halfLength = (Math.abs(width * sin) + Math.abs(height * cos)) / 2
  // Canvas y grows downwards, so the cosine is added at the start and subtracted at the end; angle
  // 0 thus starts at the bottom edge.
  const gradient = context.createLinearGradient(
    width / 2 - halfLength * sin,
    height / 2 + halfLength * cos,
    width / 2 + halfLength * sin,
    height / 2 - halfLength * cos,
  )
  for (const { color, offset } of stops) gradient.addColorStop(offset, color)
  // The context keeps this gradient as its fill style after the call.
  context.fillStyle = gradient
  context.fillRect(0, 0, width, height)
}
