/*
 * Tests text styling, typing, text animations and palette changes through the public edit
 * functions. Most text cases build a project holding one text clip with the id 't', apply an edit,
 * and read the result back with textOf or runsOf. Where validity matters, the result also goes
 * through parseComposition, so an invalid composition fails the test by throwing. Run positions
 * are UTF-16 code units, which matters wherever emoji appear.
 */
import { describe, expect, test } from 'vitest'

import type { TimedTextAnimation } from '../../animation/index.ts'
import { parseComposition } from '../../composition/index.ts'
import type { Composition, GroupItem, ImageClip, TextClip } from '../../items/index.ts'
import { group, image, project, randomFrom, seconds, text, video } from '../../test-projects.ts'
import type { TextDefinition } from '../../text/index.ts'
import {
  findItemForEdit,
  phaseAnimationLength,
  recolourProject,
  remapHexColors,
  retimeTextAnimation,
  setGroupPalette,
  setItemText,
  setTextAnimations,
  setTextStyle,
} from '../index.ts'

const red = { fill: '#f00' }
const blue = { fill: '#00f' }

/** A text of one character per style. */
const styled = (value: string, ...styles: object[]): TextDefinition => ({
  value,
  style: { fontFamily: 'Arimo' },
  runs: styles.map((style, index) => ({ start: index, end: index + 1, style })),
})

/**
 * The clip id 't' is fixed here, and textOf, runsOf and retimed rely on it.
 */
const withText = (definition: TextDefinition, fields: Partial<TextClip> = {}) =>
  project({ a: [text('t', 0, 9, { text: definition, ...fields })] })

const textOf = (from: Composition) => (findItemForEdit(from, 't').item as TextClip).text
/**
 * Flattens runs to tuples, so the expectations below check boundaries and styles together.
 */
const runsOf = (from: Composition) =>
  textOf(from).runs.map(({ start, end, style }) => [start, end, style])

describe('the style of a text', () => {
  const abc = withText(styled('abc', red, blue, { ...red, fontSize: 9 }))

  test('changes as a whole, with every run following', () => {
    // Without a range, fill goes to the text's style and to the three runs, while align can only
    // go to the text. The first two runs become equal and merge into 0–2; the third keeps its own
    // fontSize and stays apart.
    const edited = setTextStyle(abc, 't', { style: { fill: '#fff', align: 'left' } })
    expect(textOf(edited).style).toEqual({ fontFamily: 'Arimo', fill: '#fff', align: 'left' })
    expect(runsOf(edited)).toEqual([
      [0, 2, { fill: '#fff' }],
      [2, 3, { fill: '#fff', fontSize: 9 }],
    ])
  })

  test('changes over a range, which runs are cut and joined for', () => {
    const long = withText({ ...styled('abcdefg'), runs: [{ start: 0, end: 7, style: red }] })
    const style = { fontSize: 9, lineHeight: 2 }
    // The single run is cut at 2 and 5, and only the middle piece takes fontSize. lineHeight is
    // not a run field, so it goes to the whole text despite the range.
    const edited = setTextStyle(long, 't', { style, range: { start: 2, end: 5 } })
    expect(textOf(edited).style).toEqual({ fontFamily: 'Arimo', lineHeight: 2 })
    expect(runsOf(edited)).toEqual([
      [0, 2, red],
      [2, 5, { ...red, fontSize: 9 }],
      [5, 7, red],
    ])
    // Removing fontSize leaves three equal neighbours, which must merge back into one run.
    const back = setTextStyle(edited, 't', {
      style: { fontSize: undefined },
      range: { start: 0, end: 7 },
    })
    expect(runsOf(back)).toEqual([[0, 7, red]])
  })

  // An empty range, a negative start, and an end past the length of 3. An end of exactly 3 would
  // be accepted.
  test.each([
    [2, 2],
    [-1, 2],
    [0, 4],
  ])('cannot change from %d to %d of three characters', (start, end) => {
    expect(() => setTextStyle(abc, 't', { style: red, range: { start, end } })).toThrow(
      `Range ${start}–${end} is not inside the text`,
    )
  })
})

describe('the tracks of a text', () => {
  const stroke = { color: '#000', width: 1 }
  const keys = [{ atTicks: 0, value: 1, easing: 'linear' as const }]
  // The stroke stands in the text's style as well as in both runs, because the 'stroke.width'
  // track depends on the text's own stroke.
  const outlined = withText({
    ...styled('ab', { stroke }, { stroke, ...red }),
    style: { fontFamily: 'Arimo', stroke },
    animation: { 'stroke.width': keys, fontSize: keys },
  })

  test('go with the style that they change', () => {
    // Once the text has no stroke, its width track has nothing to change and goes too. The
    // fontSize track stays although the style holds no fontSize.
    const plain = setTextStyle(outlined, 't', { style: { stroke: undefined } })
    expect(textOf(plain).animation).toEqual({ fontSize: keys })
  })

  test('stay, and the text valid, whatever is typed or restyled in part', () => {
    const range = { start: 0, end: 1 }
    // The first edit takes the stroke from one run only; the text still has it, so settling the
    // text puts it back on that run. The second empties the text, which leaves no runs, and the
    // run typed afterwards starts without a style and gets the text's stroke the same way.
    const edits = [
      setTextStyle(outlined, 't', { style: { stroke: undefined }, range }),
      setItemText(setItemText(outlined, 't', ''), 't', 'new'),
    ]
    for (const edited of edits) {
      // The path is an array because the key itself contains a dot; a plain string would be read
      // as a nested path.
      expect(textOf(parseComposition(edited)).animation).toHaveProperty(['stroke.width'])
    }
  })
})

