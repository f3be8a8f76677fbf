/*
 * Pins down how a style is copied, scaled and serialized, how opacity stops travel with its fill,
 * and how the glow settings of a run combine with those of its block.
 */
import { expect, test } from 'vitest'

import { resolveGlowPlan } from './glow-plan.ts'
import { OpacityStopsTextStyle, withOpacityStops } from './rich-text-style.ts'

test('only a copy keeps the render scale, and the render style is in pixels', () => {
  const style = new OpacityStopsTextStyle({
    fontSize: '30px',
    fill: undefined,
    boxPadding: [1, 2, 3, 4],
    letterSpacing: 0.1,
  })
  style.renderScale = 2
  // The render scale is not among the serialized keys, so a style rebuilt from options starts at 1
  // again.
  expect([
    style.clone().renderScale,
    new OpacityStopsTextStyle(style.serialize()).renderScale,
  ]).toEqual([2, 1])
  expect(style.createRenderStyle()).toMatchObject({
    renderScale: 1,
    fontSize: 60,
    boxPadding: [2, 4, 6, 8],
    letterSpacing: 0.1,
    lineJoin: 'round',
    padding: 20,
  })
  // The 19 added keys plus 29 of the library; keys without a value count too.
  expect(Object.keys(style.serialize())).toHaveLength(48)
})

test('opacity stops survive every copy and show in cache keys', () => {
  const opacityStops = [{ offset: 0, alpha: 0.5 }]
  const colors = ['#ff0000', '#0000ff']
  const style = new OpacityStopsTextStyle({ fill: withOpacityStops([...colors], opacityStops) })
  const assigned = new OpacityStopsTextStyle().with({ fill: style.fill })
  for (const copy of [style, style.clone(), style.createRenderStyle(), assigned]) {
    expect(JSON.stringify(copy.fill)).toBe(JSON.stringify({ colors, opacityStops }))
  }
})

test('a run overrules the glow of its block field by field', () => {
  const block = { glow: true, glowRadius: 0.25, glowStrength: 9 }
  // The radius is in em: 0.25 of a 40 pixel font is 10 pixels. A strength of 9 ends at 6 passes.
  expect(resolveGlowPlan({}, block, 40)).toEqual({
    color: '#ffffff',
    radiusPx: 10,
    passes: 6,
    tailAlpha: 1,
    blend: 'normal',
  })
  // Two full passes and a last one at half alpha make 2.5.
  expect(resolveGlowPlan({ glowStrength: 2.5 }, block, 40)).toMatchObject({
    passes: 3,
    tailAlpha: 0.5,
  })
  expect(resolveGlowPlan({ glowStrength: 0 }, block, 40)).toMatchObject({ passes: 1, tailAlpha: 1 })
  expect(
    [{ glow: false }, { glowRadius: -1 }].map((run) => resolveGlowPlan(run, block, 40)),
  ).toEqual([undefined, undefined])
})
