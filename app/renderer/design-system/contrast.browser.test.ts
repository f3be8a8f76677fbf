/*
 * Measures, once in each theme, how far text colours stand out from the grounds under them, and
 * gathers the pairs whose ratio is too low. A token's name becomes a CSS variable on a probe
 * element, the browser's computed colour is painted on a shared one-pixel canvas, and the pixel is
 * read back as a luminance. The stylesheet import supplies the tokens.
 */
import './styles.css'

import { describe, expect, test } from 'vitest'

const ROLES = ['main', 'basic', 'support', 'accent', 'success', 'alert', 'error', 'info', 'neutral']
const GROUNDS = ['background', 'surface', 'surface-variant', 'surface-variant-2']

/** Text colours with the colours they stand on, by the names of their tokens. */
const PAIRS: [text: string, ground: string][] = [
  ...['on-surface', 'on-surface-muted', ...ROLES].flatMap((text) =>
    GROUNDS.map((ground): [string, string] => [text, ground]),
  ),
  ...ROLES.flatMap((role): [string, string][] => [
    [`on-${role}`, role],
    [`on-${role}`, `${role}-hovered`],
    [`on-${role}-container`, `${role}-container`],
    [`on-${role}-container`, `${role}-container-hovered`],
  ]),
  ['on-surface-muted', 'neutral-container'],
  ...['kavie-purple', 'kavie-pink', 'kavie-hot-pink', 'kavie-peach'].map(
    (stop): [string, string] => ['on-gradient', stop],
  ),
]

const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!

/** The relative luminance of a token's colour as it is painted. */
function luminanceOf(token: string): number {
  const probe = document.body.appendChild(document.createElement('i'))
  probe.style.color = `var(--color-${token}, red)`
  // The computed style is live, so the colour has to be read while the probe is still in the
  // document.
  canvas.fillStyle = getComputedStyle(probe).color
  probe.remove()
  canvas.fillRect(0, 0, 1, 1)
  const [r, g, b] = [...canvas.getImageData(0, 0, 1, 1).data].map((channel) => {
    const value = channel / 255
    // Undoes the sRGB curve: a channel of 128 is about 0.502 of full and becomes about 0.216 in
    // linear light.
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!
}

/**
 * Sorting makes the order of the arguments irrelevant; black and white give 1.05 / 0.05 = 21.
 */
function contrastOf(one: string, other: string): number {
  const [darker, lighter] = [luminanceOf(one), luminanceOf(other)].sort((a, b) => a - b)
  return (lighter! + 0.05) / (darker! + 0.05)
}

describe.each(['light', 'dark'])('in the %s theme', (theme) => {
  test('every text reaches 4.5:1 on its ground', () => {
    document.documentElement.dataset.theme = theme
    const tooFaint = PAIRS.map(([text, ground]) => ({
      text,
      ground,
      ratio: contrastOf(text, ground),
    }))
      .filter(({ ratio }) => ratio < 4.5)
      .map(({ text, ground, ratio }) => `${text} on ${ground}: ${ratio.toFixed(2)}`)
    expect(tooFaint).toEqual([])
  })
})
