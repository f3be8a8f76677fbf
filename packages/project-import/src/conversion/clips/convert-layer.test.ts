/*
 * Runs saved clips through the whole conversion and checks the items, issues and media that come
 * out. Most tests use one helper that places a single clip in a row and picks out its item. The
 * expected numbers lean on the fixture's video box, which is 1000 by 500 pixels unless a test
 * overrides it. The last test leaves conversion aside and drives the measuring step with a fake
 * measurer.
 */
import { interpolateKeyframes, type VideoClip } from '@kavrix/editor-document'
import { describe, expect, test } from 'vitest'

import type { SavedRecord } from '../../saved-values.ts'
import { measureFrameMedia } from '../frames/measure-frame-media.ts'
import {
  animator,
  clip,
  convert,
  effect,
  FRAME,
  image,
  row,
  savedProject,
  ticks,
  video,
} from '../testing/saved-projects.ts'

function convertOne(saved: SavedRecord, options?: Parameters<typeof convert>[1]) {
  // The item is looked up by its saved id, so a clip that was left out shows as undefined.
  const { items, issues, ...result } = convert([row('row', [saved], { visible: false })], options)
  return { ...result, issues, item: items[String(saved.id)] as VideoClip | undefined }
}

// The trims leave -1 s to 3 s, and the cut at 0 takes one more second, so 3 s remain. The content
// starts at the 2 s trim plus that 1 s, times speed 2, which is 6 s. The box of 800 plus 100
// cropped on either side makes a source of 1000, hence crops of 0.1, and the negative scale turns
// into a reflection.
test('a video keeps its stretch, speed, box and sound, cut off at 0', () => {
  const { item, codes, mediaIds } = convertOne(
    video('a', [-3, 7], {
      leftTrim: 2,
      rightTrim: 4,
      playbackSpeed: 2,
      perservePitch: false,
      wrapMode: 'repeat',
      volume: 0.5,
      volumeFadeOutDuration: 1,
      style: { width: 800, crop: [100, 0, 100, 0], scale: [-0.5, 0.5], alpha: 0.8 },
    }),
  )
  expect([codes, mediaIds]).toEqual([[], ['film']])
  expect(item).toEqual({
    kind: 'video',
    id: 'a',
    startTicks: 0,
    durationTicks: ticks(3),
    contentInTicks: ticks(6),
    speed: 2,
    wrap: 'clamp',
    preservePitch: false,
    opacity: 0.8,
    effects: [],
    transform: { x: 500, y: 250, width: 400, height: 250, reflectX: true },
    crop: { left: 0.1, top: 0, right: 0.1, bottom: 0 },
    video: { assetId: 'film' },
    audio: {
      assetId: 'film',
      gain: 0.5,
      muted: false,
      fadeOut: { durationTicks: ticks(1), easing: 'linear' },
    },
  })
})

// A clip that ends at 0 goes silently, while the others each give one code. Trims of 1.5 and 1 on
// a clip of 2 s put the end before the start, which is an error and not an empty span. The type
// "constructor" is a name that a careless lookup in a plain object would find on its prototype.
test.each<[SavedRecord, string[]]>([
  [video('a', [-2, 0]), []],
  [video('a', [0, 2], { leftTrim: 1.5, rightTrim: 1 }), ['invalid-clip']],
  [video('a', [0, 2], { playbackSpeed: 0 }), ['invalid-clip']],
  [video('a', [0, 2], { mediaDataId: '' }), ['invalid-clip']],
  [video('a', [0, 1e300]), ['invalid-clip']],
  [image('a', [0, 2], { style: { alpha: 2 } }), ['invalid-clip']],
  [video('a', [0, FRAME / 3]), ['off-frame-grid']],
  [video('a', [0, 2], { style: { width: 0 } }), ['media-size-unavailable']],
  [clip('FrameClip', 'a', [0, 2]), ['frame-media-unavailable']],
  [clip('constructor', 'a', [0, 2]), ['unsupported-clip-type']],
])('a clip that cannot be drawn is left out (%#)', (saved, codes) => {
  expect(convertOne(saved)).toMatchObject({ item: undefined, codes, mediaIds: [] })
})

// The film's 4.01 s at speed 2 last 2.005 s, which snaps to 2 s in place of the saved 9. The 80
// cropped pixels come off the measured 320, leaving 240 and a left crop of 0.25.
test('measured media mend a stale duration and a missing size', () => {
  const saved = video('a', [0, 9], { playbackSpeed: 2, style: { width: 0, crop: [80, 0, 0, 0] } })
  const { item } = convertOne(saved, {
    seconds: { film: 4.01 },
    sizes: { a: { width: 320, height: 180 } },
  })
  expect(item).toMatchObject({
    durationTicks: ticks(2),
    transform: { width: 240, height: 180 },
    crop: { left: 0.25 },
  })
})

