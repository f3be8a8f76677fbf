/*
 * Builds tiny saved projects and runs them through the whole conversion, then checks the resulting
 * items and reported issues. The first group covers the window around a cut and the companion clip
 * laid over it. The second covers an effect and the video tiles that repeat its overlay. Helpers
 * hold a fitting project, and each case bends one value, so a changed result points at one rule.
 */
import { describe, expect, test } from 'vitest'

import type { SavedRecord } from '../../saved-values.ts'
import { clip, convert, mainRow, row, ticks, video } from '../testing/saved-projects.ts'

const transition = (fields?: SavedRecord) => ({
  id: 't',
  startClipId: 'a',
  endClipId: 'b',
  transitionId: 'cross_dissolve',
  inDuration: 0.2,
  outDuration: 0.2,
  ...fields,
})

describe('transitions', () => {
  // Clip `a` ends at 2 s and `b` starts `gap` seconds later. They are saved in reverse, so they
  // become neighbours only once the row is sorted by start.
  const between = (gap: number, fields?: SavedRecord) =>
    convert([
      row('row', [video('b', [2 + gap, 4 + gap]), video('a', [0, 2])], {
        transitions: [transition(fields)],
      }),
    ])

  // The saved 0.2 s after the cut grows by the 0.4 s gap to 0.6 s, while the part before the cut
  // stays 0.2 s.
  test('a gap between the clips becomes part of the transition', () => {
    expect(between(0.4).items.a).toHaveProperty('transitionOut', {
      shader: { type: 'cross_dissolve' },
      beforeTicks: ticks(0.2),
      afterTicks: ticks(0.6),
    })
  })

  // The 2.5 s window is longer than the 2 s clip before the cut. `toString` is a name that plain
  // objects inherit, so a careless shader lookup would find something. With `none`, equal windows
  // stay silent, but 0.2 s before and 0.4 s after put the cut at (0.4 - 0.2) / 2 = 0.1 s.
  test.each<[number, SavedRecord, string[]]>([
    [0.6, {}, ['Transition adjacency is not representable']],
    [0, { inDuration: 2.5 }, ['Transition windows exceed adjacent media handles']],
    [0, { transitionId: 'toString' }, ['Unknown transition shader toString']],
    [0, { transitionId: 'none' }, []],
    [
      0,
      { transitionId: 'none', outDuration: 0.4 },
      [expect.stringContaining('cuts 0.100 s after')],
    ],
  ])('a transition without room or picture is left out (%#)', (gap, fields, messages) => {
    const { items, issues } = between(gap, fields)
    expect(items.a).not.toHaveProperty('transitionOut')
    expect(issues.map(({ message }) => message)).toEqual(messages)
  })

  // The transition's window runs from 1.8 to 2.2 s. The companion ends exactly there, so `start`
  // alone decides whether it fits.
  const withCompanion = (start: number) => {
    // This is one half of the link; the other is `overlayClipId` in the project's custom data. A
    // claim needs both.
    const data = { isTransitionOverlayClip: true, transitionInstanceId: 't' }
    const leak = video('leak', [start, 2.2], {
      mediaDataId: 'leak',
      blendMode: 'screen',
      volume: 0.5,
      data,
    })
    return convert(
      [
        mainRow([video('a', [0, 2]), video('b', [2, 4])], {
          transitions: [transition({ transitionId: 'none' })],
        }),
        row('overlays', [leak], { volume: 0.5 }),
      ],
      { data: { transitionInstances: { t: { overlayClipId: 'leak', presetId: 'warm' } } } },
    )
  }

  test('a companion that starts a whole frame early still belongs to the transition', () => {
    // In floating point this is a hair more than a frame before 1.8 s.
    expect(withCompanion(1.8 - 1 / 30).codes).toEqual([])
  })

  // Clip volume 0.5 times row volume 0.5 gives the gain of 0.25. The sound starts 0.01 s before
  // the window, hence the negative offset, and lasts from 1.79 to 2.2 s. The overlays row ends up
  // empty because the claimed clip is no longer an item.
  test('a companion within a frame of the window becomes overlay and sound', () => {
    const { items, codes, rows, mediaIds } = withCompanion(1.79)
    expect([codes, rows.overlays, mediaIds]).toEqual([[], [], ['leak', 'film']])
    expect(items.a).toMatchObject({
      transitionOut: {
        presetId: 'warm',
        overlay: { kind: 'video', assetId: 'leak', blend: 'screen', placement: 'top' },
        sound: {
          assetId: 'leak',
          gain: 0.25,
          offsetTicks: -ticks(0.01),
          durationTicks: ticks(0.41),
        },
      },
    })
  })

  // A start of 1.7 s is three frames before the window at 30 fps, so the claim is refused and the
  // clip stays in its row.
  test('a companion beside the window stays a clip', () => {
    const { issues, rows } = withCompanion(1.7)
    expect(issues).toMatchObject([{ message: 'Contradictory owned transition overlay timing' }])
    expect(rows.overlays).toEqual(['leak'])
  })
})

