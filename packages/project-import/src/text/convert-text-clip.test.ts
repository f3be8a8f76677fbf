/*
 * Checks the conversion of whole text clips, from the stored record to the finished item and the
 * issues reported on the way, and then the normalizing of runs on its own. The clip tests go
 * through `convert`, which fills in a minimal valid clip and collects each issue, so a test states
 * only the fields it is about. Most of them compare the issues too, because a part that is lost
 * without a report would otherwise go unnoticed. The run tests use a compact notation that
 * `runsOf` parses.
 */
import { type TextRun, TICKS_PER_SECOND as SECOND } from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import type { ImportIssue } from '../issues/index.ts'
import { convertTextClip } from './convert-text-clip.ts'
import { normalizeRuns } from './normalize-runs.ts'

/**
 * Given fields replace the defaults even when they are undefined, which is how a test takes
 * `duration` or `position` away. The item is typed as present for convenience, but it is undefined
 * for an omitted clip.
 */
function convert(fields: object, style: object = {}) {
  const issues: ImportIssue[] = []
  const clip = { id: 'title', type: 'CustomTextClip', text: 'Hello', duration: 3, ...fields }
  const stored = { ...clip, style: { position: [100, 200], ...style } }
  const item = convertTextClip(
    stored,
    (issue) => issues.push(issue),
    'clip',
    () => undefined,
  )
  return { item: item!, issues, found: issues.map(({ code, path }) => `${code} ${path}`) }
}

/**
 * Gives every named property the same single key, value 10 at one second, so that `keyOf(10)` is
 * what an unscaled track should become.
 */
const tracks = (...properties: string[]) => ({
  tracks: properties.map((property) => ({ property, keyframes: [{ time: 1, value: 10 }] })),
})
const keyOf = (value: number) => [{ atTicks: SECOND, value, easing: 'linear' }]
const fadeIn = {
  id: 'a_1',
  phase: 'in',
  duration: 1,
  selector: { basedOn: 'chars' },
  properties: { opacity: 0 },
}

