/*
 * Runs hook texts, animation presets and animated text files through the importer, with nothing
 * mocked, and checks the clips that come out. The animation tests share a helper that puts presets
 * on one title in turn, and the file tests build small stored files from start times. Expected
 * numbers follow from a display of 1080 by 1920 and a title that starts at 2 seconds.
 */
import { phaseAnimationLength, textBoxLook, textClipById } from '@kavrix/editor-document'
import { group, image, project, seconds, text } from '@kavrix/editor-document/testing'
import type { LegacyTextAnimator } from '@kavrix/project-import'
import { expect, test } from 'vitest'

import {
  animationPreviewWindow,
  applyPresetEdit,
  presetInForce,
  removePhaseEdit,
} from '../animation/animation-edits.ts'
import { centreGroupAt, importAnimatedText } from './animated-text.ts'
import { hookTextPresetClip } from './index.ts'

/**
 * At this width a hook's font size is exactly 38, and the middle of the display is (540, 960).
 */
const display = { width: 1080, height: 1920, backgroundColor: '#000000' }
const upright = project({ main: [] }, { display })

// The wrap width is 1080 * 0.85 = 918. Radii come back relative to the font size, hence the factor
// of 38: the box corner is 38 * 0.55 = 20.9, rounded to 21, and the glow is 24.
test('a hook takes its size and its look from the display and its style', () => {
  const styleOf = (style: 'box' | 'neon') =>
    hookTextPresetClip(upright, { id: 'hook', text: { value: 'Wait', style, y: 0.2 } }, 3).text
      .style
  const [box, neon] = [styleOf('box'), styleOf('neon')]
  expect(box).toMatchObject({ fontSize: 38, wrap: { width: 918 } })
  expect(textBoxLook(box)!.radius! * 38).toBeCloseTo(21)
  expect(textBoxLook(neon)).toBeUndefined()
  expect(neon.glow!.radius * 38).toBeCloseTo(24)
})

/**
 * Applies the presets in order, each to the project left by the one before, and names them
 * preset-0, preset-1 and so on by position. The optional third entry adds fields to the preset's
 * data.
 */
function animated(length: number, ...presets: [LegacyTextAnimator['phase'], number, object?][]) {
  return presets.reduce(
    (before, [phase, duration, fields], index) => {
      const data = { animators: [{ phase, duration, properties: { opacity: 0 } }], ...fields }
      return applyPresetEdit('title', { id: `preset-${index}`, data })(before).project
    },
    project({ top: [text('title', 2, length)] }),
  )
}

// The third preset shares its phase with the second, so preset-1 is gone while preset-0 stays. The
// reveal came with the `in` preset and must leave with that phase.
test('a preset replaces its own phase only, and removing one leaves the others', () => {
  const reveal = { letterSpacingAnimation: { inAmount: 0.4 } }
  const both = animated(4, ['in', 1, reveal], ['out', 0.5], ['out', 0.3])
  const title = textClipById(both, 'title')
  expect(title.animations!.map(({ presetId }) => presetId)).toEqual(['preset-0', 'preset-2'])
  expect(title.text.spacingReveal?.letterSpacing?.in).toBe(0.4)

  const without = textClipById(removePhaseEdit('title', 'in')(both).project, 'title')
  expect([presetInForce(without, 'in'), presetInForce(without, 'out')]).toEqual([
    undefined,
    'preset-2',
  ])
  expect(without.text.spacingReveal).toBeUndefined()
})

// The expected 0.8 lies a little under the text's 0.84 seconds, so this checks more than a plain
// cut to the text's length.
test('an animation is no longer than its text', () => {
  const title = textClipById(animated(0.84, ['in', 2]), 'title')
  expect(phaseAnimationLength(title, 'in')).toBe(seconds(0.8))
})

// The title runs from 2 to 6. The `in` animation ends at 2.8 and its window 0.3 later; `out`
// begins at 5.5 and its window 0.3 earlier; the loop's window is twice its duration of 1.
test.each([
  ['in', 2, 3.1],
  ['out', 5.2, 6],
  ['loop', 3.1, 5.1],
] as const)('the phase "%s" is shown from %f s to %f s', (phase, start, end) => {
  const all = animated(4, ['in', 0.8], ['out', 0.5], ['loop', 1])
  expect(animationPreviewWindow(all, textClipById(all, 'title'), phase)).toEqual({
    start: expect.closeTo(start),
    end: expect.closeTo(end),
  })
})

/**
 * All clips share one id and an old group, as do the rows their id, so a file of two imports
 * properly only if ids are renewed.
 */
const storedText = (startTime: number) => ({
  id: 'same',
  type: 'CustomTextClip',
  text: 'Hi',
  startTime,
  duration: 2,
  style: { position: [10, 20], scale: [1, 1] },
  customData: [['groupId', 'old']],
})
const fileOf = (...starts: number[]) => ({
  layers: starts.map((start) => ({ id: 'row', clips: [storedText(start)] })),
})

// The file's start of 1 second is not kept for a lone clip. In a group, starts of 1 and 1.5 become
// 0 and 0.5 once the group's content start is taken off.
test('an animated text becomes its one clip, or a group that keeps the times', async () => {
  const single = await importAnimatedText(upright, fileOf(1))
  expect(single.item).toMatchObject({ kind: 'text', startTicks: 0, transform: { x: 540, y: 960 } })
  const { item } = await importAnimatedText(upright, fileOf(1, 1.5))
  const starts =
    item.kind === 'group' && item.children.map(({ startTicks }) => startTicks - item.contentInTicks)
  expect(starts).toEqual([0, seconds(0.5)])
})

// The first fails the check of the shape; the other two pass it and are refused further on.
test.each([[null], [{ layers: [] }], [{ layers: [{ clips: [{ type: 'unheard-of' }] }] }]])(
  'the file %j is refused',
  (file) =>
    expect(importAnimatedText(upright, file)).rejects.toThrow('Animated text did not import'),
)

// The child's middle is (100, 50), or (200, 100) at scale 2, so unturned the group goes to (340,
// 860). A quarter turn makes that offset (-100, 200), which gives (640, 760).
test('a scaled and turned group is centred by its contents', () => {
  const child = image('child', 0, 1, { transform: { x: 100, y: 50, width: 40, height: 40 } })
  const centredOf = (rotation: number) =>
    centreGroupAt(group('g', 0, [child], { transform: { x: 0, y: 0, scale: 2, rotation } }), {
      x: 540,
      y: 960,
    }).transform
  expect(centredOf(0)).toMatchObject({ x: 340, y: 860 })
  expect(centredOf(Math.PI / 2)).toMatchObject({ x: expect.closeTo(640), y: expect.closeTo(760) })
})
