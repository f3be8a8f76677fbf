/*
 * Checks the effect converters directly, without converting a project around them. Each call gets
 * a reporter that collects issues, so a test can compare the result and the issue codes together,
 * in the order they were reported. Two tests go through the engine's own presets and transitions,
 * so a new entry there is covered without a change here.
 */
import { EFFECT_PRESETS, resolvePresetProperties, TRANSITIONS } from '@kavrix/engine/presets'
import { expect, test } from 'vitest'

import { animator, effect, ticks } from '../conversion/testing/saved-projects.ts'
import type { ImportIssue, ReportIssue } from '../issues/index.ts'
import type { SavedRecord } from '../saved-values.ts'
import {
  convertClipStroke,
  convertSceneEffect,
  convertTransitionShader,
  readSceneClipEffects,
} from './index.ts'

function reported<Result>(run: (report: ReportIssue) => Result) {
  const issues: ImportIssue[] = []
  const result = run((issue) => issues.push(issue))
  return { result, codes: issues.map(({ code }) => code) }
}

/**
 * Uses speed 1, a clip without animation and an empty overlay map, so any overlay address counts
 * as missing.
 */
const convertEffect = (saved: SavedRecord, metadata: SavedRecord = {}) =>
  reported((report) => convertSceneEffect(saved, metadata, { id: 'a' }, 1, 'p', report, new Map()))

// The third stroke is thick but its style of 0.4 is below 0.5, so it does not draw and the second
// one wins. Its thickness of 2 gives width 3, and its green of 0.5 falls between two 8-bit values,
// hence the second code.
test('the outermost stroke that draws is the outline', () => {
  const strokes = [
    { uStyle: 1, uThickness: 1 },
    { uStyle: 3, uThickness: 2, uColor: [1, 0.5, 0] },
    { uStyle: 0.4, uThickness: 9 },
  ]
  const clip = { effects: strokes.map((uniforms) => effect('clip_stroke', uniforms)) }
  expect(reported((report) => convertClipStroke(clip, report, 'p'))).toEqual({
    result: { width: 3, paint: '#ff8000', style: 'dash' },
    codes: ['multiple-clip-strokes', 'stroke-color-quantized'],
  })
})

test('the sliders of every preset are found again from its uniforms', () => {
  for (const preset of EFFECT_PRESETS) {
    // Gives every slider a different value. Only uniforms are saved, without slider values, so the
    // sliders must be worked out backwards from them.
    const sliders = Object.fromEntries(preset.sliders.map(({ id }, index) => [id, 0.37 + index]))
    const saved = effect(preset.libraryEffectId, resolvePresetProperties(preset, sliders))
    const { result, codes } = convertEffect(saved)
    // Inverting a uniform may leave a rounding error, so the values need only be close.
    const close = Object.entries(sliders).map(([id, value]) => [id, expect.closeTo(value, 9)])
    expect([result?.shader, codes]).toEqual([{ type: preset.id, ...Object.fromEntries(close) }, []])
  }
})

// In order: a uniform the preset lacks; an inherited name such as `toString`, which must not pass
// for a slider; saved values over a plain filter's defaults; a lost overlay that leaves the effect
// standing; an id that finds no preset; and a value the schema refuses. Only the last two give no
// effect.
test.each<[SavedRecord, SavedRecord, object | undefined, string[]]>([
  [
    effect('builtin-blur', { strength: 12, quality: 4 }),
    {},
    { strength: 12 },
    ['scene-effect-property-mismatch'],
  ],
  [
    {},
    { sceneEffectId: 'blur', sliderValues: { strength: 3, toString: 1 } },
    { strength: 3 },
    ['scene-effect-property-mismatch'],
  ],
  [
    effect('halo_effect', { uRadius: 0.4 }),
    {},
    { center: [0.5, 0.5], radius: 0.4, end_time: 3 },
    [],
  ],
  [{}, { sceneEffectId: 'blur', overlayUrl: 'lost' }, { strength: 10 }, ['effect-overlay-missing']],
  [effect('constructor'), {}, undefined, ['unknown-scene-effect']],
  [effect('background_blur', { uBlurRadius: 'wide' }), {}, undefined, ['invalid-effect']],
])('an effect converts as far as it can (%#)', (saved, metadata, shader, codes) => {
  expect(convertEffect(saved, metadata)).toMatchObject({ result: shader && { shader }, codes })
})

// At speed 2 the start offset of 1 s becomes 2 s, the end offset of 9 s is cut to the span of 5 s,
// and the key at 1 s moves to 2 s. `gone` belongs to no effect, `other` is a foreign owner, and
// `size` is no slider of this preset, which gives the three codes in that order.
test('windows and slider keys count in the content time of the clip', () => {
  const clip = {
    id: 'a',
    playbackSpeed: 2,
    effects: [{ ...effect('builtin-blur', {}, 'e'), clipId: 'other' }],
    customData: [['sceneClipEffects', { e: { startOffset: 1, endOffset: 9 }, gone: {} }]],
    propertyAnimator: animator({
      'sceneEffect:blur:strength': [[1, 5]],
      'sceneEffect:blur:size': [[0, 1]],
    }),
  }
  expect(
    reported((report) => readSceneClipEffects(clip, 100, ticks(5), 'p', report, new Map())),
  ).toMatchObject({
    result: [
      {
        fromTicks: 100 + ticks(2),
        toTicks: 100 + ticks(5),
        effect: { animation: { strength: [{ atTicks: ticks(2), value: 5 }] } },
      },
    ],
    codes: ['orphan-effect-metadata', 'effect-owner-mismatch', 'invalid-effect-animation'],
  })
})

test('every transition of the catalogue converts, with saved uniforms over its defaults', () => {
  const convert = (transitionId: string, uniforms = {}) => {
    const saved = {
      transitionId,
      inDuration: 1,
      outDuration: 1,
      properties: Object.entries(uniforms),
    }
    return reported((report) => convertTransitionShader(saved, 'p', report))
  }
  // Only `none` may fail to come back under its own id.
  const refused = TRANSITIONS.filter(({ id }) => convert(id).result?.shader?.type !== id)
  expect(refused.map(({ id }) => id)).toEqual(['none'])
  // An unknown uniform is reported, but the known one beside it still replaces its default.
  expect(convert('zoom_swipe', { uIntensity: 0.125, uOther: 1 })).toMatchObject({
    result: { shader: { intensity: 0.125 } },
    codes: ['unknown-transition-uniform'],
  })
})
