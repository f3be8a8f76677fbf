import {
  blend,
  box,
  disc,
  line,
  repeated,
  scatter,
  shape,
  STAGE,
  swing,
  tint,
} from '../drawing/shapes.ts'

export const sky = (...colours: string[]): string =>
  blend([0, 0, STAGE.width, STAGE.height], ...colours)

/** From this height to the bottom. */
export const ground = (top: number, ...colours: string[]): string =>
  blend([0, top, STAGE.width, STAGE.height - top], ...colours)

/** Light that fades evenly from a point. */
export function glow(x: number, y: number, radius: number, colour: string): string {
  const id = `glow${colour.slice(1)}`
  const stops = [1, 0.6, 0.2, 0].map(
    (opacity, index) =>
      `<stop offset="${index / 3}" stop-color="${colour}" stop-opacity="${opacity}"/>`,
  )
  return `<radialGradient id="${id}">${stops.join('')}</radialGradient>${disc(x, y, radius, `url(#${id})`)}`
}

export const sun = (x: number, y: number, radius: number, colour: string): string =>
  glow(x, y, radius * 3.2, colour) + disc(x, y, radius, '#fffbea')

const landBelow = (points: string[], fill: string): string =>
  shape(`M0 ${STAGE.height}L${points.join('L')}L${STAGE.width} ${STAGE.height}Z`, fill)

/** A jagged range whose peaks rise up to `height` above `base`. */
export function ridge(seed: number, base: number, height: number, fill: string): string {
  const points = Array.from({ length: 65 }, (_, step) => {
    const fold = (length: number) => Math.abs((((step + seed * 7) / length) % 2) - 1)
    const rise = 0.62 * fold(9.3 + seed) + 0.3 * fold(3.7) + 0.08 * scatter(seed * 70 + step)
    return `${step * 25} ${base - height * rise}`
  })
  return landBelow(points, fill)
}

/** Soft hills, or waves when the phase moves. */
export function swell(phase: number, base: number, height: number, fill: string, crests = 1.3) {
  const points = Array.from({ length: 101 }, (_, step) => {
    const angle = (step / 100) * crests * 2 * Math.PI
    const rise = Math.sin(angle + phase) + 0.35 * Math.sin(angle * 2.3 - phase)
    return `${step * 16} ${base - height * rise}`
  })
  return landBelow(points, fill)
}

/** Light on water, in a column below a point. */
export const glitter = (x: number, top: number, colour: string, time: number): string =>
  repeated(13, (row) => {
    const width = 70 + row * 14 + 90 * scatter(row + 3) + 26 * swing(time, 1, row * 1.7)
    const left = x - width / 2 + 22 * swing(time, 1, row * 2.3)
    return box([left, top + 12 + row * 22, width, 6], tint(colour, 0.8 - row * 0.05), 3)
  })

export const birds = (x: number, y: number, colour: string, time: number): string =>
  repeated(4, (bird) => {
    const wing = 9 * swing(time, 4, bird * 1.3)
    const [left, top] = [x + bird * 62 + 14 * swing(time), y + 70 * scatter(bird + 5)]
    return line(`M${left} ${top + wing}q12 -12 22 ${-wing}q10 ${wing - 12} 22 ${wing}`, colour, 4)
  })

export const mist = (top: number, height: number, colour: string): string =>
  blend([0, top, STAGE.width, height], `${colour}00`, `${colour}b0`, `${colour}00`)
