/*
 * Defines the frame shapes on offer, with the icon and label for each. Regular outlines are
 * computed from points around the centre of a 24 by 24 box, the others are written out as SVG
 * paths. The outlines and characters become shape entries, which are grouped into the catalogue,
 * and a few of them are listed again for the short row.
 */
import type { TranslationKey } from '../../../foundation/locale/index.ts'

/**
 * Spaces points evenly around the centre at 12 12, clockwise from the top, because y grows
 * downwards in SVG. Four corners at radius 10 give 12 2, 22 12, 12 22 and 2 12. A turn of 0.5
 * shifts them all by half a step.
 */
const around = (corners: number, radiusOf: (corner: number) => number, turn = 0): string[] =>
  Array.from({ length: corners }, (_, corner) => {
    const angle = ((corner + turn) / corners) * 2 * Math.PI
    const radius = radiusOf(corner)
    return `${(12 + radius * Math.sin(angle)).toFixed(2)} ${(12 - radius * Math.cos(angle)).toFixed(2)}`
  })

const polygon = (corners: number) => `M${around(corners, () => 10).join('L')}Z`
/**
 * Walks twice as many corners as there are spikes and repeats the radii in turn. The corner count
 * must be a multiple of the radii for the pattern to close evenly: 9 spikes make 18 corners, three
 * rounds of six radii.
 */
const spikes = (count: number, ...radii: number[]) =>
  `M${around(count * 2, (corner) => radii[corner % radii.length]!).join('L')}Z`

const STAR = spikes(5, 10.5, 5.25)
/**
 * Six points at radius 6, turned by half a step so that a petal, not a gap, points straight up.
 */
const PETAL_FEET = around(6, () => 6, 0.5)
/**
 * Starts at the last foot so that six arcs close the ring. Neighbouring feet lie 6 apart, so a
 * radius of 3.2 just spans them, and the large-arc flag makes each petal bulge outwards.
 */
const FLOWER = `M${PETAL_FEET.at(-1)}${PETAL_FEET.map((foot) => `A3.2 3.2 0 1 1 ${foot}`).join('')}Z`
const CLOUD = 'M6.5 18.5a4.5 4.5 0 0 1-.4-9a6 6 0 0 1 11.6 1a4 4 0 0 1 .3 8Z'

/** Paths in a box of 24 by 24. */
const OUTLINES = {
  circle: 'M2 12a10 10 0 1 0 20 0a10 10 0 1 0-20 0Z',
  ellipse: 'M2 12a10 6.5 0 1 0 20 0a10 6.5 0 1 0-20 0Z',
  rectangle: 'M2 6h20v12H2Z',
  roundedRectangle: 'M7 3h10a4 4 0 0 1 4 4v10a4 4 0 0 1-4 4H7a4 4 0 0 1-4-4V7a4 4 0 0 1 4-4Z',
  triangle: 'M12 3l10 17H2Z',
  diamond: polygon(4),
  pentagon: polygon(5),
  hexagon: polygon(6),
  octagon: polygon(8),
  star: STAR,
  burst: spikes(12, 10.5, 7.5),
  badge: STAR,
  explosion: spikes(9, 11, 5, 8, 5.5, 10, 4.5),
  heart: 'M12 21C-5 10 5-2 12 7C19-2 29 10 12 21Z',
  flower: FLOWER,
  flower2: FLOWER,
  flower3: FLOWER,
  cloud: CLOUD,
  cloud2: CLOUD,
  cloud3: CLOUD,
  arrow: 'M2 8.5h11V4l9 8-9 8v-4.5H2Z',
  arrowLeft: 'M22 8.5H11V4l-9 8 9 8v-4.5h11Z',
  arrowUp: 'M8.5 22V11H4l8-9 8 9h-4.5v11Z',
  arrowDown: 'M8.5 2v11H4l8 9 8-9h-4.5V2Z',
  chevron: 'M3 4h10l8 8-8 8H3l8-8Z',
  cross: 'M8 2h8v6h6v8h-6v6H8v-6H2V8h6Z',
  plus: 'M9.5 2h5v7.5H22v5h-7.5V22h-5v-7.5H2v-5h7.5Z',
  ribbon: 'M2 7h20l-3 5 3 5H2l3-5Z',
  wave: 'M2 7q5-5 10 0t10 0v10q-5 5-10 0t-10 0Z',
  shield: 'M12 2l8.5 3v7c0 5-4 8.5-8.5 10c-4.5-1.5-8.5-5-8.5-10V5Z',
  drop: 'M12 2c3 4.5 7 8.5 7 13a7 7 0 0 1-14 0c0-4.5 4-8.5 7-13Z',
  crescent: 'M18 3.5a10 10 0 1 0 0 17a9 9 0 0 1 0-17Z',
  speechBubble: 'M5 4h14a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3h-8l-5 4v-4H5a3 3 0 0 1-3-3V7a3 3 0 0 1 3-3Z',
}

/**
 * Drawn shapes have a translated name; characters are their own label in every language.
 */
export type FrameShape = { type: string } & (
  | { icon: { outline: string }; label: { key: TranslationKey } }
  | { icon: { character: string }; label: { text: string } }
)

/**
 * A name has to exist both in the outlines and among the translation keys, and it also serves as
 * the shape's type.
 */
const named = (...types: (keyof typeof OUTLINES)[]): FrameShape[] =>
  types.map((type) => ({
    type,
    icon: { outline: OUTLINES[type] },
    label: { key: `editor:frame_shapes.names.${type}` },
  }))

/**
 * One shape per character, such as letter_A or number_0.
 */
const glyphFrameShapes = (prefix: string, characters: string): FrameShape[] =>
  Array.from(characters, (character) => ({
    type: `${prefix}_${character}`,
    icon: { character },
    label: { text: character },
  }))

const CATEGORIES = {
  basic: named('circle', 'ellipse', 'rectangle', 'roundedRectangle'),
  polygons: named('triangle', 'diamond', 'pentagon', 'hexagon', 'octagon'),
  stars: named('star', 'burst', 'badge', 'explosion', 'heart'),
  flowers: named('flower', 'flower2', 'flower3', 'cloud', 'cloud2', 'cloud3'),
  arrows: named('arrow', 'arrowLeft', 'arrowUp', 'arrowDown'),
  symbols: named('chevron', 'cross', 'plus', 'ribbon', 'wave'),
  special: named('shield', 'drop', 'crescent', 'speechBubble'),
  letters: glyphFrameShapes('letter', 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'),
  numbers: glyphFrameShapes('number', '0123456789'),
}

/**
 * Object.keys keeps the order written above, which is therefore the order of the sections in the
 * panel.
 */
export const frameShapeCatalog = (Object.keys(CATEGORIES) as (keyof typeof CATEGORIES)[]).map(
  (name) => ({
    labelKey: `editor:frame_shapes.categories.${name}` as const,
    shapes: CATEGORIES[name],
  }),
)

/**
 * Each of these is in the catalogue under the same type, so a shape being inserted shows as busy
 * in both places.
 */
export const featuredFrameShapes = named(
  'circle',
  'roundedRectangle',
  'star',
  'heart',
  'hexagon',
  'diamond',
  'shield',
  'flower',
)
