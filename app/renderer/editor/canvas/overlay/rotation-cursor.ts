/**
 * Makes the cursor for the rotation handles as an inline SVG and keeps it by angle, so repeated
 * renders reuse the same string. Rounding to steps of 5 degrees limits the cache to 72 cursors.
 */
const STEP_DEGREES = 5
const ARC = 'M5 12a7 7 0 0 1 14 0'
const HEADS = 'M5 15.5 3 12h4zM19 15.5 17 12h4z'

const cursors = new Map<number, string>()

/** A bent double arrow, turned clockwise from pointing over the top. */
export function rotationCursor(degrees: number): string {
  // The second remainder brings negative angles into range: -43 rounds to -45 and becomes 315.
  const angle = (((Math.round(degrees / STEP_DEGREES) * STEP_DEGREES) % 360) + 360) % 360
  const cursor = cursors.get(angle) ?? drawCursor(angle)
  cursors.set(angle, cursor)
  return cursor
}

function drawCursor(angle: number): string {
  // The wider black strokes go first and leave an outline around the white arrow.
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24">` +
    `<g transform="rotate(${angle} 12 12)" stroke-linejoin="round" stroke-linecap="round">` +
    `<path d="${ARC}" fill="none" stroke="black" stroke-width="3.5"/>` +
    `<path d="${HEADS}" stroke="black" stroke-width="2.5"/>` +
    `<path d="${ARC}" fill="none" stroke="white" stroke-width="1.8"/>` +
    `<path d="${HEADS}" fill="white"/></g></svg>`
  // The hot spot is the picture's centre, the point it is turned about.
  return `url("data:image/svg+xml,${encodeURIComponent(picture)}") 12 12, auto`
}
