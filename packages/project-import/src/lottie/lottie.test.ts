/*
 * Checks both halves of the Lottie import against one small animation: turning saved properties
 * into overrides, and fetching external animations into the document. The first group covers plain
 * differences, palette binding, reported or refused values and swapped icons. The second runs
 * three clips through one loader, so that one success and two failures can be compared in a single
 * result.
 */
import { parseInlineLottie } from '@kavrix/engine/lottie-document'
import { describe, expect, it } from 'vitest'

import { applyLottieProperties, inlineLottieSources } from './index.ts'

/**
 * Channels run from 0 to 1, followed by alpha.
 */
const RED = [1, 0, 0, 1]
const BLUE = [0, 0, 1, 1]
const fill = { ty: 'fl', nm: 'Fill', c: { k: RED } }

/**
 * Property paths are made of the names in here, so the red fill is `Bar/Fill/c/k`. `Badge` leads
 * into the asset `social_icon`, whose one layer is `First`; the icon cases depend on that link and
 * on that name.
 */
const animation = {
  layers: [
    { ty: 5, nm: 'Name', t: { d: { k: [{ s: { t: 'Hello' } }] } } },
    {
      ty: 4,
      nm: 'Bar',
      shapes: [
        fill,
        { ty: 'st', nm: 'Line', c: { k: BLUE }, w: { k: 2 } },
        { ty: 'gf', nm: 'Sheen', g: { p: 1, k: { k: [0, 0, 1, 0] } } },
      ],
    },
    { ty: 0, nm: 'Badge', refId: 'social_icon' },
  ],
  assets: [
    {
      id: 'social_icon',
      layers: [{ ty: 4, nm: 'First', shapes: [{ ...fill, c: { k: [1, 1, 1] } }] }],
    },
  ],
}

describe('saved Lottie properties', () => {
  it('become overrides where they differ from the animation', () => {
    const gradient = {
      colorStops: [0.5],
      colorValues: [[1, 1, 0]],
      alphaStops: [0],
      alphaValues: [0.5],
    }
    // Listed out of order on purpose: the overrides come back in the animation's order. The fill
    // equals the drawn red and gives none, a stroke width of 0 counts as a value, and the null
    // text at `Gone` is skipped without an issue.
    const { overrides, issues } = applyLottieProperties(animation, [
      { type: 'gradient-fill-color', path: 'Bar/Sheen/g/k/k', value: gradient },
      { type: 'text', path: 'Name', value: 'Bye' },
      { type: 'fill-color', path: 'Bar/Fill/c/k', value: RED },
      { type: 'stroke-color', path: 'Bar/Line/c/k', value: RED },
      { type: 'stroke-width', path: 'Bar/Line/w/k', value: 0 },
      { type: 'text', path: 'Gone', value: null },
    ])
    expect(issues).toEqual([])
    expect(overrides).toEqual([
      { kind: 'text', path: 'Name', value: 'Bye' },
      { kind: 'stroke', path: 'Bar/Line/c/k', paint: { rgba: RED } },
      { kind: 'strokeWidth', path: 'Bar/Line/w/k', value: 0 },
      {
        kind: 'fill',
        path: 'Bar/Sheen/g/k/k',
        paint: {
          stops: [{ offset: 0.5, color: { rgba: [1, 1, 0] } }],
          opacityStops: [{ offset: 0, alpha: 0.5 }],
        },
      },
    ])
  })

  it('follow the palette by their saved colours, not the drawn ones', () => {
    // The slots are matched whatever the case of their hex digits.
    const palette = new Map([
      [1, '#ff0000'],
      [2, '#0000FF'],
    ])
    const { overrides } = applyLottieProperties(
      animation,
      [{ type: 'fill-color', path: 'Bar/Fill/c/k', value: BLUE }],
      palette,
    )
    // The fill was drawn red, slot 1, but saved blue, hence slot 2. The line has no saved value
    // and is bound by its drawn blue.
    expect(overrides).toEqual([
      { kind: 'fill', path: 'Bar/Fill/c/k', paint: { slot: 2 } },
      { kind: 'stroke', path: 'Bar/Line/c/k', paint: { slot: 2 } },
    ])
  })

  it('are reported when they have no place, and refused when they are no colour', () => {
    // The number 5 is no text and fails the audit, the image is reported despite its null value,
    // and `Gone` names nothing in the animation.
    const { overrides, issues } = applyLottieProperties(animation, [
      { type: 'text', path: 'Name', value: 5 },
      { type: 'image', path: 'Photo', value: null },
      { type: 'text', path: 'Gone', value: 'x' },
    ])
    expect(overrides).toEqual([])
    expect(issues.map(({ code, path }) => `${code} ${path}`)).toEqual([
      'lottie-source-audit properties[0].value',
      'sdk-only-lottie-image-replacement Photo',
      'lottie-property-path Gone',
    ])
    // A colour with channels beyond 1 throws instead of adding an issue.
    expect(() =>
      applyLottieProperties(animation, [
        { type: 'fill-color', path: 'Bar/Fill/c/k', value: [255, 0, 0] },
      ]),
    ).toThrow('rgba')
  })

  // The first row is kept because the icon lacks a layer `Second` but has a `Fill` in `First`. The
  // others fail on one condition each: an unknown platform, no `Ring` in the icon, and `Bar`,
  // which does not lead into the icon asset.
  it.each([
    ['Badge/Second/Fill/c/k', 'yt', true],
    ['Badge/Second/Fill/c/k', 'other', false],
    ['Badge/Second/Ring/c/k', 'yt', false],
    ['Bar/Second/Fill/c/k', 'yt', false],
  ])('at %s of the icon %s belong to a swapped icon: %s', (path, icon, isKept) => {
    const { overrides } = applyLottieProperties(
      animation,
      [{ type: 'fill-color', path, value: BLUE }],
      undefined,
      icon,
    )
    expect(overrides).toEqual(
      isKept ? [{ kind: 'fill', path, paint: { rgba: BLUE }, optionalTarget: true }] : [],
    )
  })
})

