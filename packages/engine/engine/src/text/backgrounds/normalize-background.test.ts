/*
 * Feeds malformed layers through the normalizer and checks what survives. The first table holds
 * values that leave no layer at all, the second pairs fields of an otherwise valid layer with what
 * is kept of them.
 */
import { expect, test } from 'vitest'

import { normalizeBackgroundSpec } from './normalize-background.ts'

test.each([[{}], [[]], [[null, { kind: 'shape' }, { id: 'a', kind: 'glow' }]]])(
  '%j holds no layer',
  (value) => {
    expect(normalizeBackgroundSpec(value)).toBeNull()
  },
)

// The toEqual matcher ignores properties that are undefined, so a dropped field is simply absent
// from the expected value, while the empty corners list has to appear there.
test.each([
  [
    { box: { radius: 0.8, crop: { x: [0.9, -1], y: [0, 1, 2] }, padding: [1, 2, 3] } },
    { box: { radius: 0.5, crop: { x: [0, 0.9] } } },
  ],
  [
    { fill: { opacity: 2, slice: [1, 1, 1, -1], gradient: { angle: 0, stops: [{ offset: 0 }] } } },
    { fill: { opacity: 1 } },
  ],
  [{ marker: { grain: 0.3, passes: 0, tilt: Number.NaN } }, { marker: { gaps: 0.3 } }],
  [
    { sketch: { front: 't' }, frame: { corners: [], sides: ['top', 'x', 'left'] } },
    { sketch: { front: ['t'] }, frame: { corners: [], sides: ['left', 'top'] } },
  ],
  [
    { shadows: [{ color: 'red', blur: 0 }, { blur: 1 }], stroke: { color: 'red', width: 0 } },
    { shadows: [{ color: 'red' }] },
  ],
  [{ animation: { in: { kind: 'fade', duration: 0 } } }, {}],
  [{ animation: { state: { alpha: 0.5 } } }, { animation: { state: { alpha: 0.5 } } }],
])('%j is kept as %j', (given, kept) => {
  const layer = { id: 'a', kind: 'shape' }
  expect(normalizeBackgroundSpec([{ ...layer, ...given }])).toEqual([{ ...layer, ...kept }])
})
