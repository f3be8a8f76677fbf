/*
 * Pins down what placing and removing items does to a timeline: where a new item lands, what moves
 * out of its way, which rows and groups disappear and which transitions are lost. Small projects
 * are built with helpers, edited, and mostly compared as a text layout of starts and ends in
 * seconds. Further tests cover refusals, whole-frame starts for fast videos and the reuse of
 * untouched objects.
 */
import { describe, expect, test } from 'vitest'

import { parseComposition } from '../../composition/index.ts'
import type { Composition, TimelineItem } from '../../items/index.ts'
import {
  audio,
  crossFade,
  group,
  image,
  layoutOf,
  project,
  randomFrom,
  rowEffect,
  seconds,
  text,
  video,
} from '../../test-projects.ts'
import { dropEmptyLayers, placeItem, removeItem, removeItems, removeMediaClips } from '../index.ts'

const onLayer = (layerId: string) => ({ kind: 'layer' as const, layerId })

describe('placing an item', () => {
  const main = [video('a', 0, 2), video('b', 2, 4), video('c', 6, 1)]
  const content = [text('t', 0, 4), text('u', 4, 2), text('v', 10, 1)]
  const base = project({ main, 'layer-2': content, sounds: [audio('s', 0, 1)] })

  // The last entry lists the rows to compare. In the first case the new clip falls at 3, inside b,
  // which started before it, so it waits until 6 and c moves from 6 to 8. On layer-2 the new text
  // stays at 1 and t, though it began earlier, goes behind it; v at 10 is not reached.
  const cases: [string, TimelineItem, Parameters<typeof placeItem>[1], Record<string, string>][] = [
    [
      'on the main row follows what starts before it and pushes the rest',
      video('new', 3, 2),
      onLayer('main'),
      { main: 'a 0–2, b 2–6, new 6–8, c 8–9' },
    ],
    [
      'at the start of a main-row clip goes before it',
      video('new', 2, 1),
      onLayer('main'),
      { main: 'a 0–2, new 2–3, b 3–7, c 7–8' },
    ],
    [
      'on another row keeps its start and pushes only what is in the way',
      text('new', 1, 2),
      onLayer('layer-2'),
      { 'layer-2': 'new 1–3, t 3–7, u 7–9, v 10–11' },
    ],
    [
      'on a new row takes the first free row number from the row count',
      text('new', 1, 2),
      { kind: 'newLayer', next: 'main', side: 'above' },
      { 'layer-4': 'new 1–3' },
    ],
  ]
  test.each(cases)('%s', (_, item, placement, expected) => {
    const { project: placed } = placeItem(base, placement, item)
    expect(layoutOf(placed)).toMatchObject(expected)
    // The match above ignores rows it does not name, so the count shows that a row was added only
    // where one was asked for.
    expect(Object.keys(layoutOf(placed))).toHaveLength('next' in placement ? 4 : 3)
  })

  test('a new row stands right beside its neighbour, in the same list', () => {
    const { timeline } = base
    const above = { id: 'top', clips: [text('w', 0, 1)] }
    // Rows above the captions live in a list of their own, so a neighbour has to be looked for in
    // both.
    const withAbove = { ...base, timeline: { ...timeline, layersAboveCaptions: [above] } }
    const place = (next: string, side: 'above' | 'below') =>
      Object.keys(
        layoutOf(placeItem(withAbove, { kind: 'newLayer', next, side }, text('n', 0, 1)).project),
      )
    // Four rows exist already, which makes the new one layer-5.
    expect(place('main', 'below')).toEqual(['layer-5', 'main', 'layer-2', 'sounds', 'top'])
    expect(place('top', 'above')).toEqual(['main', 'layer-2', 'sounds', 'top', 'layer-5'])
  })

  // The first four do not suit the kind of row or what it can hold. The fifth is refused because
  // 1/60 of a second lies between two frames, the last because its row does not exist.
  test.each<[TimelineItem, string, string]>([
    [audio('new', 0, 1), 'main', 'Layer main does not take a audio item'],
    [video('new', 0, 1), 'sounds', 'Layer sounds does not take a video item'],
    [rowEffect('new', 0, 1), 'layer-2', 'Layer layer-2 does not take a effect item'],
    [
      group('new', 0, [image('i', 0, 1, { backdrop: { kind: 'blurredSelf', radius: 9 } })]),
      'layer-2',
      'Layer layer-2 does not take a group item',
    ],
    [text('new', 1 / 60, 1), 'layer-2', 'Edit must be on the project frame grid'],
    [text('new', 0, 1), 'nowhere', 'Missing layer nowhere'],
  ])('is refused where the item does not belong', (item, layerId, message) => {
    expect(() => placeItem(base, onLayer(layerId), item)).toThrow(message)
  })

  test('a locked row refuses it', () => {
    // The base is shared by the other tests, so the lock goes on a copy.
    const locked = structuredClone(base)
    locked.timeline.layers[1]!.locked = true
    expect(() => placeItem(locked, onLayer('layer-2'), text('n', 0, 1))).toThrow('Layer is locked')
  })
})