describe('effect overlays', () => {
  const url = 'https://media.test/snow.mp4'
  const ownership = {
    isEffectOverlayClip: true,
    effectOverlayOwnerClipId: 'fx',
    effectOverlayUrl: url,
  }
  const tile = (id: string, span: number[], fields?: SavedRecord) =>
    video(id, span, {
      mediaDataId: 'snow',
      muted: true,
      data: ownership,
      ...fields,
    })
  // By default the owner lists exactly the given tiles. Passing other ids breaks the link from the
  // owner's side while the tiles still name `fx`.
  const over = (tiles: SavedRecord[], effectOverlayClipIds = tiles.map(({ id }) => id)) => {
    const owner = clip('EffectClip', 'fx', [0, 2], {
      sceneEffectId: 'none',
      overlayUrl: url,
      data: { effectOverlayClipIds },
    })
    return convert([row('effects', [owner]), row('tiles', tiles)])
  }
  const [first, second] = [tile('one', [0, 1]), tile('two', [1, 2])]

  test('tiles that cover the effect become its overlay', () => {
    const { items, codes } = over([first, second])
    expect([Object.keys(items), codes]).toEqual([['fx'], []])
    expect(items.fx).toHaveProperty('effect.overlay', {
      assetId: 'snow',
      blend: 'normal',
      fit: 'loop',
    })
  })

  // The first tile covers 0 to 1 s and is correct; the other one carries the fault. Starting at
  // 1.1 s, for example, leaves three frames uncovered.
  test.each<[SavedRecord, string]>([
    [tile('two', [1.1, 2]), 'Owned effect repeats overlap or leave an uncovered gap'],
    [tile('two', [1, 2], { playbackSpeed: 2 }), 'Contradictory effect overlay timing'],
    [tile('two', [1, 2], { muted: false }), 'Owned effect overlay has audible source audio'],
    [tile('two', [1, 2], { blendMode: 'add' }), 'Contradictory effect overlay blend or fit'],
    [tile('two', [1, 2], { mediaDataId: 'rain' }), 'Contradictory effect overlay media'],
  ])('a tile that disagrees is reported (%#)', (other, message) => {
    expect(over([first, other]).issues[0]).toMatchObject({
      code: 'effect-overlay-ownership-invalid',
      message,
    })
  })

  test.each<[SavedRecord, SavedRecord, string | undefined]>([
    [{ x: 0.5 }, {}, undefined],
    [{ x: 2 }, {}, 'Contradictory effect overlay cover-fit container'],
    [{}, { scale: [1, 1.1] }, 'Contradictory effect overlay cover-fit container'],
  ])('a fitted tile must cover its owner within a pixel (%#)', (box, style, message) => {
    // The default box equals the default clip, 1000 by 500 from the origin. Shifting it by 0.5
    // stays within the pixel, by 2 does not, and a scale of 1.1 makes the tile 550 high instead of
    // 500.
    const effectOverlayContainer = { x: 0, y: 0, width: 1000, height: 500, ...box }
    const fitted = tile('one', [0, 2], { style, data: { ...ownership, effectOverlayContainer } })
    expect(over([fitted]).issues[0]?.message).toBe(message)
  })

  test('an owner whose tiles are gone is rebuilt from its effect', () => {
    // Both tiles still name `fx` and together cover 0 to 2 s, so the rebuild counts as equivalent.
    expect(over([first, second], ['gone']).codes).toEqual(['effect-overlay-rebuilt'])
    // With no tiles left there is no media to reuse, so the asset gets an id made from the URL and
    // a request to fetch it.
    const { items, issues, assetRequests } = over([], ['gone'])
    expect(issues).toMatchObject([{ message: expect.stringContaining('over 0.000-2.000 s') }])
    expect(items.fx).toHaveProperty('effect.overlay.assetId', `overlay:${url}`)
    expect(assetRequests).toMatchObject([{ id: `overlay:${url}`, kind: 'video' }])
  })
})
