import type { Framing, ShownFace } from './framing.ts'

type Size = { width: number; height: number }

/** The middles of the headline and of the captions, in pixels of the display. */
export type LetterPlaces = { headlineY?: number; captionsY?: number }

/** How high letters are, and the faces that are seen while they are read. */
type Letters = { height: number; faces: readonly ShownFace[] }

/** A height for their middle, and the share of them that would lie on faces there. */
type Place = { middle: number; hidden: number }

/** Of the display's height. */
const USUAL_HEADLINE = 0.18
const [HIGHEST_CAPTIONS, LOWEST_CAPTIONS] = [0.6, 0.9]
const STEP = 0.01
/** Of their height: letters that only touch something seem to hide it. */
const MARGIN = 0.1
/** Somebody who leans over for a moment moves no letters. */
const BRIEF_SHARE = 0.02

const placesOf = (middles: number[], { height, faces }: Letters): Place[] =>
  middles.map((middle) => {
    const reach = height * (0.5 + MARGIN)
    const overlaps = faces.map(({ top, bottom }) =>
      Math.max(0, Math.min(middle + reach, bottom) - Math.max(middle - reach, top)),
    )
    const sum = overlaps.reduce((total, each) => total + each, 0)
    return { middle, hidden: sum / (2 * reach) / Math.max(1, faces.length) }
  })

const heightsBetween = (from: number, to: number, { height }: Size): number[] =>
  Array.from(
    { length: Math.max(0, Math.floor((to - from) / (STEP * height)) + 1) },
    (_, step) => from + step * STEP * height,
  )

/** Where the page puts a headline that nobody has placed: on the seam between two cells, or above a single one. */
export function usualHeadlineYOf({ cells: [upper, lower] }: Framing, { height }: Size): number {
  if (lower) return lower.box[1]
  const isBelowBand = upper !== undefined && upper.box[1] > 0
  return isBelowBand ? upper.box[1] / 2 : height * USUAL_HEADLINE
}

/**
 * Where letters hide no face: the captions, which keep one height for all shots, near their usual
 * one, and the headline at its own or else below the faces there.
 */
export function letterPlacesOf(
  display: Size,
  captions: Letters & { usualY: number },
  headline: Letters & { usualY: number },
): Required<LetterPlaces> {
  const distanceOf = (middle: number): number => Math.abs(middle - captions.usualY)
  const others = heightsBetween(
    HIGHEST_CAPTIONS * display.height,
    LOWEST_CAPTIONS * display.height,
    display,
  )
  const nearestFirst = others.toSorted((one, other) => distanceOf(one) - distanceOf(other))
  const below = heightsBetween(headline.usualY, display.height, display)
  const headlines = placesOf([headline.usualY, ...below], headline)
  const apart = ((headline.height + captions.height) / 2) * (1 + 2 * MARGIN)
  const pairs = placesOf([captions.usualY, ...nearestFirst], captions).flatMap((lower) =>
    headlines
      .filter(({ middle }) => lower.middle - middle >= apart)
      .map((upper) => ({ upper, lower, hidden: upper.hidden + lower.hidden })),
  )
  const least = Math.min(...pairs.map(({ hidden }) => hidden))
  const best = pairs.find(({ hidden }) => hidden <= least + BRIEF_SHARE)
  return {
    headlineY: best?.upper.middle ?? headline.usualY,
    captionsY: best?.lower.middle ?? captions.usualY,
  }
}
