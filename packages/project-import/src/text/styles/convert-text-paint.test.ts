/*
 * Checks how stored text styles become paint, in two groups: fills, weights, boxes and the partial
 * styles of spoken words first, then drawn backgrounds and their animations. `convert` returns the
 * style together with the collected issues, and `animate` narrows that to one phase of one
 * background. Expected values are mostly written out in full, so a field that should have been
 * dropped makes the comparison fail.
 */
import { TICKS_PER_SECOND as SECOND } from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import type { AssetRequest } from '../../asset-request.ts'
import type { ImportIssue } from '../../issues/index.ts'
import { convertTextPaint, type TextPaintOptions } from './index.ts'

/**
 * Converts as a block style; the `false` is the argument that is `true` for the style of a run.
 */
function convert(stored: object, options?: TextPaintOptions) {
  const issues: ImportIssue[] = []
  const style = convertTextPaint(stored, false, (issue) => issues.push(issue), options)
  return { style, issues }
}

/**
 * Colours follow the position in the list and not the offset, so at most three stops can be made.
 */
const stops = (...offsets: number[]) =>
  offsets.map((offset, index) => ({ offset, color: ['#ff0000', '#0f0', '#0000ff'][index] }))

describe('a stored text style', () => {
  // A number is read as a colour, 255 being pure blue. Colours without offsets are spread evenly,
  // so three get 0, 0.5 and 1. In the third row two offsets do not fit the one colour, and the
  // stop is expected at 0 instead of 0.2. In the last row the offsets fit and are kept.
  it.each([
    [{ fill: 255 }, '#0000ff'],
    [{ fill: ['red', '#0f0', 255] }, { gradient: 'linear', angle: 180, stops: stops(0, 0.5, 1) }],
    [
      { fill: ['red'], fillGradientType: 1, fillGradientStops: [0.2, 0.4] },
      { gradient: 'linear', angle: 90, stops: stops(0) },
    ],
    [
      { fill: ['red', '#0f0'], fillGradientShape: 'radial', fillGradientStops: [0.2, 0.4] },
      { gradient: 'radial', focus: [0.5, 0.5], stops: stops(0.2, 0.4) },
    ],
  ])('fills with %j', (stored, fill) => {
    expect(convert(stored)).toEqual({ style: { fill }, issues: [] })
  })

  // 649 lies closer to 600 than to 700, and 1000 lies beyond the heaviest weight of 900.
  it.each([
    [649, '600'],
    [1000, '900'],
  ])('with the weight %d takes the nearest one there is', (fontWeight, expected) => {
    expect(convert({ fontWeight }).style).toEqual({ fontWeight: expected })
  })

  it('measures its box in em of its own size, else the given one, else 26', () => {
    // The same 13 pixels give 13 / 26 = 0.5 without any size, 13 / 52 = 0.25 with the given one,
    // and 13 / 13 = 1 once the style has its own size, which wins over the given 52.
    const box = { borderRadius: 13, boxPadding: [13, 0, 13, 0] }
    const lookOf = (stored: object, fontSize?: number) =>
      convert(stored, { fontSize }).style.backgrounds?.[0]?.look
    expect(lookOf(box)).toEqual({ kind: 'box', radius: 0.5, padding: [0.5, 0, 0.5, 0] })
    expect(lookOf(box, 52)).toMatchObject({ radius: 0.25 })
    expect(lookOf({ ...box, fontSize: 13 }, 52)).toMatchObject({ radius: 1 })
    expect(lookOf({ boxPadding: [0, 0, 0, 0], backgroundColor: '' })).toBeUndefined()
    // In the style of a run, the box and the wrapping are expected to leave nothing behind, since
    // they belong to the block.
    expect(convertTextPaint({ ...box, wordWrap: true }, true, () => undefined)).toEqual({})
  })

  it('of a spoken word converts only the effects that it mentions, and cannot switch one off', () => {
    // The word inherits a stroke, a shadow and wrapping, yet a style that mentions none of them
    // must not repeat them.
    const inherit = { stroke: '#111111', strokeThickness: 4, dropShadow: true, wordWrap: true }
    const active = (stored: object) => convert(stored, { inherit, partial: true })
    expect(active({ fontSize: 30, padding: 2 })).toEqual({
      style: { fontSize: 30, padding: 2 },
      issues: [],
    })
    // Naming the stroke's colour is enough to convert the stroke, and the width 4 comes from the
    // inherited style. A glow radius adds nothing while no glow is switched on.
    expect(active({ stroke: 'white', glowRadius: 3, wordWrapWidth: 50 })).toEqual({
      style: { stroke: { color: '#ffffff', width: 4 } },
      issues: [],
    })
    // Each of the three would switch an effect off. None may end up in the style, and each is
    // reported under the name of its group.
    const { style, issues } = active({ strokeThickness: 0, dropShadow: false, glow: false })
    expect(style).toEqual({})
    expect(issues.map(({ code, path }) => `${code} ${path}`)).toEqual(
      ['stroke', 'shadow', 'glow'].map((group) => `active-caption-effect-off ${group}`),
    )
  })
})

