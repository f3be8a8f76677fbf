/*
 * Checks the text object in a real browser, with fonts, transforms and canvases, once the Poppins
 * family has loaded. Most tests build a text, pose or restyle its units and compare places, tints,
 * child lists or pixels with worked numbers. The pose helper plays the part of one animation step:
 * it poses the units of a split, captures their tints and updates the text. Poses are taken back
 * by resetUnitPoses, not by the helper.
 */
import type { Pose, TextSplit } from '@kavrix/editor-document'
import { beforeAll, expect, test } from 'vitest'

import { type Container, Graphics } from '../../../scene-graph/index.ts'
import type { BackgroundLayer } from '../../backgrounds/index.ts'
import { applyUnitPose, resetUnitPoses, textUnitsOf } from '../poses/posed-units.ts'
import { pickRunStyle } from '../style/style-runs.ts'
import { createTestText, loadTestFamilies, updateText } from '../testing/test-text.ts'
import { piecesOf } from '../units/text-piece.ts'
import type { RichTextObject } from './rich-text-object.ts'

/**
 * Stroke, shadow and glow together, so that a glyph has a glow twin beside its stroke and fill
 * twins.
 */
const EFFECTS = {
  strokeThickness: 4,
  dropShadow: true,
  dropShadowDistance: 8,
  glow: true,
  glowRadius: 0.25,
}
const WORD_BOX: BackgroundLayer = {
  id: 'box',
  kind: 'shape',
  box: { target: 'word' },
  fill: { color: '#ff0000' },
}

beforeAll(() => loadTestFamilies('Poppins'))

function pose(
  sprite: RichTextObject,
  values: Pose,
  split: { by: TextSplit['by']; pivot?: string; pivotNudge?: number[] },
) {
  for (const unit of textUnitsOf({ sprite }, split.by)) {
    applyUnitPose({ sprite }, unit, values, 1, { pivot: 'self', ...split } as TextSplit)
  }
  // Has to stand between posing and updating, so that the twins show the new tint in the same
  // step.
  sprite.captureAnimatedFillTint()
  updateText(sprite)
}

/**
 * The position of a unit is given in the space of its parent, hence the detour through the parent.
 */
const originOf = (unit: Container) => unit.parent.toGlobal(unit.position)

/**
 * The transform is kept as a string, because the matrix itself changes with later updates and
 * would spoil the comparison.
 */
const stateOf = (sprite: RichTextObject) =>
  piecesOf(sprite).map((piece) => [
    piece.text,
    piece.tintValue,
    piece.worldAlpha,
    piece.filters,
    piece.worldTransform.toString(),
  ])

