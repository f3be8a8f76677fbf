/** Every setting is drawn on a stage of this size. */
export const STAGE = { width: 1600, height: 900 }

/** Everything that moves comes back to its place after this time. */
export const LOOP_SECONDS = 4

/** Left, top, width and height. */
export type Area = readonly [number, number, number, number]

export const box = ([x, y, width, height]: Area, fill: string, radius = 0): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`

export const oval = (x: number, y: number, rx: number, ry: number, fill: string): string =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"/>`

export const disc = (x: number, y: number, radius: number, fill: string): string =>
  oval(x, y, radius, radius, fill)

export const shape = (path: string, fill: string): string => `<path d="${path}" fill="${fill}"/>`

export const line = (path: string, colour: string, width: number): string =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

export const group = (transform: string, ...parts: string[]): string =>
  `<g transform="${transform}">${parts.join('')}</g>`

export const placed = (x: number, y: number, scale: number, ...parts: string[]): string =>
  group(`translate(${x} ${y}) scale(${scale})`, ...parts)

/** The parts and their mirror image about the vertical axis. */
export const paired = (...parts: string[]): string =>
  parts.join('') + group('scale(-1 1)', ...parts)

export const repeated = (count: number, draw: (index: number) => string): string =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/** Shows one area of a drawing in another, and nothing beyond it. */
export const view = ([x, y, width, height]: Area, shown: Area, ...parts: string[]): string =>
  `<svg x="${x}" y="${y}" width="${width}" height="${height}" viewBox="${shown.join(' ')}" preserveAspectRatio="none">${parts.join('')}</svg>`

/** Out of focus, and solid to the very edges. */
export const blurred = (radius: number, ...parts: string[]): string =>
  `<filter id="blur"><feGaussianBlur stdDeviation="${radius}"/><feComponentTransfer><feFuncA type="linear" slope="0" intercept="1"/></feComponentTransfer></filter>` +
  `<g filter="url(#blur)">${parts.join('')}</g>`

/** A box whose colours run from top to bottom. */
export function blend(area: Area, ...colours: string[]): string {
  const id = `blend${colours.join('').replaceAll('#', '')}`
  const stops = colours.map(
    (colour, index) => `<stop offset="${index / (colours.length - 1)}" stop-color="${colour}"/>`,
  )
  const gradient = `<linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient>`
  return gradient + box(area, `url(#${id})`)
}

export const tint = (colour: string, opacity: number): string =>
  `rgba(${[1, 3, 5].map((at) => parseInt(colour.slice(at, at + 2), 16)).join(',')},${opacity})`

/** Light around a point, in flat rings. */
export const halo = (x: number, y: number, radius: number, colour: string): string =>
  repeated(3, (ring) => disc(x, y, radius * (1 - ring * 0.24), tint(colour, 0.1)))

/** From -1 to 1 and back, a whole number of times in a loop. */
export const swing = (time: number, turns = 1, phase = 0): number =>
  Math.sin((time / LOOP_SECONDS) * turns * 2 * Math.PI + phase)

/** From 0 to 1: looks like chance, but is the same at every drawing. */
export const scatter = (seed: number): number => Math.abs(Math.sin(seed * 12.9898) * 43_758.5) % 1