// The trim of 0.02 s is nearer to one frame than to none, so start and content both move to the
// first frame. The end stays at 2 s, so the duration gives up what the start gained.
test('a video off the frame grid snaps to it', () => {
  const { item, codes } = convertOne(video('a', [0, 2], { leftTrim: 0.02 }))
  expect(codes).toEqual(['off-frame-grid'])
  expect(item).toMatchObject({
    startTicks: ticks(FRAME),
    contentInTicks: ticks(FRAME),
    durationTicks: ticks(2 - FRAME),
  })
})

test('an effect that fills a video still fills it on the frame grid', () => {
  const blur = effect('background_blur')
  const [early, fast] = [
    { leftTrim: 0.01, effects: [blur] },
    { leftTrim: 0.01, rightTrim: 0.02, playbackSpeed: 2, effects: [blur] },
  ].map((fields) => convertOne(video('a', [0, 2], fields)).item!)
  // An effect's range is in content time, so it runs for the clip's duration times its speed. It
  // must follow the snapped values, since the saved trims would leave a sliver at an end
  // uncovered.
  for (const { effects, contentInTicks, durationTicks, speed = 1 } of [early!, fast!]) {
    const toTicks = contentInTicks + durationTicks * speed
    expect(effects).toMatchObject([{ fromTicks: contentInTicks, toTicks }])
  }
  // The trim of 0.01 s rounds down to frame zero, which proves that the range above was not taken
  // from the saved trim.
  expect(early!.contentInTicks).toBe(0)
})

describe('keyframes', () => {
  const keyed = (tracks: Parameters<typeof animator>[0], style?: SavedRecord) =>
    convertOne(video('a', [0, 2], { style, propertyAnimator: animator(tracks) }))

  test('a crop shrinks the box', () => {
    const { animation } = keyed({
      crop: [
        [0, [0, 0, 0, 0]],
        [2, [250, 0, 0, 0]],
      ],
    }).item!
    // Cropping 250 of 1000 pixels gives 0.25 and narrows the box from 1000 to 750, so halfway it
    // is 875 wide.
    expect(animation?.['crop.left']?.map(({ value }) => value)).toEqual([0, 0.25])
    expect(interpolateKeyframes(animation!['transform.width']!, ticks(1))).toBeCloseTo(875)
  })

  test('a mirrored clip stays mirrored and rounded while its crop is keyed', () => {
    const { animation } = keyed(
      {
        crop: [
          [0, [0, 0, 0, 0]],
          [2, [250, 0, 0, 0]],
        ],
      },
      { scale: [-1, 1], cornerRadius: [100, 0, 0, 0] },
    ).item!
    // The sign of a keyed width is what mirrors a clip.
    expect(animation?.['transform.width']?.map(({ value }) => value)).toEqual([-1000, -750])
    // The width shrinks to 750 at most, so the height of 500 stays the short side and 100 pixels
    // remain 0.2 of it.
    expect(interpolateKeyframes(animation!['cornerRadius.tl']!, ticks(1))).toBeCloseTo(0.2)
  })

  test('a corner keeps its pixels while the box grows', () => {
    const grow: [number, number][] = [
      [0, 1],
      [2, 2],
    ]
    const { animation } = keyed(
      { scaleX: grow, scaleY: grow },
      { cornerRadius: [100, 0, 0, 0] },
    ).item!
    const fractionAt = (seconds: number) =>
      interpolateKeyframes(animation!['cornerRadius.tl']!, ticks(seconds))
    // The short side grows from 500 to 1000, so 100 pixels fall from 0.2 of it to 0.1.
    expect([fractionAt(0), fractionAt(2)]).toEqual([0.2, 0.1])
    // Halfway the short side is 750. A straight line between the two fractions would give 0.15, or
    // 112 pixels, so the track needs keyframes in between to stay within half a pixel.
    expect(fractionAt(1) * 750).toBeCloseTo(100, 0)
    expect(animation).not.toHaveProperty(['cornerRadius.tr'])
  })

  test('a crop and a zoom that miss their least value by a rounding error still count', () => {
    // Far below the rounding tolerance, so the values are settled to 0 and 1 without an issue.
    const hair = 1e-12
    const style = { crop: [-hair, 0, hair, 0], zoom: [1 - hair, 1 - hair] }
    const { item, codes } = keyed({ zoomX: [[0, 1 - hair]] }, style)
    expect(codes).toEqual([])
    expect(item).toMatchObject({
      crop: { left: 0 },
      zoom: { factor: 1 },
      animation: { 'zoom.factor': [{ value: 1 }] },
    })
  })

  test('a bad track costs only itself', () => {
    const { item, issues } = keyed({
      zoomX: [[0, 0.5]],
      crop: [[0, [1]]],
      toString: [[0, 1]] as [number, number][],
      'sceneEffect:blur:strength': [[0, 1]],
      zoom: [[0, [2, 3]]],
    })
    // The scene effect track adds no message here. The uneven zoom is reported and yet kept with a
    // factor of 2, as the animation below shows.
    expect(issues.map(({ message }) => message.split(';')[0])).toEqual([
      'Zoom keyframes must be at least one',
      'Invalid geometry vector keyframe',
      'Animation of toString is not supported yet',
      'Zoom keyframes magnify the axes differently',
    ])
    expect(item).toMatchObject({
      zoom: { factor: 1 },
      animation: { 'zoom.factor': [{ value: 2 }] },
    })
  })
})