describe('Lottie sources', () => {
  it('are fetched into the document, and a failure leaves its clip as it was', async () => {
    // The percent sign and the accented letter must survive the encoding, and `extra` is there to
    // draw an audit issue.
    const file = { nm: '100% é', extra: 1, assets: [{ u: 'images/', p: 'a.png' }] }
    const urls = [
      'https://cdn.test/art/good.json',
      'data:application/json',
      'https://cdn.test/text.json',
    ]
    const clips = urls.map((dataUrl, index) => ({ id: `l${index}`, type: 'lottie', dataUrl }))
    // Only the first address yields an animation; text from the last one is refused as no Lottie
    // JSON. The second clip is a data URL without content, so it fails in parsing.
    const loader = async (url: string) => (url === urls[0] ? file : 'text')
    const { input, issues } = await inlineLottieSources(
      { timeline: { layers: [{ id: 'row', clips }] } },
      loader,
    )

    const [inlined, ...failed] = input.timeline!.layers[0]!.clips
    // The image's folder is emptied, since its path now holds the whole address.
    expect(parseInlineLottie(inlined!.dataUrl!)).toEqual({
      ...file,
      assets: [{ u: '', p: 'https://cdn.test/art/images/a.png' }],
    })
    expect(failed).toEqual(clips.slice(1))
    // Neither the clip passed in nor the loader's own object may be changed by the import.
    expect([clips[0]!.dataUrl, file.assets[0]!.u]).toEqual([urls[0], 'images/'])
    // The unknown field is reported although its animation was inlined; the other two issues
    // belong to the failed clips.
    expect(issues.map(({ path, message }) => `${path}: ${message}`)).toEqual([
      'timeline.layers[0].clips[0].dataUrl.extra: Unknown Lottie source field',
      'timeline.layers[0].clips[1].dataUrl: Invalid inline Lottie data URL',
      'timeline.layers[0].clips[2].dataUrl: Invalid Lottie JSON',
    ])
  })
})
