/*
 * Runs the real detector in a browser on drawn faces. It checks that frames handed in at once keep
 * their own answers, that a frame which cannot be sent fails alone, and that closing refuses a
 * frame still waiting.
 */
import { expect, test } from 'vitest'

import { createFaceDetector } from './create-face-detector.ts'

/** A shaded oval with hair, brows, eyes, a nose and lips, 100 wide, about its middle. */
const faceOf = (x: number, skin: string): string => `<g transform="translate(${x} 140) scale(0.9)">
  <ellipse cy="-18" rx="56" ry="56" fill="#2b1e1e"/><rect x="-20" y="40" width="40" height="50" fill="${skin}"/>
  <rect x="-80" y="84" width="160" height="120" rx="36" fill="#2f7f86"/>
  <ellipse rx="49" ry="62" fill="${skin}"/><ellipse rx="49" ry="62" fill="url(#shade)"/>
  <path d="M-34-22q12-6 23-1M34-22q-12-6-23-1" stroke="#2b1e1e" stroke-width="4" fill="none"/>
  <ellipse cx="-21" cy="-7" rx="10" ry="5" fill="#fff"/><ellipse cx="21" cy="-7" rx="10" ry="5" fill="#fff"/>
  <circle cx="-21" cy="-7" r="5" fill="#221"/><circle cx="21" cy="-7" r="5" fill="#221"/>
  <path d="M2-6l8 24q-10 6-20 0q12-2 12-24" fill="#0004"/><ellipse cy="35" rx="16" ry="6" fill="#a04040"/></g>`

async function frameOf(content: string): Promise<ImageBitmap> {
  const shade =
    '<radialGradient id="shade"><stop offset="0.6" stop-opacity="0"/><stop offset="1" stop-opacity="0.25"/></radialGradient>'
  // The picture is 2.5 times the size of its view box, but results are fractions, so positions can
  // be reckoned in view box units: 128 of 512 is 0.25.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="720" viewBox="0 0 512 288">${shade}<rect width="512" height="288" fill="#cfd8dc"/>${content}</svg>`
  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
  await image.decode()
  return createImageBitmap(image)
}

test('frames handed in together each get their own faces, and a bad one harms no other', async () => {
  const detector = await createFaceDetector()
  const frames = await Promise.all(
    [faceOf(128, '#f5c9a8') + faceOf(384, '#a5683f'), '', faceOf(256, '#cf9468'), ''].map(frameOf),
  )
  // A closed bitmap cannot be transferred, so sending it throws and its promise rejects without
  // the worker seeing it.
  const closed = frames.pop()!
  closed.close()
  await expect(detector.detect(closed)).rejects.toThrow()

  const found = await Promise.all(frames.map(detector.detect))
  // Sorted from left to right, because the detector's order follows confidence, not position.
  const middles = found.map((faces) =>
    faces.map(({ x, width }) => x + width / 2).toSorted((a, b) => a - b),
  )
  const near = (value: number): unknown => expect.closeTo(value, 1)
  expect(middles).toEqual([[near(0.25), near(0.75)], [], [near(0.5)]])
  // The oval is about 100 wide and scaled by 0.9, hence 90 of 512, or roughly 0.18.
  expect(found[2]![0]!.width).toBeCloseTo(90 / 512, 1)

  // Closing follows in the same turn, before the queued frame is sent.
  const waiting = detector.detect(await frameOf(''))
  detector.close()
  await expect(waiting).rejects.toThrow('closed')
})