// Clip a has its filters in the order that fits, so only the repeated table is refused. Clip b has
// the table first, so its adjustments are refused. An exposure of 2 is clamped to 1, and both
// clips share one asset.
test('filters become colour adjustments below one look-up table', () => {
  const [adjust, look] = [{ filterId: 'color-adjust:v1:e=2;s=-0.123' }, { filterId: 'TEAL_ORANGE' }]
  const { items, issues, additionalAssets } = convert([
    row('row', [
      image('a', [0, 1], { filters: [adjust, look, look] }),
      image('b', [1, 2], { filters: [look, adjust, { filterId: '__proto__' }] }),
    ]),
  ])
  expect(items.a).toMatchObject({
    lut: { assetId: 'lut:TEAL_ORANGE', intensity: 1 },
    colorAdjustments: { exposure: 1, saturation: -0.12, tint: 0, blackPoint: 0, whitePoint: 1 },
  })
  expect(issues).toMatchObject([
    { code: 'multiple-lut-filters', path: 'clip:a.filters[2]' },
    { details: { reason: 'above-look' } },
    { code: 'unknown-lut-filter' },
  ])
  expect(additionalAssets).toMatchObject([{ id: 'lut:TEAL_ORANGE', name: '01_Teal_Orange.png' }])
})

describe('frames', () => {
  const border = { borderWidth: 4, borderColor: 255 }

  // The first case takes its kind from the ".MOV" of the path, whatever its case, and not from the
  // query. A square window of 1920 by 1080 leaves out 420 pixels on either side, which is 0.21875
  // of the width. The scale of 2 doubles the border from 4 to 8, and colour 255 is pure blue.
  test.each<[SavedRecord, object]>([
    [
      { mediaUrl: '/a.MOV?x=.gif', style: { ...border, scale: [2, -2] } },
      {
        kind: 'video',
        transform: { width: expect.closeTo(600), height: expect.closeTo(600), reflectY: true },
        crop: { left: expect.closeTo(0.21875, 6), top: 0 },
        mask: { shape: 'circle', aspectRatio: 1 },
        stroke: { width: 8, paint: '#0000ff' },
      },
    ],
    [
      { shapeType: 'rectangle', frameWidth: 400, style: { ...border, borderAlpha: 0.5 } },
      {
        kind: 'image',
        transform: { height: expect.closeTo(180) },
        stroke: { paint: 'rgba(0, 0, 255, 0.5)' },
      },
    ],
    [{ shapeType: 'roundedRectangle', frameWidth: 400 }, { cornerRadius: Array(4).fill(16 / 300) }],
    [
      { shapeType: 'letter_B', mediaUrl: 'b.gif' },
      { kind: 'gif', mask: { shape: 'glyph', char: 'B' } },
    ],
  ])('a frame becomes a cropped and masked clip (%#)', (fields, expected) => {
    const { item, codes, mediaIds } = convertOne(clip('FrameClip', 'f', [0, 1], fields), {
      sizes: { f: { width: 1920, height: 1080 } },
    })
    expect([codes, mediaIds]).toEqual([[], ['frame:f']])
    expect(item).toMatchObject(expected)
  })

  test('frames and clips without a size are measured, and a failure costs one of them', async () => {
    // One clip per outcome: a failed fetch, a measured film, a media id that gives no size, and a
    // clip scaled to nothing, which is neither measured nor reported.
    const clips = [
      clip('FrameClip', 'lost', [0, 1], { mediaUrl: 'lost.png' }),
      video('unsized', [0, 1], { style: { height: 0 } }),
      video('unlisted', [0, 1], { mediaDataId: 'other', style: { height: 0 } }),
      video('flattened', [0, 1], { style: { height: 0, scale: [1, 0] } }),
    ]
    const { dimensions, issues } = await measureFrameMedia(
      savedProject([row('row', clips)]),
      async (url) => {
        // The failure for the lost frame must not stop the film from being measured.
        if (!url.endsWith('film.mp4')) throw new Error('Not found')
        return { width: 4, height: 3 }
      },
    )
    expect([...dimensions.keys()]).toEqual(['unsized'])
    expect(issues).toMatchObject([
      { code: 'frame-media-unavailable', message: 'Not found' },
      { code: 'media-size-unavailable', path: 'timeline.layers[0].clips[2]' },
    ])
  })
})
