/*
 * Decides which colours of saved styles can be seen and visits those. A group of styles is first
 * judged as a whole to find effects that are switched off, then each style is walked with that
 * list of keys to skip. Zero alpha or opacity hides further colours one by one.
 */
import { COLOR_ALPHA_KEYS, COLOR_KEYS } from '@kavrix/engine/catalogue'

import { isFiniteNumber, isRecord, recordOrEmpty } from '../../saved-values.ts'
import {
  elementsAt,
  fieldAt,
  type Place,
  type Visitor,
  walkPaint,
  walkStops,
  walkText,
} from './walk-values.ts'

/**
 * Styles that draw one text together. A stroke or shadow colour counts as soon as one of them
 * switches that effect on, since the others may lend it their colour.
 */
export function walkStyleGroup(styles: readonly Place[], visit: Visitor): void {
  const records = styles.map(({ value }) => recordOrEmpty(value))
  const widths = records.map((style) => style.strokeThickness).filter(isFiniteNumber)
  const shadows = records
    .map((style) => style.dropShadow)
    .filter((flag) => typeof flag === 'boolean')
  // A missing setting does not hide anything: with no thickness given, strokes count. Widths of 0
  // and 2 keep the stroke colours, a lone 0 drops them, and shadow flags work the same way.
  const unseen = [
    ...(widths.length > 0 && widths.every((width) => width <= 0) ? ['stroke', 'strokeColor'] : []),
    ...(shadows.length > 0 && !shadows.includes(true) ? ['dropShadowColor'] : []),
  ]
  for (const style of styles) walkStyle(style, unseen, visit)
}

function walkStyle(place: Place, unseenKeys: readonly string[], visit: Visitor): void {
  const style = place.value
  if (!isRecord(style)) return
  for (const key of COLOR_KEYS) {
    // Only an alpha of exactly 0 hides the colour; an absent one leaves it visible.
    if (style[key] === undefined || style[COLOR_ALPHA_KEYS[key]!] === 0) continue
    if (!unseenKeys.includes(key)) walkPaint(fieldAt(place, key), visit)
  }
  for (const key of ['fillGradientStops', 'gradientStops']) {
    for (const stop of elementsAt(fieldAt(place, key))) {
      // A stop may be a record with a colour or the bare colour itself, and the path differs
      // accordingly.
      walkText(isRecord(stop.value) ? fieldAt(stop, 'color') : stop, visit)
    }
  }
  if (style.backgroundOpacity !== 0) walkStops(fieldAt(place, 'backgroundGradient'), visit)
  for (const background of elementsAt(fieldAt(place, 'background')))
    walkBackground(background, visit)
}

function walkBackground(background: Place, visit: Visitor): void {
  const isSeen = (part: Place) => fieldAt(part, 'opacity').value !== 0
  const fill = fieldAt(background, 'fill')
  if (isSeen(fill)) {
    walkText(fieldAt(fill, 'color'), visit)
    walkStops(fieldAt(fill, 'gradient'), visit)
  }
  // Filtered after the places are made, so a shadow keeps its saved index: when the first is
  // hidden, the second is still `shadows[1]`.
  const shadows = elementsAt(fieldAt(background, 'shadows')).filter(isSeen)
  for (const part of [fieldAt(background, 'stroke'), fieldAt(background, 'glow'), ...shadows]) {
    walkText(fieldAt(part, 'color'), visit)
  }
}