describe('removing items', () => {
  test('closes the gap on the main row only, and drops emptied groups and rows', () => {
    const base = project({
      main: [group('g', 0, [video('a', 0, 2)]), video('b', 2, 1)],
      other: [text('t', 0, 1), text('u', 3, 1)],
      sounds: [audio('s', 0, 1)],
    })
    const { project: rest } = removeItems(base, ['a', 't', 's'])
    // Without its single clip the group g goes too, and b closes up from 2 to 0. On the other row
    // u stays at 3, and the emptied sounds row is gone.
    expect(layoutOf(rest)).toEqual({ main: 'b 0–1', other: 'u 3–4' })
    // Removing the group takes a along, so a can no longer be found when its turn comes.
    expect(() => removeItems(base, ['g', 'a'])).toThrow('Missing clip a')
  })

  test('together leaves what removing them one by one does, in any order', () => {
    const inGroup = [text('x', 0, 3), text('y', 1, 1)]
    const fading = { transitionOut: crossFade(0.5) }
    const base = project({
      main: [
        video('a', 0, 2, fading),
        video('b', 2, 2, fading),
        video('c', 4, 1),
        video('d', 5, 1),
      ],
      other: [text('t', 0, 1, fading), text('u', 1, 1), group('g', 2, inGroup), text('v', 9, 1)],
    })
    const random = randomFrom(1)
    for (let round = 0; round < 50; round++) {
      // The group g is not among the letters, so it can vanish only by losing both x and y.
      const ids = [...'abcdtuvxy'].filter(() => random(2))
      // The comparator returns -1, 0 or 1 at random, which mixes the order in which the single
      // removals run.
      ids.sort(() => random(3) - 1)
      const oneByOne = ids.reduce((rest, id) => removeItem(rest, id).project, base)
      // Single removals may leave empty rows behind, so these are dropped before the comparison
      // with the joint removal.
      expect(removeItems(base, ids).project, ids.join()).toEqual(dropEmptyLayers(oneByOne))
    }
  })

  test('finds an asset in pictures, sounds and groups, but not in what decorates a clip', () => {
    // The same asset as the clips that must go, but used merely as a backdrop, so the picture that
    // carries it has to stay.
    const backdrop = { kind: 'media' as const, assetId: 'film' }
    const base = project({
      main: [image('kept', 0, 1, { backdrop }), group('g', 1, [video('a', 0, 1), text('t', 0, 1)])],
      sounds: [audio('s', 0, 1, { audio: { assetId: 'film' } }), audio('other', 1, 1)],
    })
    const { project: rest } = removeMediaClips(base, 'film')
    // Ids are read from the serialized project, rows and groups included. The group g survives
    // because t is still in it.
    expect(JSON.stringify(rest).match(/"id":"\w+"/g)).toEqual(
      ['main', 'kept', 'g', 't', 'sounds', 'other'].map((id) => `"id":"${id}"`),
    )
  })

  test('a deleted medium does not return with what was cut', () => {
    // The project itself does not use the film; it occurs in the cut material alone.
    const base = project({ main: [image('a', 0, 1)] })
    const scene = { clip: video('b', 1, 1), copies: [], isStart: true, isEnd: true }
    const rows = [{ id: 'sounds', clips: [audio('s', 9, 1), audio('t', 10, 1)] }]
    // Makes the first sound use the film, while the second keeps its own asset and is the one that
    // must remain.
    rows[0]!.clips[0]!.audio = { assetId: 'film' }
    const cutMaterial = { scenes: [scene], layers: rows, ends: [], moments: [] }
    const cut = { ...base, timeline: { ...base.timeline, cutMaterial } }
    const { timeline } = removeMediaClips(cut, 'film').project
    expect(timeline.cutMaterial).toMatchObject({ scenes: [], layers: [{ clips: [{ id: 't' }] }] })
  })
})

