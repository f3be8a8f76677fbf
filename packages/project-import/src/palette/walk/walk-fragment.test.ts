/*
 * Checks which colours the walk reports and under which paths. Each case lists the exact result,
 * so a hidden colour that slips through fails as surely as a visible one that is missed.
 */
import { listStyleColors } from '@kavrix/engine/catalogue'
import { describe, expect, it } from 'vitest'

import { walkStyleColors } from './index.ts'

/**
 * Cuts the clip's prefix to keep the expectations short. Paths outside the first clip stay whole,
 * as the preset case shows.
 */
const colorsOf = (fragment: object) =>
  listStyleColors(fragment, walkStyleColors).map(
    ({ path, color }) => `${path.replace('$.layers[0].clips[0].', '')} ${color}`,
  )

describe('the colour walk', () => {
  // The alpha stops are out of order on purpose: alpha is 1 at offset 0 and 0 at offset 1. Red and
  // green at 0.5 can be seen, while blue at 1 is fully transparent.
  const gradient = {
    colorStops: [0, 0.5, 1],
    colorValues: [
      [1, 0, 0],
      [0, 1, 0],
      [0, 0, 1],
    ],
    alphaStops: [1, 0],
    alphaValues: [0, 1],
  }

  // The first case drops `#fff0` for its zero alpha and `tint` for its `tintAlpha`, and reads the
  // number 255 as `#0000ff`. In the third, a run with thickness 2 makes the block's stroke count
  // although the block's own thickness is 0.
  it.each([
    [
      {
        style: {
          fill: ['#fff0', 'rgb(1, 2, 3)', '#ABC'],
          borderColor: 255,
          tint: '#111',
          tintAlpha: 0,
        },
      },
      ['style.fill[2] #ABC', 'style.borderColor #0000ff'],
    ],
    [
      { style: { stroke: '#111', strokeThickness: 0, dropShadowColor: '#222', dropShadow: false } },
      [],
    ],
    [
      {
        type: 'CustomTextClip',
        style: { stroke: '#111', strokeThickness: 0 },
        styleRuns: [{ style: { strokeThickness: 2 } }],
      },
      ['style.stroke #111'],
    ],
    [
      {
        style: {
          background: [
            {
              fill: { color: '#111', opacity: 0 },
              glow: { color: '#222' },
              shadows: [{ color: '#333', opacity: 0 }, { color: '#444' }],
            },
          ],
        },
      },
      ['style.background[0].glow.color #222', 'style.background[0].shadows[1].color #444'],
    ],
    [
      {
        type: 'CustomLottieClip',
        properties: [
          { type: 'GRADIENT_FILL_COLOR', value: gradient },
          { type: 'fill-color', value: [1, 1, 1, 0] },
        ],
      },
      ['properties[0].value.colorValues[0] #ff0000', 'properties[0].value.colorValues[1] #00ff00'],
    ],
  ])('sees only the visible colours of %j', (clip, expected) => {
    expect(colorsOf({ layers: [{ clips: [clip] }] })).toEqual(expected)
  })

  it("searches a preset's transitions, but not what they were drawn with", () => {
    const colors = [[1, '#111']]
    const transition = {
      palette: { colors },
      authoringPalette: { colors },
      extras: [{ type: 'Color', value: [1, 0, 0] }],
    }
    expect(colorsOf({ data: { transitions: [transition] } })).toEqual([
      '$.data.transitions[0].palette.colors[0][1] #111',
      '$.data.transitions[0].extras[0].value #ff0000',
    ])
  })
})
