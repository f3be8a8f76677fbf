/*
 * Checks how saved palettes are parsed and which clips each of them governs. The small cases cover
 * slot order and refusal, and the last one builds a project in which groups, transitions and a
 * motion backdrop compete for clips.
 */
import { describe, expect, it } from 'vitest'

import { boundPaletteSlots, paletteScopes, parsePaletteSlots } from './index.ts'

describe('a saved palette', () => {
  it('keeps the order of its slots', () => {
    // Keys are read from the map itself because a plain object would list the integer keys as 1, 2
    // and hide a lost order.
    expect([
      ...parsePaletteSlots({
        colors: [
          [2, 'b'],
          [1, 'a'],
        ],
      })!.keys(),
    ]).toEqual([2, 1])
  })

  // In turn: slot 1 given twice, slot 8 beyond the upper limit of 7, and a colour that is not a
  // string.
  it.each([
    [
      [
        [1, 'a'],
        [1, 'b'],
      ],
    ],
    [[[8, 'a']]],
    [[[1, 5]]],
  ])('with the colours %j is refused', (colors) => {
    expect(() => parsePaletteSlots({ colors })).toThrow('Invalid or duplicate palette slot')
  })

  it('binds nothing when the document would refuse one of its colours', () => {
    // Parsing accepts any string as a colour, so both slots are counted. Only the check against
    // the document's palette refuses `salmon`, and the error names its slot.
    const colors = [
      [1, '#aaa'],
      [2, 'salmon'],
    ]
    expect(parsePaletteSlots({ colors })?.size).toBe(2)
    expect(() => boundPaletteSlots({ colors })).toThrow('slots.2')
  })

  it('holds for the clips that no nearer palette owns', () => {
    const group = (id: string, groupClips: string[], currentPalette?: string) => ({
      id,
      type: 'CustomGroupClip',
      groupClips,
      currentPalette,
    })
    // `plain` has no palette, so `outer` reaches through it to `b`. It also lists `outer` and
    // itself, which would loop forever if ids were walked twice. `own` has a palette and keeps `c`
    // away from `outer`.
    const clips = [
      group('outer', ['plain', 'a', 'own'], 'outer colours'),
      group('plain', ['b', 'outer', 'plain']),
      group('own', ['c'], 'own colours'),
      ...['a', 'b', 'c', 'free', 'flash'].map((id) => ({ id })),
      {
        id: 'waves',
        customData: [
          ['motionBackgroundOwnerId', '__project__'],
          ['motionBackgroundSourcePalette', 'drawn'],
        ],
      },
    ]
    const scopes = paletteScopes({
      customData: [
        ['palette', 'project colours'],
        ['sceneBackgroundProject', { palette: 'backdrop colours' }],
        [
          'transitionInstances',
          {
            cut: { overlayClipId: 'flash', palette: 'cut colours' },
            taken: { overlayClipId: 'a' },
          },
        ],
      ],
      timeline: {
        layers: [
          { clips },
          { clips: [{ id: 'hidden' }], customData: [['hiddenInTimeline', true]] },
        ],
      },
    })
    // `hidden` is absent because its row is hidden, and `taken` because `outer` already holds `a`.
    // The groups themselves stay with the project.
    expect(
      scopes.map(({ ownerId, clipIds, palette, authoringPalette }) => [
        ownerId,
        clipIds,
        palette,
        authoringPalette,
      ]),
    ).toEqual([
      ['__project__', ['outer', 'plain', 'own', 'free'], 'project colours', undefined],
      ['outer', ['a', 'b'], 'outer colours', undefined],
      ['own', ['c'], 'own colours', undefined],
      ['cut', ['flash'], 'cut colours', 'cut colours'],
      ['__project__', ['waves'], 'backdrop colours', 'drawn'],
    ])
  })
})