describe('the transitions of a changed row', () => {
  const base = project({
    main: [
      video('a', 0, 4, { transitionOut: crossFade(1) }),
      video('b', 4, 4, { transitionOut: crossFade(2) }),
      video('c', 8, 4),
    ],
  })
  const transitionsOf = ({ timeline }: Composition) =>
    timeline.layers[0]!.clips.map((clip) =>
      'transitionOut' in clip ? clip.transitionOut!.beforeTicks / seconds(1) : undefined,
    )

  test('go where the next clip is another one', () => {
    const result = removeItems(base, ['b'])
    // The two entries are a and c. The transition of a led into b, and its next clip is now c, so
    // it is lost.
    expect(transitionsOf(result.project)).toEqual([undefined, undefined])
    // The transition of b went away together with its clip and is not reported.
    expect(result.dropped).toEqual([{ clipId: 'a', transition: crossFade(1), reason: 'separated' }])
  })
})

test.each<[string, (id: string, start: number) => TimelineItem]>([
  ['alone', (id, start) => video(id, start, 1, { speed: 2 })],
  ['in a group', (id, start) => group(id, start, [video(`${id}-in`, 0, 1, { speed: 2 })])],
])('a fast video %s stays on whole frames when odd lengths before it change', (_, fastVideo) => {
  const frame = 1 / 30
  // The two pictures last 100.5 and 49.5 frames, so the videos after them start on the whole frame
  // 150 until one picture is removed.
  const base = project({
    main: [
      image('one', 0, 100.5 * frame),
      image('two', 100.5 * frame, 49.5 * frame),
      fastVideo('v', 150 * frame),
      fastVideo('w', 150 * frame + 1),
    ],
  })
  const { project: rest } = removeItems(base, ['one'])
  // The remaining picture ends at 49.5, so the first video starts at 50 rather than right on that
  // end. It lasts 30 frames, which puts the second at 80.
  expect(rest.timeline.layers[0]!.clips.map((clip) => clip.startTicks / seconds(frame))).toEqual([
    0, 50, 80,
  ])
  const pushed = placeItem(
    project({ row: [fastVideo('v', 1)] }),
    onLayer('row'),
    text('t', 1, 1.25 * frame),
  )
  // The text ends 1.25 frames after the first second, and the video it pushes moves on to the next
  // whole frame, the second.
  expect(pushed.project.timeline.layers[0]!.clips[1]!.startTicks).toBe(seconds(1 + 2 * frame))
})

test('an edit leaves untouched rows and items the same objects', () => {
  const base = parseComposition(
    project({
      main: [video('a', 0, 1), video('b', 1, 1)],
      row: [text('t', 0, 1), text('u', 5, 1)],
    }),
  )
  const { project: edited } = placeItem(base, onLayer('row'), text('new', 2, 1))
  // Identity is checked rather than equal content, so an edit that copied an untouched row would
  // fail here.
  expect(edited.timeline.layers[0]).toBe(base.timeline.layers[0])
  expect(edited.timeline.layers[1]!.clips[0]).toBe(base.timeline.layers[1]!.clips[0])
  // The new text takes 2–3 and does not reach u at 5, which therefore moves from index 1 to 2 as
  // the same object.
  expect(edited.timeline.layers[1]!.clips[2]).toBe(base.timeline.layers[1]!.clips[1])
})