describe('drawn backgrounds', () => {
  it('keep the fields of their kind, and ask for their texture', () => {
    const requests: AssetRequest[] = []
    // Every kind is given all of these fields, so the expected looks below show which ones each
    // kind keeps. Some values lie out of range on purpose: the opacity 2 comes out as 1 and the
    // radius 3 as 0.5.
    const shared = {
      box: { radius: 3, padding: [1, 2, 3, 4], target: 'line' },
      fill: {
        color: 'red',
        opacity: 2,
        textureUrl: 'https://cdn.test/paper.png',
        textureFit: 'tile',
      },
      stroke: { color: 'black', width: 2, align: 'outer' },
      glow: { color: '#fff', radius: 1 },
      marker: { grain: 0.3, passes: 2 },
      sketch: { front: 'tl' },
      frame: { arm: 0.4 },
    }
    const background = ['shape', 'radial-glow', 'marker', 'sketch', 'frame'].map((kind) => ({
      kind,
      ...shared,
    }))
    const { style, issues } = convert(
      { background },
      { asset: (request) => requests.push(request) },
    )

    // The id is made during the conversion, so the test reads it from the request. Five
    // backgrounds name the texture, but only the shape draws it, hence a single request.
    const assetId = requests[0]!.id
    const stroke = { color: '#000000', width: 2 }
    const { glow } = shared
    expect(issues).toEqual([])
    expect(requests).toEqual([
      { id: assetId, kind: 'image', source: { type: 'url', url: shared.fill.textureUrl } },
    ])
    expect(style.backgrounds).toEqual(
      [
        {
          kind: 'shape',
          shape: 'rect',
          radius: 0.5,
          fill: '#ff0000',
          opacity: 1,
          texture: { assetId, fit: 'tile' },
          stroke: { ...stroke, align: 'outer' },
          glow,
        },
        { kind: 'glow', glow },
        { kind: 'marker', fill: '#ff0000', opacity: 1, gaps: 0.3, passes: 2 },
        { kind: 'sketch', stroke, front: ['tl'] },
        { kind: 'frame', radius: 0.5, stroke, opacity: 1, arm: 0.4 },
      ].map((look) => ({ around: 'line', look: { ...look, padding: [1, 2, 3, 4] } })),
    )
  })

  it('lose a stroke or a glow of size 0, and nothing else', () => {
    // Size 0 means that the part is not drawn. The fill beside it must survive, and no issue is
    // expected because nothing visible is lost.
    const off = { stroke: { color: '#000', width: 0 }, glow: { color: '#fff', radius: 0 } }
    const background = [{ kind: 'shape', fill: { color: '#f00' }, ...off }]
    expect(convert({ background })).toEqual({
      style: {
        backgrounds: [{ around: 'block', look: { kind: 'shape', shape: 'rect', fill: '#f00' } }],
      },
      issues: [],
    })
  })

  it('that are faulty cost only themselves', () => {
    // The first three are faulty, each in its own way: an unknown kind, an unreadable colour and a
    // glow kind without its glow. The last two are merely sparse and have to survive. The third is
    // found only by validating the finished look, which is why its path is empty and its message
    // names `look.glow`.
    const background = [
      { kind: 'tape' },
      { kind: 'shape', fill: { color: 'nope' } },
      { kind: 'radial-glow' },
      { kind: 'shape' },
      { kind: 'marker', stroke: { width: 2 } },
    ]
    const { style, issues } = convert({ background })
    expect(style.backgrounds).toHaveLength(2)
    expect(issues.map(({ path, message }) => [path, message])).toEqual([
      ['background', 'Unknown text background kind tape; background dropped'],
      ['background', 'Invalid text color nope; background dropped'],
      ['', expect.stringMatching(/^look\.glow: .*; background dropped$/)],
    ])
  })

  // Plays one phase on one background, one second long unless `stored` gives another duration. The
  // reasons are taken from the details of the issues, so an empty list means that nothing was
  // reported.
  const animate = (
    phase: string,
    stored: object,
    kind = 'shape',
    around: 'block' | 'line' = 'block',
  ) => {
    const background = [{ kind, animation: { [phase]: { duration: 1, ...stored } } }]
    const { style, issues } = convert({ background }, { around })
    return {
      animation: style.backgrounds![0]!.animation,
      reasons: issues.map(({ details }) => details?.reason),
    }
  }
  // The easing expected for a slide that stores none.
  const quartic = { curve: 'power', power: 3, direction: 'out' }

  // In the second row `mixed` falls back to left to right with the default amount, so x is -0.5.
  // In the third the pose stands at the end of the phase and the easing runs `in`, reversed from
  // the entrance; `rtl` makes the default 8 degrees negative. In the last the pose stands at half
  // the period with 1 - 0.2 = 0.8.
  it.each([
    [
      'in',
      { kind: 'slide', direction: 'btt', amount: 2, delay: 2 },
      { durationTicks: SECOND, delayTicks: 2 * SECOND },
      0,
      { x: 0, y: 2 },
      quartic,
    ],
    [
      'in',
      { kind: 'slide', direction: 'mixed' },
      { durationTicks: SECOND },
      0,
      { x: -0.5, y: 0 },
      quartic,
    ],
    [
      'out',
      { kind: 'rotate', direction: 'rtl' },
      { durationTicks: SECOND },
      SECOND,
      { rotation: -8 },
      { curve: 'back', direction: 'in', overshoot: 1.4 },
    ],
    [
      'loop',
      { kind: 'fade', amount: 0.2 },
      { periodTicks: SECOND, mirror: true },
      SECOND / 2,
      { opacity: 0.8 },
      'linear',
    ],
  ])('move %s by %j', (phase, stored, timing, atTicks, pose, easing) => {
    expect(animate(phase, stored)).toEqual({
      animation: { [phase]: { ...timing, steps: [{ atTicks, pose, easing }] } },
      reasons: [],
    })
  })

  // The first two rows expect no reason, because those phases would not play at all: a shape
  // cannot `draw`, and a duration of 0 shows nothing. Mixed directions and a stagger fail only
  // because the background is drawn around lines; the other reasons would also arise around a
  // block.
  it.each([
    ['in', { kind: 'draw' }, 'shape', []],
    ['in', { kind: 'wipe', duration: 0 }, 'shape', []],
    ['in', { kind: 'draw' }, 'sketch', ['draw']],
    ['in', { kind: 'slide', direction: 'mixed' }, 'shape', ['mixed-direction']],
    ['in', { kind: 'fade', stagger: 0.1 }, 'shape', ['stagger']],
    ['out', { kind: 'fade', ease: 'swing' }, 'shape', ['ease']],
    ['out', { kind: 'expand' }, 'shape', ['expand-edge']],
    ['loop', { kind: 'fade', ease: 'power1.inOut' }, 'shape', ['loop-ease']],
    ['loop', { kind: 'slide' }, 'shape', ['sine-loop']],
  ])('around lines stay still on %s %j of a %s', (phase, stored, kind, reasons) => {
    // `toEqual` ignores undefined fields, so this also demands that no animation is left on the
    // background.
    expect(animate(phase, stored, kind, 'line')).toEqual({ reasons })
  })
})