test('twins follow their glyph, and a reset leaves nothing of any pose', () => {
  const sprite = createTestText('ay 9\nz', { ...EFFECTS, fill: '#00ff0080' }, { neutralFill: true })
  resetUnitPoses({ sprite })
  pose(sprite, { x: 0 }, { by: 'whole' })
  // Taken after the same reset and neutral pose that precede the comparison at the end, so both
  // states come about in the same way.
  const rest = stateOf(sprite)
  const [first] = sprite.chars
  const restX = first!.worldTransform.tx

  pose(sprite, { y: 7 }, { by: 'line' })
  pose(
    sprite,
    { tracking: 10, opacity: 0.5, blur: 3, fillColor: 'rgb(255, 0, 0)', charOffset: 3 },
    { by: 'char' },
  )
  const [stroke, fill] = first!.layers!
  // With its space the first line has four graphemes. Three gaps of 10 widen it by 30, half of
  // which moves its first glyph to the left.
  expect(first!.worldTransform.tx).toBeCloseTo(restX - 15)
  // An offset of 3 turns a into d and wraps round at the end: y becomes b, 9 becomes 2 and z
  // becomes c.
  expect(sprite.chars.map(({ text }) => text).join('')).toBe('db2c')
  for (const twin of [stroke, fill, first!.glowTwin!]) {
    expect([twin.text, twin.worldAlpha, twin.filters]).toEqual(['d', 0.5, first!.filters])
    expect(twin.worldTransform.ty - twin.shadowComp).toBeCloseTo(first!.worldTransform.ty - 4)
  }
  // Only the fill twin takes on the red; white leaves the paint of the other two as it is.
  expect([first!.tint, stroke.tint, fill.tint]).toEqual([0xffffff, 0xffffff, 0xff0000])
  // A neutral fill is painted white but keeps the opacity of the style, here 0x80 of 255, or about
  // 0.5.
  expect(fill.style.fill).toMatch(/^rgba\(255,255,255,0\.5/)

  resetUnitPoses({ sprite })
  pose(sprite, { x: 0 }, { by: 'whole' })
  expect(stateOf(sprite)).toEqual(rest)
  // The green comes from the block's own fill, without its opacity, which stays in the paint.
  expect(fill.tint).toBe(0x00ff00)
})

// Each row holds a pivot, its nudge and the world point that the two should give. A nudge of -100
// across the line has to reach x 0.
test.each([
  ['word', undefined, (sprite: RichTextObject) => originOf(sprite.words[1]!)],
  ['line', undefined, (sprite: RichTextObject) => originOf(sprite.lines[0]!)],
  ['all', undefined, (sprite: RichTextObject) => sprite.pivot],
  ['line', [-100, 0], (sprite: RichTextObject) => ({ x: 0, y: sprite.lines[0]!.y })],
  ['self', [0, 0], (sprite: RichTextObject) => originOf(sprite.chars[2]!)],
])('a char turns about its %s, nudged by %j', (pivot, pivotNudge, pointOf) => {
  const sprite = createTestText('a longword\nbelow')
  updateText(sprite)
  const char = sprite.chars[2]!
  // Both points are read before the pose, which moves the char.
  const [from, about] = [originOf(char), pointOf(sprite)]
  pose(sprite, { rotation: 180 }, { by: 'char', pivot, pivotNudge })
  // A half turn mirrors a point about the pivot: from 100 about 130 it lands at 2 * 130 - 100 =
  // 160.
  expect(originOf(char).x).toBeCloseTo(2 * about.x - from.x)
  expect(originOf(char).y).toBeCloseTo(2 * about.y - from.y)
})

test('a nudge is the same share of a line, however an earlier frame has spread it', () => {
  const placesAfter = (earlier: Pose[]) => {
    const sprite = createTestText('a longword')
    for (const values of [...earlier, { rotation: 90 }]) {
      resetUnitPoses({ sprite })
      pose(sprite, values, { by: 'char', pivot: 'line', pivotNudge: [100, 0] })
    }
    // A quarter turn makes heights out of distances along the line, so y alone shows where the
    // pivot lay.
    return sprite.chars.map((char) => originOf(char).y)
  }
  expect(placesAfter([{ tracking: 50 }])).toEqual(placesAfter([]))
})

test('building, posing and measuring paint no canvas, however large the text', () => {
  const sprite = createTestText('Huge', {
    ...EFFECTS,
    fontSize: 100_000,
    dropShadowStrength: 3,
    glowStrength: 3,
  })
  pose(sprite, { rotation: 10 }, { by: 'char' })
  expect(sprite.getBounds().width).toBeGreaterThan(200_000)
  // A painted glyph of this size would need a canvas tens of thousands of pixels wide, so a tiny
  // one proves that nothing was drawn.
  expect(Math.max(...piecesOf(sprite).map(({ canvas }) => canvas.width))).toBeLessThan(4)
})

// The glyph itself stands for the first 1 of the strength, and copies make up the rest: 2.5 leaves
// 1.5, hence a full copy and one at 0.5. At 25 the copies stop at 19, which makes 20 passes with
// the glyph.
test.each([
  [1, []],
  [1.25, [0.25]],
  [2.5, [1, 0.5]],
  [25, Array(19).fill(1)],
])('a shadow of strength %d has the copies %j', (dropShadowStrength, alphas) => {
  // Starts with a strength of 3, so that copies from before have to give way to the new ones.
  const sprite = createTestText('a', { dropShadow: true, dropShadowStrength: 3 })
  sprite.applyStyleToLastWord({ dropShadowStrength })
  expect(sprite.chars[0]!.children.map(({ alpha }) => alpha)).toEqual(alphas)
})

test.each([
  ['#00000000', 0],
  ['#00000080', 64],
])('a half-opaque shadow in %s is nowhere denser than %d', (dropShadowColor, density) => {
  // With fill and stroke transparent, only the shadow can leave anything on the canvas.
  const invisible = { fill: '#00000000', stroke: '#00000000', strokeThickness: 4 }
  const shadow = { dropShadow: true, dropShadowColor, dropShadowAlpha: 0.5 }
  const char = createTestText('a', { ...invisible, ...shadow }).chars[0]!
  char.updateText(true)
  const { data } = char.context.getImageData(0, 0, char.canvas.width, char.canvas.height)
  // All the colours are black, so the largest byte is an alpha: 128 * 0.5 gives 64.
  expect(data.reduce((most, byte) => Math.max(most, byte))).toBe(density)
})

test('whole words are drawn only while nothing needs single glyphs', () => {
  const sprite = createTestText('two words', {}, { renderMode: 'word' })
  const charsAfter = (change: () => void) => {
    change()
    return sprite.chars.length
  }
  // The run covers the text with the block's own style and so changes nothing, which keeps word
  // mode possible.
  const run = { start: 0, end: 9, style: pickRunStyle(sprite.style) }
  // No chars means whole words; 8 are the letters of both words without the space. A scale of NaN
  // counts as 1 and so leads back to whole words.
  expect([
    charsAfter(() => sprite.setStyleRuns([run])),
    charsAfter(() => sprite.setFontSizeScale(2)),
    charsAfter(() => sprite.setFontSizeScale(Number.NaN)),
    charsAfter(() => sprite.setEffectOverrides({ strokeThickness: 2 })),
    charsAfter(() => sprite.setEffectOverrides(undefined)),
    charsAfter(() => sprite.setStyleRuns([{ ...run, style: { fill: '#ff0000' } }])),
  ]).toEqual([0, 8, 0, 8, 0, 8])
})

test('a run keeps the direction of its own gradient', () => {
  const style = { fill: ['#000000', '#ffffff'], fillGradientStops: [0, 1], fillGradientAngle: 270 }
  const { chars } = createTestText('HH', {}, { styleRuns: [{ start: 0, end: 2, style }] })
  // At 270 degrees black starts on the right, so the left H runs from white to the middle grey and
  // the right one from there to black. The grey is 127.5, which may round either way.
  expect(chars.map((char) => String(char.style.fill))).toEqual([
    expect.stringMatching(/^#ffffff,#(7f7f7f|808080)$/),
    expect.stringMatching(/^#(7f7f7f|808080),#000000$/),
  ])
})

test.each(['char', 'word'] as const)(
  'a radial gradient starts at the middle of a single %s and ends at its corners',
  (renderMode) => {
    const style = { fill: ['#ff0000', '#0000ff'], fontSize: 200, fontWeight: 700 }
    const [word] = createTestText(
      'H',
      { ...style, fillGradientShape: 'radial' },
      { renderMode },
    ).words.flatMap(piecesOf)
    word!.updateText(true)
    const { data } = word!.context.getImageData(0, 0, word!.canvas.width, word!.canvas.height)
    // Keeps the red byte of fully opaque pixels, so that soft edges do not count.
    const reds = data.filter((_, index) => index % 4 === 0 && data[index + 3] === 255)
    // The bar of the H crosses the middle, where red begins, and its stems reach towards the
    // corners, where blue ends.
    expect(reds.reduce((most, red) => Math.max(most, red))).toBeGreaterThan(230)
    expect(reds.reduce((least, red) => Math.min(least, red))).toBeLessThan(100)
  },
)

test('one line shows every colour of a gradient', () => {
  const fill = ['#ff0000', '#00ff00', '#0000ff']
  const { style } = createTestText('HH', {
    fill,
    fillGradientStops: [0, 0.25, 1],
    fillGradientAngle: 0,
  }).chars[0]!
  // The colours are expected in reverse, so the stops are mirrored as well: 0.25 becomes 1 - 0.25
  // = 0.75.
  expect(style.fill).toEqual(fill.toReversed())
  expect(style.fillGradientStops).toEqual([0, 0.75, 1])
})

test('boxes, styles and spacing of active words are undone by a reset', () => {
  const sprite = createTestText('a bc d', { strokeThickness: 2 })
  const { words, lines, chars } = sprite
  const places = () => [...words, ...chars].map(({ x }) => x)
  const rest = places()
  sprite.applyStyleTo([words[1]!], { fill: '#ff0000', backgroundColor: '#0000ff' })
  sprite.applyLayoutTo([words[1]!], lines, { wordSpacing: 0.1, letterSpacing: 0.05 })
  // At a font size of 40 the words move by 0, 4 and 8, since 0.1 * 40 is 4. Within the middle word
  // the second letter moves by 0.05 * 40 = 2, while the single letters stay.
  expect(places().map((x, index) => Math.round(x - rest[index]!))).toEqual([0, 4, 8, 0, 0, 2, 0])
  expect(chars.map((char) => char.layers![1].style.fill)).toEqual([
    '#ffffff',
    '#ff0000',
    '#ff0000',
    '#ffffff',
  ])
  expect(words[1]!.children[0]).toBeInstanceOf(Graphics)

  sprite.resetWordStyleToDefault()
  expect(places()).toEqual(rest)
  // Only the two letters are left; the box is gone.
  expect(words[1]!.children).toHaveLength(2)
  expect(chars[1]!.layers![1].style).toMatchObject({ fill: '#ffffff', stroke: 'rgba(0,0,0,0)' })
})

test('word backgrounds follow their words, widen the render bounds and can be taken away', () => {
  const sprite = createTestText('one two', {
    background: [{ ...WORD_BOX, box: { target: 'word', padding: [1, 0, 0, 0] } }],
  })
  const view = sprite.children[0] as Container
  const before = view.children.map(({ y }) => y)
  // A top padding of 1 is one font size, here 40 pixels.
  expect(sprite.getRenderBounds().y).toBeCloseTo(sprite.getLocalBounds().y - 40)

  sprite.words[1]!.y += 25
  sprite.setBackgroundTime(0, 1)
  // Only the box of the moved word follows; the first one stays.
  expect(view.children.map(({ y }, index) => Math.round(y - before[index]!))).toEqual([0, 25])

  sprite.setTextRenderable(false)
  // The outer two children are the back and front views of the background, with the glyphs between
  // them.
  expect(sprite.children.map(({ renderable }) => renderable)).toEqual([true, false, true])
  sprite.setBackground(undefined)
  expect(view.children).toEqual([])
  expect(sprite.getRenderBounds()).toEqual(sprite.getLocalBounds())
})

test('a picture that was never provided fails the draw and leaves the glyphs', () => {
  const sprite = createTestText('one')
  expect(() => sprite.setBackground([{ ...WORD_BOX, fill: { textureUrl: 'gone' } }])).toThrow(
    'Text background texture gone was not provided with its picture',
  )
  // The background is drawn after the glyphs were built, so the error leaves them alive.
  expect(sprite.chars.map((char) => char.destroyed)).toEqual([false, false, false])
})