describe('a stored text clip', () => {
  it('keeps its place, and the beginning that lies before zero as content', () => {
    const style = {
      fill: 'red',
      fontWeight: 700,
      scale: [2, 3],
      rotation: 0.5,
      alpha: 0.8,
      backgroundColor: '#000',
    }
    // In seconds, the clip starts at -1 and ends at -1 + 3 - 0.5 = 1.5. The start is clamped to 0,
    // so 1.5 seconds remain visible and the second before zero becomes `contentInTicks`.
    const { item, issues } = convert({ startTime: -1, rightTrim: 0.5, isVisible: false }, style)
    expect(issues).toEqual([])
    expect(item).toEqual({
      kind: 'text',
      id: 'title',
      startTicks: 0,
      contentInTicks: SECOND,
      durationTicks: 1.5 * SECOND,
      sizing: { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
      transform: { x: 100, y: 200, width: 1, height: 1, rotation: 0.5 },
      opacity: 0.8,
      hidden: true,
      text: {
        value: 'Hello',
        renderMode: 'word',
        style: {
          fill: '#ff0000',
          fontWeight: '700',
          renderScale: 2,
          backgrounds: [{ around: 'block', look: { kind: 'box', fill: '#000' } }],
        },
        runs: [{ start: 0, end: 5, style: { fill: '#ff0000', fontWeight: '700' } }],
      },
    })
  })

  it('takes the style of its block where no run reaches it', () => {
    // Neither run covers one of the five letters of `Hello`: the first is empty and the second
    // begins where the text ends.
    const styleRuns = [
      { start: 0, end: 0 },
      { start: 5, end: 9 },
    ]
    const { item, issues } = convert({ styleRuns }, { fill: '#abc' })
    expect(issues).toEqual([])
    expect(item.text.runs).toEqual([{ start: 0, end: 5, style: { fill: '#abc' } }])
  })

  it('that is mirrored keeps its size', () => {
    // The sign of the scale goes into `reflectX` alone, so both the static scale and the keyed -2
    // are expected as a size of 2.
    const keyed = { property: 'scaleX', keyframes: [{ time: 1, value: -2 }] }
    const { item } = convert({ propertyAnimator: { tracks: [keyed] } }, { scale: [-2, 2] })
    const { text, transform } = item
    expect([text.style.renderScale, transform]).toMatchObject([2, { width: 1, reflectX: true }])
    expect(text.animation).toEqual({ renderScale: keyOf(2) })
    expect(transform).not.toHaveProperty('reflectY')
  })

  it('lets runs inherit effects, also those that only a track switches on', () => {
    // The first run gives only a colour and takes the switched-on shadow from the block; the
    // second switches that shadow off. No stroke is stored, but the `strokeThickness` track needs
    // one to animate, hence the expected stroke of width 0 in the block and in both runs.
    const styleRuns = [
      { start: 0, end: 2, style: { dropShadowColor: '#123456' } },
      { start: 2, end: 5, style: { dropShadow: false } },
    ]
    const { item, issues } = convert(
      { styleRuns, propertyAnimator: tracks('strokeThickness') },
      { dropShadow: true },
    )
    const stroke = { color: '#000000', width: 0 }
    const shadow = {
      color: '#123456',
      opacity: 1,
      angle: Math.PI / 6,
      distance: 5,
      blur: 0,
      strength: 1,
    }
    expect(issues).toEqual([])
    expect(item.text.style.stroke).toEqual(stroke)
    expect(item.text.runs.map(({ style }) => style)).toEqual([{ stroke, shadow }, { stroke }])
  })

  it('sends each track to its home and loses only those that have none', () => {
    // `ta_a_1_end` has to be split so that the animator id `a_1` keeps its underscore.
    // `constructor` must not be found through an object's prototype. `scaleY` and `letterSpacing`
    // are expected to leave neither keys nor an issue.
    const { item, issues } = convert(
      {
        textAnimators: [fadeIn],
        letterSpacingAnimation: { inAmount: 4, base: 1 },
        propertyAnimator: tracks(
          'positionX',
          'borderRadius',
          'scaleY',
          'letterSpacing',
          'ta_a_1_end',
          'ta_b_start',
          'constructor',
        ),
      },
      { fontSize: '40px' },
    )
    expect(item.animation).toEqual({ 'transform.x': keyOf(10) })
    // The radius is measured in em: 10 divided by the font size of 40 is 0.25.
    expect(item.text.animation).toEqual({ boxRadius: keyOf(0.25) })
    expect(item.animations![0]!.selectorAnimation).toEqual({ end: keyOf(10) })
    expect(item.text.spacingReveal).toEqual({ letterSpacing: { in: 4, base: 1 } })
    expect(issues.map(({ path, message }) => [path, message])).toEqual([
      [
        'clip.propertyAnimator.tracks[5]',
        'Selector track refers to missing animator b; track omitted',
      ],
      ['clip.propertyAnimator.tracks[6]', 'Unknown text property track constructor; track omitted'],
    ])
  })

  // A disabled animator does not force drawing by character, and neither do animations stored as
  // null. A grouping other than `character` does, even with nothing animated.
  it.each([
    [{ textAnimators: [fadeIn] }, 'char'],
    [{ textAnimators: [{ ...fadeIn, enabled: false }] }, 'word'],
    [{ anchorGrouping: 'word' }, 'char'],
    [{ animation: null, letterSpacingAnimation: null }, 'word'],
  ])('with %j is drawn by %s', (fields, mode) => {
    const { item, issues } = convert(fields)
    expect([item.text.renderMode, issues]).toEqual([mode, []])
  })

  it('plays its tween, its animators and its controller in this order', () => {
    const keyframes = [
      { time: 0, value: 0 },
      { time: 1, value: 1 },
    ]
    // The three sources get different kinds or splits, so the expected strings show which one each
    // animation came from.
    const { item } = convert({
      animation: { container: 'words', duration: 1, stagger: 0, in: true, out: false, alpha: 0 },
      textAnimators: [fadeIn],
      animationController: {
        animationOutDuration: 1,
        animationDataOut: { propertyAnimations: [{ property: 'alpha', keyframes }] },
      },
    })
    expect(item.animations!.map(({ kind, split }) => `${kind} ${split.by}`)).toEqual([
      'scheduled word',
      'timed char',
      'timed whole',
    ])
  })

  it('survives the loss of its parts, each reported at its own place', () => {
    const { item, issues, found } = convert(
      {
        extra: 1,
        clipMasks: [{}],
        animation: 5,
        textAnimators: [{ ...fadeIn, timeGsapEase: 'swing' }],
        styleRuns: [{ start: 0, end: 5, note: '', style: { tint: 1 } }],
      },
      { scaleMode: 'font' },
    )
    expect(item.text.value).toBe('Hello')
    // Sorted on both sides, so the order of reporting does not matter here. The check below does
    // rely on it: runs are converted after the block style, and a run's own fields are reported
    // before those of its style.
    expect(found.toSorted()).toEqual([
      'invalid-legacy-text-animation clip.animation',
      'invalid-text-animator clip.textAnimators[0]',
      'sdk-only-clip-mask clip.clipMasks',
      'unknown-text-field clip.extra',
      'unknown-text-field clip.style.scaleMode',
      'unknown-text-field clip.styleRuns[0].note',
      'unknown-text-field clip.styleRuns[0].style.tint',
    ])
    expect(issues.at(-1)).toMatchObject({
      message: 'Unrecognized text run style field tint',
      details: { clipId: 'title', field: 'tint' },
    })
  })

  // Each row breaks something the clip cannot do without. The single `invalid-clip` issue shows
  // that the error reached the outermost handler.
  it.each([
    [{}, { position: undefined }],
    [{}, { fill: 'no colour' }],
    [{ duration: undefined }, {}],
  ])('is omitted with %j and the style %j', (fields, style) => {
    const { item, found } = convert(fields, style)
    expect([item, found]).toEqual([undefined, ['invalid-clip clip']])
  })
})

describe('runs', () => {
  // Reads `3:6B` as a run from 3 to 6 with the font family B. Only the start may be negative.
  const runsOf = (text: string): TextRun[] =>
    [...text.matchAll(/(-?\d+):(\d+)(\w)/g)].map(([, start, end, fontFamily]) => ({
      start: Number(start),
      end: Number(end),
      style: { fontFamily },
    }))

  // In the third row the later B takes 2 to 5 from A, and the uncovered beginning goes to B as the
  // first run. In the fourth, A stretches over the gap from 4 to 6 and B over the last letter. In
  // the fifth, closing the gap leaves two equal neighbours, which merge.
  it.each([
    ['0:10A 3:6B', 10, '0:3A 3:6B 6:10A'],
    ['3:6B 0:10A', 10, '0:10A'],
    ['4:8A 2:5B', 8, '0:5B 5:8A'],
    ['0:4A 6:7B', 8, '0:6A 6:8B'],
    ['0:3A 4:8A', 8, '0:8A'],
    ['-3:20A', 5, '0:5A'],
    ['0:4A', 0, ''],
  ])('%s over %i letters become %s', (stored, length, expected) => {
    expect(normalizeRuns(runsOf(stored), length)).toEqual(runsOf(expected))
  })
})