describe('typing', () => {
  // Inserted text takes the style of the character before it, or of the first character when typed
  // at the start. For 'abXc' the common start is 2 and the common end 1, so X copies b's blue and
  // joins its run. Deleting 'a' shifts the blue run back by one, and typing into an empty text
  // gives an empty style.
  test.each<[string, object[], string, unknown[]]>([
    [
      'abc',
      [red, blue, red],
      'abXc',
      [
        [0, 1, red],
        [1, 3, blue],
        [3, 4, red],
      ],
    ],
    [
      'ab',
      [red, blue],
      'Xab',
      [
        [0, 2, red],
        [2, 3, blue],
      ],
    ],
    ['ab', [red, blue], 'b', [[0, 1, blue]]],
    ['ab', [red, blue], '', []],
    ['', [], 'ab', [[0, 2, {}]]],
  ])('over "%s" in %j gives "%s" its styles', (before, styles, after, runs) => {
    expect(runsOf(setItemText(withText(styled(before, ...styles)), 't', after))).toEqual(runs)
  })

  test('never cuts a character in two', () => {
    // The two emoji differ in their first code unit but share the second, so a comparison by units
    // alone would keep half of the old one.
    const value = 'A🔖'
    const runs = [
      { start: 0, end: 1, style: red },
      { start: 1, end: 3, style: blue },
    ]
    const emoji = withText({ value, style: { fontFamily: 'Arimo' }, runs })
    // The shared second half is not kept, so the whole new emoji counts as typed and takes the red
    // of 'A' before it.
    expect(runsOf(setItemText(emoji, 't', 'A🤖'))).toEqual([[0, 3, red]])
    // Here the full bookmark survives at the end: its blue run moves from 1–3 to 2–4, and the
    // robot takes the style of the first character.
    expect(runsOf(setItemText(emoji, 't', '🤖🔖'))).toEqual([
      [0, 2, red],
      [2, 4, blue],
    ])
  })

  test('anything over anything leaves a valid text', () => {
    const random = randomFrom(3)
    // The escape is the same character as the robot before it, so that one is listed twice.
    const letters = ['a', 'b', ' ', '🔖', '🤖', '\u{1f916}', 'é']
    let value = withText(styled('abc', red, blue, red))
    for (let step = 0; step < 200; step++) {
      const typed = Array.from({ length: random(6) }, () => letters[random(letters.length)]).join(
        '',
      )
      // Each step edits the result of the last, so runs from earlier steps carry over into later
      // ones. Parsing is the assertion here.
      value = parseComposition(setItemText(value, 't', typed))
      // An end of 0 would leave only an empty range, which setTextStyle rejects. Otherwise start
      // is drawn below end, and either may fall inside an emoji.
      const end = random(typed.length + 1)
      if (end === 0) continue
      const range = { start: random(end), end }
      value = parseComposition(setTextStyle(value, 't', { style: [red, blue][step % 2]!, range }))
    }
  })

  test('needs a text', () => {
    expect(() => setItemText(project({ a: [video('t', 0, 1)] }), 't', 'x')).toThrow(
      'A video clip has no text',
    )
  })
})

