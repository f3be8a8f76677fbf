import { type ColorHolder, type ColorVisit, isVisibleHexColor } from '@kavrix/engine/catalogue'

import {
  isFiniteNumber,
  isRecord,
  listOf,
  recordOrEmpty,
  type SavedRecord,
} from '../../saved-values.ts'

export type Visitor = (found: ColorVisit) => void

/** Where a saved value stands. */
export type Place = { holder: ColorHolder; key: string | number; path: string; value: unknown }

export function fieldAt({ value, path }: Pick<Place, 'value' | 'path'>, key: string): Place {
  const holder = recordOrEmpty(value)
  return { holder, key, path: `${path}.${key}`, value: holder[key] }
}

export function elementsAt({ value: holder, path }: Place): Place[] {
  if (!Array.isArray(holder)) return []
  return holder.map((value, key) => ({ holder, key, path: `${path}[${key}]`, value }))
}

export function walkText({ holder, key, path, value }: Place, visit: Visitor): void {
  if (isVisibleHexColor(value)) visit({ holder, key, path, color: value, form: 'string' })
}

/** A colour as a number, a text, or a list of texts. */
export function walkPaint(place: Place, visit: Visitor): void {
  const { holder, key, path, value } = place
  if (typeof value === 'number') {
    visit({ holder, key, path, color: `#${hexDigitsOf(value, 0xffffff, 6)}`, form: 'number' })
  }
  for (const text of [place, ...elementsAt(place)]) walkText(text, visit)
}

export function walkStops(gradient: Place, visit: Visitor): void {
  for (const stop of elementsAt(fieldAt(gradient, 'stops'))) walkText(fieldAt(stop, 'color'), visit)
}

export function walkPalette(palette: Place, visit: Visitor): void {
  for (const pair of elementsAt(fieldAt(palette, 'colors'))) {
    const [, color] = elementsAt(pair)
    if (color) walkText(color, visit)
  }
}

/** Channel fractions, lists of them, or a gradient of an animation. */
export function walkColorValue(place: Place, visit: Visitor): void {
  const { key, path, value } = place
  if (isChannelList(value)) {
    const digits = value.slice(0, 3).map((channel) => hexDigitsOf(channel * 255, 255, 2))
    if (value[3] !== 0)
      visit({ holder: value, key, path, color: `#${digits.join('')}`, form: 'vector' })
  } else if (isRecord(value)) {
    const offsets = listOf(value.colorStops)
    for (const [index, color] of elementsAt(fieldAt(place, 'colorValues')).entries()) {
      if (alphaAt(value, Number(offsets[index])) !== 0) walkColorValue(color, visit)
    }
  } else {
    for (const element of elementsAt(place)) walkColorValue(element, visit)
  }
}

function isChannelList(value: unknown): value is number[] {
  if (!Array.isArray(value) || value.length < 3 || value.length > 4) return false
  return value.every((channel) => typeof channel === 'number' && channel >= 0 && channel <= 1)
}

function hexDigitsOf(value: number, max: number, length: number): string {
  return Math.round(Math.min(max, Math.max(0, value)))
    .toString(16)
    .padStart(length, '0')
}

function alphaAt(gradient: SavedRecord, offset: number): number {
  const alphas = listOf(gradient.alphaValues)
  const stops = listOf(gradient.alphaStops)
    .flatMap((at, index) => {
      const alpha = alphas[index]
      return isFiniteNumber(at) && isFiniteNumber(alpha) ? [{ at, alpha }] : []
    })
    .sort((one, other) => one.at - other.at)
  const index = stops.findIndex(({ at }) => offset <= at)
  const next = stops[index]
  const previous = stops[index - 1]
  if (!next || !previous) return (next ?? stops.at(-1))?.alpha ?? 1
  const progress = (offset - previous.at) / Math.max(Number.EPSILON, next.at - previous.at)
  return previous.alpha + (next.alpha - previous.alpha) * progress
}
