/*
 * Checks splitting, trimming, speed changes, moves and transitions on small projects. Most tests
 * apply one edit and compare the rows as short text such as 'a 0–1, c 1–4', with times in seconds.
 * Two tests draw random cases from randomFrom with a fixed number and pass the results through
 * parseComposition, so that an edit must also leave a project that parses.
 */
import { describe, expect, test } from 'vitest'

import { parseComposition } from '../../composition/index.ts'
import type { Composition, VideoClip } from '../../items/index.ts'
import {
  audio,
  captions,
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
import {
  composeEdits,
  type EditResult,
  findClipOnLayers,
  findItemForEdit,
  moveItemStart,
  moveItemToRow,
  removeClipTransition,
  setItemSpeed,
  setTransition,
  splitItem,
  trimItem,
  trimLimits,
} from '../index.ts'

/**
 * Answers for any medium with a length of ten seconds, which is the source end that a trim may
 * reach.
 */
const TEN_SECONDS = () => seconds(10)

/**
 * The cast only serves the type checker: images and texts come through here too, as the tests read
 * fields that these share with videos.
 */
const clipOf = (edited: Composition, id: string) => findClipOnLayers(edited, id)!.item as VideoClip

describe('splitting', () => {
  test('both parts play on through the cut, and only the outer ends keep their fades', () => {
    const fade = { durationTicks: seconds(0.5), easing: 'linear' as const }
    const sound = { assetId: 'film', fadeIn: fade, fadeOut: fade }
    const clip = video('a', 0, 4, { speed: 2, audio: sound, transitionOut: crossFade(0.5) })
    const { project: split } = splitItem(
      project({ main: [clip, video('b', 4, 4)] }),
      'a',
      seconds(1),
      'c',
    )
    expect(layoutOf(split).main).toBe('a 0–1, c 1–4, b 4–8')
    // At speed 2 the left second uses up two seconds of the source, so c begins at 2 s. The empty
    // object only asks that a transition is there.
    expect(clipOf(split, 'c')).toMatchObject({ contentInTicks: seconds(2), transitionOut: {} })
    expect(clipOf(split, 'a').transitionOut).toBeUndefined()
    const fadesOf = (id: string) => Object.keys(clipOf(split, id).audio!).toSorted()
    expect([fadesOf('a'), fadesOf('c')]).toEqual([
      ['assetId', 'fadeIn'],
      ['assetId', 'fadeOut'],
    ])
  })

  test('a group is cut with all its children in both parts', () => {
    const whole = project({ main: [group('g', 0, [image('i', 0, 2), text('t', 1, 3)])] })
    const { project: split } = splitItem(whole, 'g', seconds(1), 'h')
    // The children make the group 4 s long, which leaves 3 s after the cut. The text starts right
    // at the cut and is still found in both parts.
    const right = findClipOnLayers(split, 'h')!.item
    expect(right).toMatchObject({ contentInTicks: seconds(1), durationTicks: seconds(3) })
    expect(right.kind === 'group' && right.children.map(({ id }) => id)).toEqual(['h/i', 'h/t'])
  })

  test('no part captions the speech of another', () => {
    const captioned = { fromTicks: seconds(1), toTicks: seconds(9) }
    const whole = project({ main: [video('a', 0, 10, { captioned })] })
    let split = parseComposition({ ...whole, captions: captions({ film: [] }) })
    for (const [id, at, newId] of [
      ['a', 4, 'b'],
      ['b', 6, 'c'],
      ['a', 0.5, 'a2'],
    ] as const) {
      split = splitItem(split, id, seconds(at), newId).project
    }
    // The parts now play a 0–0.5, a2 0.5–4, b 4–6 and c 6–10 s of the source. The start of the
    // captions at 1 s stays with a2 and their end at 9 s with c, while b lies wholly between them
    // and needs no bound.
    const spans = ['a', 'a2', 'b', 'c'].map((id) => clipOf(split, id).captioned)
    expect(spans).toEqual([
      // The first half second had no captions and still has none.
      { fromTicks: seconds(0.5) },
      { fromTicks: seconds(1) },
      {},
      { toTicks: seconds(9) },
    ])

    // This clip plays 2–6 s of its source, inside a captioned span of 1–7 s, and the cut at 3 s
    // falls at 5 s of the source. Each part keeps the bound on its outer side, even though it lies
    // beyond what the part plays.
    const runningOn = video('r', 0, 4, {
      contentInTicks: seconds(2),
      captioned: { fromTicks: seconds(1), toTicks: seconds(7) },
    })
    const { project: cut } = splitItem(project({ main: [runningOn] }), 'r', seconds(3), 's')
    expect(clipOf(cut, 'r').captioned).toEqual({ fromTicks: seconds(1) })
    expect(clipOf(cut, 's').captioned).toEqual({ toTicks: seconds(7) })
    // Trimming the end of s to 5.5 s of the source takes away its last bound, since the speech
    // after that point is no longer its own.
    const { project: shorter } = trimItem(cut, 's', 'end', seconds(3.5), TEN_SECONDS)
    expect(clipOf(shorter, 's').captioned).toEqual({})
  })

  test('of the words of its own, each part keeps what it may need', () => {
    const words = Array.from({ length: 300 }, (_, second) => ({
      text: 'word',
      startTicks: seconds(second),
      endTicks: seconds(second + 1),
    }))
    const whole = project({ main: [video('a', 0, 300, { captioned: { words } })] })
    const { project: cut } = splitItem(whole, 'a', seconds(100), 'b')
    // Each word lasts one second, so the counts can be read as times. They fit a margin of 60 s
    // around the cut at 100 s: a keeps the words starting at 0 to 160 s, and b those starting at
    // 39 to 299 s, the one that merely touches the margin included.
    expect(['a', 'b'].map((id) => clipOf(cut, id).captioned?.words?.length)).toEqual([161, 261])
  })

  // Each case breaks one rule, so the message tells which check refused it. A cut at 0.01 s lies
  // inside the clip but within its first frame of 1/30 s, and so fails on the grid.
  test.each([
    ['the start of an item', 'a', 0, 'x', 'Split must be inside the clip'],
    ['between two frames', 'a', 0.01, 'x', 'Edit must be on the project frame grid'],
    ['with an id that is taken', 'a', 1, 'e', 'Split requires a new unique clip ID'],
    ['a row effect', 'e', 1, 'x', 'This item is not a visual clip'],
    ['a missing item', 'z', 1, 'x', 'Missing clip z'],
  ])('%s is refused', (_, id, at, newId, message) => {
    const whole = project({ main: [video('a', 0, 4)], effects: [rowEffect('e', 0, 2)] })
    expect(() => splitItem(whole, id, seconds(at), newId)).toThrow(message)
  })
})

describe('trimming', () => {
  const timeline = project({
    main: [video('a', 0, 4, { contentInTicks: seconds(2) }), video('b', 4, 2)],
    top: [image('i', 3, 2)],
  })
  const trim = (id: string, edge: 'start' | 'end', at: number) =>
    trimItem(timeline, id, edge, seconds(at), TEN_SECONDS)

  test('the main row stays gapless, other rows keep their place', () => {
    // Trimming an edge to where it already is changes nothing, and a negative zero has to count as
    // zero.
    expect(layoutOf(trim('a', 'start', -0).project).main).toBe('a 0–4, b 4–6')
    expect(layoutOf(trim('b', 'end', 5).project).main).toBe('a 0–4, b 4–5')
    // The clip loses its first second, so its content begins at 3 s and no longer at 2 s, but it
    // still starts the row at 0, and b moves up to 3.
    const shorter = trim('a', 'start', 1).project
    expect(layoutOf(shorter).main).toBe('a 0–3, b 3–5')
    expect(clipOf(shorter, 'a').contentInTicks).toBe(seconds(3))
    // Off the main row the other edge stays put: the image grows to the left, from 3–5 to 0–5.
    expect(layoutOf(trim('i', 'start', 0).project).top).toBe('i 0–5')
  })

  test('an item keeps a frame and never plays past its medium', () => {
    // The content begins at 2 s of a medium of 10 s, so 8 s is the longest that a can be, and 8.1
    // is refused below. The other two cases would leave a clip of no length.
    expect(layoutOf(trim('a', 'end', 8).project).main).toBe('a 0–8, b 8–10')
    for (const [edge, at] of [
      ['end', 8.1],
      ['end', 0],
      ['start', 4],
    ] as const) {
      expect(() => trim('a', edge, at)).toThrow('Trim must keep a frame of the clip')
    }
  })
})

test('the room of an edge is what the content and the start of the project leave', () => {
  const frame = 1 / 30
  const timeline = project({
    main: [
      video('a', 0, 2, { contentInTicks: seconds(1), speed: 2 }),
      group('g', 2, [text('x', 0, 3)], { durationTicks: seconds(2), contentInTicks: seconds(0.5) }),
    ],
    top: [text('t', 3, 2), audio('s', 6, 4, { contentInTicks: seconds(5) })],
  })
  const limitsOf = (id: string, edge: 'start' | 'end') => {
    const { fromTicks, toTicks } = trimLimits(timeline, id, edge, TEN_SECONDS)
    return [fromTicks, toTicks].map((ticks) => ticks / seconds(1))
  }
  // One second of unused source at speed 2 gives half a second of room to the left, even before
  // the start of the project. On the other side one frame must remain.
  expect(limitsOf('a', 'start')).toEqual([-0.5, 2 - frame])
  // Nine seconds of source are left after the first one, and at speed 2 they fill 4.5 s.
  expect(limitsOf('a', 'end')).toEqual([frame, 4.5])
  // The group hides its first half second, so its start can go back from 2 to 1.5 s.
  expect(limitsOf('g', 'start')).toEqual([1.5, 4 - frame])
  // The child is 3 s long and 0.5 s of it is hidden, so 2.5 s can be shown from the start at 2 s.
  expect(limitsOf('g', 'end')).toEqual([2 + frame, 4.5])
  // A text has no source to run out of, so only the start of the project stops it.
  expect(limitsOf('t', 'start')).toEqual([0, 5 - frame])
  // The 5 s of sound before the content now in use let the start go back from 6 to 1 s; the 5 s
  // after it put the latest end at 11 s.
  expect(limitsOf('s', 'start')).toEqual([1, 10 - frame])
  expect(limitsOf('s', 'end')).toEqual([6 + frame, 11])

  // The first clip has nowhere to go, so everything after it does.
  const longer = trimItem(timeline, 'a', 'start', seconds(-0.5), TEN_SECONDS).project
  expect(layoutOf(longer).main).toBe('a 0–2.5, g 2.5–4.5')
  // The group has a length of its own, so a shorter child changes neither the group nor the row
  // around it.
  const inside = trimItem(timeline, 'x', 'end', seconds(2.5), TEN_SECONDS).project
  expect(layoutOf(inside).main).toBe(layoutOf(timeline).main)
})

test('an edge can be trimmed to its limits and no further, also between two frames', () => {
  const frame = seconds(1 / 30)
  const next = randomFrom(5)
  for (let round = 0; round < 100; round++) {
    // Dividing by 97 puts most starts between two frames, where rounding the limits could go
    // wrong.
    const start = next(400) / 97
    const content = { contentInTicks: next(60) * frame, speed: [1, 2, 0.5][next(3)]! }
    const item = [
      text('x', start, 1 + next(90) / 97),
      audio('x', start, 1 + next(90) / 97, content),
      video('x', start, 1 + next(90) / 30, content),
      group('x', start, [text('t', 0, 9)], { durationTicks: seconds(2), contentInTicks: 7 }),
    ][next(4)]!
    const timeline = project({ top: [item] })
    for (const edge of ['start', 'end'] as const) {
      const { fromTicks, toTicks } = trimLimits(timeline, 'x', edge, TEN_SECONDS)
      const trimTo = (ticks: number) => trimItem(timeline, 'x', edge, ticks, TEN_SECONDS).project
      for (const limit of [fromTicks, toTicks]) {
        // An edge that nothing bounds has no finite limit to trim to. The checks after the loop
        // still hold for it, since a trim to infinity must throw as well.
        if (!Number.isFinite(limit)) continue
        const [trimmed] = parseComposition(trimTo(limit)).timeline.layers[0]!.clips
        expect(trimmed!.durationTicks).toBeGreaterThanOrEqual(frame)
        if (trimmed!.kind !== 'text') expect(trimmed!.contentInTicks).toBeGreaterThanOrEqual(0)
      }
      // One frame past either limit must be refused, which shows that the limits are not too
      // narrow by a frame or more.
      expect(() => trimTo(fromTicks - frame)).toThrow()
      expect(() => trimTo(toTicks + frame)).toThrow()
    }
  }
})

test('a video between two frames is cut and trimmed by whole frames', () => {
  const frame = 1 / 30
  const timeline = project({
    main: [image('i', 0, 100.5 * frame), video('v', 100.5 * frame, 100 * frame)],
  })
  // Leaves out the image, which is only there to make the video start half a frame off the grid.
  const framesOf = ({ project: edited }: EditResult) =>
    edited.timeline.layers[0]!.clips.slice(1).map((clip) => clip.durationTicks! / seconds(frame))
  // The video starts at frame 100.5, so a cut at 150 lies 49.5 frames into it and is rounded to
  // 50.
  expect(framesOf(splitItem(timeline, 'v', seconds(150 * frame), 'w'))).toEqual([50, 50])
  // A cut at 99.5 frames would round to the very end, so it is held one frame before it.
  expect(framesOf(splitItem(timeline, 'v', seconds(200 * frame), 'w'))).toEqual([99, 1])
  // The same 49.5 frames come out as 49 here: a trim rounds down where the cut above went up.
  expect(framesOf(trimItem(timeline, 'v', 'end', seconds(150 * frame), TEN_SECONDS))).toEqual([49])
})

test('a new speed keeps the part of the source and the place on the row', () => {
  const timeline = project({
    main: [video('a', 0, 4), video('b', 4, 2)],
    top: [audio('s', 3.27, 2)],
  })
  const third = setItemSpeed(timeline, 'a', 3).project
  expect(layoutOf(third).main).toBe('a 0–1.333, b 1.333–3.333')
  // Four seconds at speed 1000 are far less than a frame, so the clip is held at one frame, and b
  // follows right after it.
  expect(layoutOf(setItemSpeed(timeline, 'a', 1000).project).main).toBe('a 0–0.033, b 0.033–2.033')
  // A sound off the main row keeps its start between two frames and only becomes half as long.
  expect(layoutOf(setItemSpeed(timeline, 's', 2).project).top).toBe('s 3.27–4.27')
  expect(() => setItemSpeed(timeline, 'a', 0)).toThrow('Speed must be positive')
})

test('at a new speed a clip begins the same words', () => {
  const words = [0.02, 1, 1.8, 2.02].map((start) => ({
    text: `${start}`,
    startTicks: seconds(start),
    endTicks: seconds(start + 0.1),
  }))
  const framesOf = (clip: VideoClip) => {
    const timeline = { ...project({ main: [clip] }), captions: captions({ film: words }) }
    return clipOf(setItemSpeed(timeline, 'a', 2.9).project, 'a').durationTicks / seconds(1 / 30)
  }
  // The nearest whole frame would take in the fourth.
  expect(framesOf(video('a', 0, 2))).toBe(21)
  // Two seconds at speed 2.9 make 20.7 frames. Rounded to 21 they would play 2.03 s of the source
  // and reach the word at 2.02 s, so a captioned clip gets 20; without captions nothing speaks
  // against 21.
  expect(framesOf(video('a', 0, 2, { captioned: {} }))).toBe(20)
})

test('a move keeps a transition only while the same clips meet', () => {
  const timeline = project({
    main: [video('m', 0, 1)],
    top: [image('a', 2, 2, { transitionOut: crossFade(0.5) }), image('b', 4, 2)],
  })
  const toMain = moveItemToRow(timeline, 'a', { kind: 'layer', layerId: 'main' }, seconds(1))
  expect(layoutOf(toMain.project)).toEqual({ main: 'm 0–1, a 1–3', top: 'b 4–6' })
  expect(toMain.dropped).toMatchObject([{ clipId: 'a', reason: 'separated' }])
  // On its own row a goes to 0–2 while b stays at 4, and this gap separates them just as another
  // row does.
  const along = moveItemToRow(timeline, 'a', { kind: 'layer', layerId: 'top' }, seconds(0))
  expect(along.dropped).toMatchObject([{ clipId: 'a', reason: 'separated' }])
  const started = moveItemStart(timeline, 'b', seconds(5))
  expect(layoutOf(started.project).top).toBe('a 2–4, b 5–7')
  expect(started.dropped.length).toBe(1)
})

test.each([-2, 2])('neighbours that move by %d s one after another keep theirs', (offset) => {
  const timeline = project({
    top: [text('t', 4, 4, { transitionOut: crossFade(1) }), text('u', 8, 4)],
  })
  const moveBy = (id: string, start: number) => (from: Composition) =>
    moveItemStart(from, id, seconds(start + offset))
  // One move alone costs the transition, as the end of this test shows, but the two composed must
  // keep it, whichever goes first.
  for (const order of [
    [moveBy('t', 4), moveBy('u', 8)],
    [moveBy('u', 8), moveBy('t', 4)],
  ]) {
    const together = composeEdits(order)(timeline)
    expect(together.dropped).toEqual([])
    expect(clipOf(together.project, 't').transitionOut).toEqual(crossFade(1))
  }
  const apart = composeEdits([moveBy('t', 4)])(timeline)
  expect(apart.dropped).toHaveLength(1)
  expect(clipOf(apart.project, 't').transitionOut).toBeUndefined()
})

test('an item in a group moves to a time of the timeline', () => {
  const timeline = project({ top: [group('g', 2, [text('x', 1, 1)])] })
  const { project: moved } = moveItemStart(timeline, 'x', seconds(5))
  // The outer start counts from the beginning of the timeline and the inner one from the group at
  // 2 s, hence 5 and 3.
  expect(findItemForEdit(moved, 'x')).toMatchObject({
    startTicks: seconds(5),
    item: { startTicks: seconds(3) },
  })
})

describe('transitions', () => {
  const timeline = project({
    main: [image('a', 0, 4), image('b', 4, 2, { transitionOut: crossFade(1) }), image('c', 6, 4)],
  })

  test('take the room that the clips leave, the next transition included', () => {
    const edited = setTransition(timeline, 'a', crossFade(1, 2))
    // b lasts 2 s and needs one of them for its own transition, so of the two seconds asked for
    // only one is granted.
    expect(clipOf(edited, 'a').transitionOut).toMatchObject(crossFade(1, 1))
    expect(parseComposition(edited).timeline.layers[0]!.clips.length).toBe(3)
  })

  // c is the last clip of its row, so there is nothing after it to fade into.
  test.each([
    ['c', 'Clip c meets no visual clip to transition into'],
    ['z', 'Missing clip z'],
  ])('%s has none', (id, message) => {
    expect(() => setTransition(timeline, id, crossFade(1))).toThrow(message)
  })

  test('are removed once', () => {
    const without = removeClipTransition(timeline, 'b')
    expect(clipOf(without, 'b').transitionOut).toBeUndefined()
    expect(() => removeClipTransition(without, 'b')).toThrow('Clip b has no transition')
  })
})

test('whatever is cut, trimmed and moved, the project stays valid and the main row gapless', () => {
  const next = randomFrom(11)
  for (let round = 0; round < 30; round += 1) {
    let current = project({
      main: [
        video('a', 0, 4),
        image('b', 4, 3, { transitionOut: crossFade(0.5) }),
        video('c', 7, 3),
      ],
      top: [text('t', 1, 2), image('i', 3, 2)],
    })
    for (let step = 0; step < 12; step += 1) {
      const rows = current.timeline.layers
      const items = rows.flatMap(({ clips }) => clips)
      const item = items[next(items.length)]!
      // Tenths of a second are three whole frames each, so the times are on the grid, and many lie
      // past the end of the project to provoke refusals.
      const at = (next(240) * seconds(1)) / 10
      // These are functions so that each step runs one edit only and draws just the random numbers
      // which that edit uses.
      const edits: (() => EditResult)[] = [
        () => splitItem(current, item.id, at, `s${round}-${step}`),
        () => trimItem(current, item.id, next(2) ? 'start' : 'end', at, TEN_SECONDS),
        () => setItemSpeed(current, item.id, [0.5, 1, 2][next(3)]!),
        () =>
          moveItemToRow(
            current,
            item.id,
            { kind: 'layer', layerId: rows[next(rows.length)]!.id },
            at,
          ),
      ]
      try {
        // Assigned only when both the edit and the parsing succeed, so after a refusal the next
        // step goes on from the last good project.
        current = parseComposition(edits[next(edits.length)]!().project)
      } catch (error) {
        // Only these refusals are expected. An error from parseComposition lands here too and
        // fails the test unless it reads like one of them.
        expect(String(error)).toMatch(/Split must|Trim must|no playback speed|does not take/)
      }
      const main = current.timeline.layers.find(({ id }) => id === 'main')!.clips
      let end = 0
      for (const { startTicks, durationTicks = 0 } of main) {
        // Each clip must start exactly where the one before it ends, and the first at 0, which
        // rules out gaps and overlaps alike.
        expect(startTicks).toBe(end)
        end += durationTicks
      }
    }
  }
})