describe('text animations', () => {
  // An empty id spreads nothing, so the animation has no id at all. The extra fields come last and
  // override the defaults.
  const slide = (id: string, length: number, fields: object = {}) =>
    ({
      kind: 'timed',
      phase: 'in',
      ...(id && { id }),
      durationTicks: seconds(length),
      steps: [{ atTicks: seconds(length / 2), pose: { x: 1 }, easing: 'linear' }],
      split: { by: 'whole' },
      ...fields,
    }) as TimedTextAnimation
  // Both last 3 s, longer than the animations under test, so counting either by mistake would
  // change the phase's length. One lacks an id and the other is disabled.
  const others = [slide('', 3), slide('off', 3, { disabled: true })]
  // The bystanders come last, so the animations under test keep their indexes from 0.
  const animated = (...animations: TimedTextAnimation[]) =>
    withText(styled('a', red), { animations: [...animations, ...others] })
  const retimed = (from: Composition, length: number) => {
    const edited = retimeTextAnimation(from, 't', 'in', seconds(length))
    return (findItemForEdit(parseComposition(edited), 't').item as TextClip).animations!
  }

  test('are stretched together, on hundredths of a second', () => {
    // The phase lasts 0.7 s: 0.2 s delay plus 0.5 s for 'a', against 0.35 s for 'b'. Stretching to
    // 1.4 s doubles everything, and the bystanders must come back as they were.
    const from = animated(slide('a', 0.5, { delayTicks: seconds(0.2) }), slide('b', 0.35))
    expect(retimed(from, 1.4)).toMatchObject([
      {
        delayTicks: seconds(0.4),
        durationTicks: seconds(1),
        steps: [{ atTicks: seconds(0.5) }],
      },
      { durationTicks: seconds(0.7), steps: [{ atTicks: seconds(0.35) }] },
      ...others,
    ])
    // The delay rounds to 0 but its field remains, since there was one before, and the duration
    // stops at the minimum of a tenth of a second.
    expect(retimed(from, 0.001)[0]).toMatchObject({ delayTicks: 0, durationTicks: seconds(0.1) })
    expect(retimed(from, 1.4)[1]).not.toHaveProperty('delayTicks')
    expect(phaseAnimationLength(findItemForEdit(from, 't').item as TextClip, 'in')).toBe(
      seconds(0.7),
    )
  })

  test('without any length get the new one, and without any there is nothing to stretch', () => {
    // A phase of zero length cannot be scaled, so the new length is taken directly.
    expect(retimed(animated(slide('a', 0)), 2)[0]).toMatchObject({ durationTicks: seconds(2) })
    expect(() => retimed(animated(), 1)).toThrow('Text t has no in animation')
  })

  test('replace each other, and the way the text was laid out for them', () => {
    const reveal = { letterSpacing: { in: 1 } }
    const from = withText({ ...styled('a', red), renderMode: 'char', spacingReveal: reveal })
    // Passing no reveal clears the old one together with renderMode; passing one, as in the next
    // line, stores it even with an empty list.
    expect(textOf(setTextAnimations(from, 't', others))).toEqual(styled('a', red))
    expect(textOf(setTextAnimations(from, 't', [], reveal)).spacingReveal).toEqual(reveal)
    expect(findItemForEdit(setTextAnimations(from, 't', []), 't').item).not.toHaveProperty(
      'animations',
    )
  })
})

test('literal colours follow the slot they equal, whichever way they are written', () => {
  // Only the first colour changes: '#F00' equals '#ff0000' once written out, and the target keeps
  // its own spelling. Eight-digit colours stay, even the one that a slot spells identically, as do
  // a colour whose slot has no new value and one not written in hex.
  const remapped = remapHexColors(
    ['#F00', '#ff0000ff', '#00000000', '#0f0', 'rgb(0,0,0)'],
    ['#ff0000', '#00000000', '#00ff00'],
    ['#Abc', '#111111', undefined],
  )
  expect(remapped).toEqual(['#Abc', '#ff0000ff', '#00000000', '#0f0', 'rgb(0,0,0)'])
})

describe('a new palette', () => {
  const palette = (color: string) => ({ slots: { 1: color } })
  // Written '#F00' where the project's palette has '#ff0000', so the recolouring must compare
  // colours, not strings.
  const backdrop = { kind: 'lottie' as const, assetId: 'spark', palette: palette('#F00') }
  const colourOf = (from: Composition, id: string) => {
    const { backdrop: filling } = findItemForEdit(from, id).item as ImageClip
    return filling?.kind === 'lottie' && filling.palette?.slots[1]
  }

  test('recolours the animations behind clips and behind the project', () => {
    const from = project(
      { main: [image('i', 0, 1, { backdrop }), image('j', 1, 1)] },
      {
        palette: palette('#ff0000'),
      },
    )
    // The project's own backdrop is set on the built fixture, so a single edit has to reach both
    // places.
    from.timeline.backdrop = backdrop
    const edited = recolourProject(parseComposition(from), palette('#00f'))
    expect(edited.palette).toEqual(palette('#00f'))
    expect(edited.timeline.backdrop).toEqual({ ...backdrop, palette: palette('#00f') })
    expect(colourOf(edited, 'i')).toBe('#00f')
  })

  test('of a group takes the place of the one around it, and gives it back', () => {
    const inner = group('inner', 0, [text('t', 0, 1)], { palette: palette('#0f0') })
    const from = project({ a: [group('g', 0, [inner])] }, { palette: palette('#f00') })
    // The inner group has its own palette, which must survive a change to the group around it.
    const edited = setGroupPalette(from, 'g', palette('#00f'))
    expect(findItemForEdit(edited, 'g').item).toMatchObject({ palette: palette('#00f') })
    expect((findItemForEdit(edited, 'inner').item as GroupItem).palette).toEqual(palette('#0f0'))
    const back = setGroupPalette(edited, 'g', undefined)
    expect(findItemForEdit(back, 'g').item).not.toHaveProperty('palette')
    // An id that exists but belongs to a text is reported as a missing group.
    expect(() => setGroupPalette(from, 't', undefined)).toThrow('Missing group t')
    // Locks a deep copy, leaving the shared fixture untouched. The lock sits on the row, yet must
    // also stop an edit to a group nested one level down.
    const locked = structuredClone(from)
    locked.timeline.layers[0]!.locked = true
    expect(() => setGroupPalette(locked, 'inner', undefined)).toThrow('Layer is locked')
  })
})
