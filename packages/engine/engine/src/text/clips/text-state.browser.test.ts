/*
 * Checks the path from a text request to the style that is drawn: keyframes, spacing reveals,
 * cache keys, box fades, colours and box padding. Most cases build a request, schedule its state
 * and compare plain values; the later ones call the style conversion directly. The times are
 * chosen so that the expected numbers can be worked out by hand.
 */
import type {
  KeyframeTrack,
  TextAnimation,
  TextDefinition,
  TextStyle,
} from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { paddingToFill } from './layout-text-clip.ts'
import { toRichTextStyle } from './style-conversion.ts'
import { entranceOf, requestOf, SECOND, textOf } from './testing/index.ts'
import { scheduleTextTrack, textTrackState } from './track-state.ts'

/**
 * Linear over two seconds, so one second gives the midpoint: from 32 to 96 it is 64.
 */
const rising = (from: number, to: number): KeyframeTrack => [
  { atTicks: 0, value: from, easing: 'linear' },
  { atTicks: 2 * SECOND, value: to, easing: 'linear' },
]
const BOXED: TextStyle = {
  backgrounds: [
    {
      around: 'block',
      look: { kind: 'box', fill: '#000', opacity: 0.5, radius: 0.25, padding: [0.5, 1, 0.5, 1] },
    },
  ],
}

test('keyframes change block and runs, and leave the document as it was', () => {
  const definition = textOf('ab', { stroke: { color: '#000', width: 1 } })
  // Half the block's 32, to show that a size track scales runs in proportion: the block doubles to
  // 64, so the run goes to 32.
  definition.runs[0]!.style.fontSize = 16
  definition.animation = {
    fontSize: rising(32, 96),
    'stroke.width': rising(0, 8),
    boxPaddingX: rising(0, 2),
    boxPaddingY: rising(0, 1),
  }
  const before = structuredClone(definition)
  // The text has no background of its own, so the box expected here comes from the two padding
  // tracks, halfway at 1 em across and 0.5 em down.
  expect(
    scheduleTextTrack(requestOf(definition, { contentTicks: SECOND })).definition,
  ).toMatchObject({
    style: {
      fontSize: 64,
      stroke: { width: 4 },
      backgrounds: [{ look: { kind: 'box', padding: [0.5, 1, 0.5, 1] } }],
    },
    runs: [{ style: { fontSize: 32, stroke: { width: 4 } } }],
  })
  expect(definition).toEqual(before)
  const broken = { ...definition, animation: { 'shadow.blur': rising(0, 1) } }
  expect(() => scheduleTextTrack(requestOf(broken))).toThrow(
    'Text shadow.blur track without a shadow',
  )
})

test('a spacing reveal takes a second to come and half a second to go', () => {
  const definition: TextDefinition = {
    ...textOf('ab'),
    spacingReveal: { letterSpacing: { in: 1, out: 2 }, lineHeight: { in: 1 } },
  }
  // The clip lasts four seconds, so the way out starts at 3.5. At 3.75 it is half done and letter
  // spacing is half of 2, while line height has no way out and stays at 1.
  const states = [0, 0.5, 2, 3.75].map((seconds) =>
    scheduleTextTrack(requestOf(definition, { elapsedTicks: seconds * SECOND })),
  )
  expect(states.map((state) => state.spacingValue('letterSpacing'))).toEqual([1, 0.5, 0, 1])
  expect(states.map((state) => state.definition.style.lineHeight)).toEqual([2, 1.5, 1, 1])
  expect([states[0]!.renderMode, scheduleTextTrack(requestOf(textOf('ab'))).renderMode]).toEqual([
    'char',
    'word',
  ])
})

test('moments at rest share a key, and a box fades with the whole text', () => {
  const animations = [entranceOf({ opacity: 0, y: 9 })]
  const at = (seconds: number) =>
    textTrackState(requestOf(textOf('ab', BOXED), { animations, elapsedTicks: seconds * SECOND }))
  // The entrance ends after one second, so both moments are at rest.
  expect(at(2).key).toBe(at(3).key)
  expect(at(0.25).key).not.toBe(at(0.5).key)
  const { definition, poses } = at(0.5).state
  // Half of the entrance has passed, so the box shows half of its own opacity of 0.5.
  expect(toRichTextStyle(definition.style, {}, { poses }).backgroundOpacity).toBeCloseTo(0.25)
})

test('a box is whole when its text is, also in a clip too short for both of their fades', () => {
  const entrance = entranceOf({ opacity: 0 })
  // The entrance turned round: its one step now stands at the end of the second, so the text goes
  // from rest to the pose.
  const exit = { ...entrance, phase: 'out', steps: [{ ...entrance.steps[0]!, atTicks: SECOND }] }
  const { definition, poses } = scheduleTextTrack(
    requestOf(textOf('ab', BOXED), {
      animations: [entrance, exit as TextAnimation],
      elapsedTicks: SECOND / 2,
      durationTicks: SECOND,
    }),
  )
  // Each fade asks for the whole second of this clip, yet in the middle the box has its full
  // opacity of 0.5.
  expect(toRichTextStyle(definition.style, {}, { poses }).backgroundOpacity).toBe(0.5)
})

test('a run draws only the effects that it names; an active style changes only those', () => {
  const block: TextStyle = { glow: { color: '#fff', radius: 1, strength: 1, blend: 'add' } }
  expect(toRichTextStyle({}, {}, { role: 'run', block })).toMatchObject({
    glow: false,
    strokeThickness: 0,
    dropShadow: false,
  })
  // The strict comparison also refuses keys that are undefined, so an active style cannot blank
  // out what it does not name.
  expect(toRichTextStyle({ fill: { slot: 2 } }, { 2: '#f00' }, { role: 'active' })).toStrictEqual({
    fill: '#f00',
  })
  expect(() => toRichTextStyle({ fill: { slot: 3 } })).toThrow('Unbound palette slot 3')
})

test('colours are written as a canvas reads them, in the order of their stops', () => {
  const stops = [
    { offset: 1, color: 'hsl(120, 100, 50)' },
    { offset: 0, color: 'rgba(10% 20 0, 0.5)' },
  ]
  // The stops are given in reverse and come out sorted with their colours. 10% of 255 is 25.5,
  // written as 26, while the plain 20 is already a channel value.
  const style = toRichTextStyle({ fill: { gradient: 'linear', angle: 0, stops } })
  expect(style).toMatchObject({
    fill: ['rgba(26,20,0,0.5)', 'rgba(0,255,0,1)'],
    fillGradientStops: [0, 1],
  })
})

test('a box is measured in em, and fills a fixed frame from whole units', () => {
  const style = toRichTextStyle(
    { ...BOXED, fontSize: 40, renderScale: 2 },
    {},
    { extraBoxPaddingPx: [2, 0, 2, 0] },
  )
  // With a font size of 40, 0.5 em is 20, and the extra 2 adds 1 at a render scale of 2. The
  // radius is 0.25 em, so 10.
  expect(style).toMatchObject({ boxPadding: [21, 40, 21, 40], borderRadius: 10 })
  const padding = paddingToFill(
    { width: 110.4, height: 10 },
    { x: 0.3, y: 0, width: 100, height: 40 },
    { align: 'center' },
  )
  // The sides run top, right, bottom, left. The spare width of 10.4 would be 5.2 a side, but the
  // left takes 5.3 so that the box starts at -5, a whole unit. The text is taller than the frame,
  // so nothing is added above or below.
  expect(padding.map((side) => side.toFixed(1))).toEqual(['0.0', '5.1', '0.0', '5.3'])
})
