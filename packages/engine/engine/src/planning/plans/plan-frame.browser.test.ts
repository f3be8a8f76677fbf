/*
 * Plans single frames of small projects and compares the plans with numbers worked out by hand.
 * planAt takes seconds and measures every text as 100 by 20, and namesOf reduces a plan to its
 * drawing order. The expected numbers rest on the made-up media: the film has 120 frames at 30 a
 * second, and the GIF has 10 frames at 10 a second, the rate of the Lottie animation as well. A
 * crossFade of 0.5 reaches half a second to both sides of the cut, so one at 1 s runs from 0.5 s
 * to 1.5 s.
 */
import type { Composition, KeyframeTrack, VideoClip, VisualClip } from '@kavrix/editor-document'
import {
  audio,
  captions,
  crossFade,
  group,
  image,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '@kavrix/editor-document/testing'
import { describe, expect, test, vi } from 'vitest'

import { MADE_UP_MEDIA } from '../testing/made-up-media.ts'
import { checkProjectMedia } from './check-project-media.ts'
import type { FramePlan, PlannedClip } from './frame-plan.ts'
import { createFramePlanner } from './frame-planner.ts'
import { planFrame } from './plan-frame.ts'

const planAt = (planned: Composition, time: number, screenScale = 1): FramePlan =>
  planFrame(planned, MADE_UP_MEDIA, seconds(time), () => ({ width: 100, height: 20 }), screenScale)

const firstClipOf = ({ items }: FramePlan) => items[0] as PlannedClip

/**
 * Expects clips to have a source, since their name is its key; a transition is named after its two
 * sides.
 */
const namesOf = ({ items }: FramePlan): string[] =>
  items.map((item) => {
    if (item.kind === 'transition') return `${item.from.id}>${item.to.id}`
    return item.kind === 'clip' ? item.source!.key : item.kind
  })

const ramp = (from: number, to: number): KeyframeTrack => [
  { atTicks: 0, value: from, easing: 'linear' },
  { atTicks: seconds(2), value: to, easing: 'linear' },
]

describe('the frame of a video', () => {
  // The clip starts at 1 s. Trimmed by 1 s, it shows content 1.5 s at 1.5 s, which is frame 45. At
  // 7 s it is 6 s in, past the film's end, and stays on frame 119. At 6 s it is 5 s in: repeating
  // gives 150 - 120 = 30 in the second pass, and ping_pong has come back 1 s from the end, to
  // frame 90.
  test.for<[string, Partial<VideoClip>, number, object | undefined]>([
    ['trimmed', { contentInTicks: seconds(1) }, 1.5, { sourceFrameNumber: 45 }],
    ['faster', { speed: 2 }, 2, { sourceFrameNumber: 60 }],
    ['held at its end', {}, 7, { sourceFrameNumber: 119, loop: undefined }],
    ['repeated', { wrap: 'repeat' }, 6, { sourceFrameNumber: 30, loop: { repetition: 1 } }],
    ['on its way back', { wrap: 'ping_pong' }, 6, { sourceFrameNumber: 90, loop: undefined }],
    [
      'frozen',
      { video: { assetId: 'film', freezeTicks: seconds(2) } },
      1,
      { sourceFrameNumber: 60 },
    ],
    ['run out', { wrap: 'empty' }, 6, undefined],
  ])('%s', ([, fields, time, demand]) => {
    const { demands, missing } = planAt(project({ main: [video('a', 1, 8, fields)] }), time)
    // Array lengths must match as well, so the empty list asserts that nothing is demanded.
    expect(demands).toMatchObject(demand ? [demand] : [])
    expect(missing).toEqual([])
  })

  test('is refused off the frame grid', () => {
    const at = (clip: VideoClip) => () => planAt(project({ main: [clip] }), 0.5)
    // A second has 705600000 ticks and a frame 23520000, so 0.05 s is 35280000 ticks, or one and a
    // half frames.
    expect(at(video('a', 0, 1, { contentInTicks: seconds(0.05) }))).toThrow(
      /contentIn = 35280000 ticks \(1.500 frames\)/,
    )
    // The start has to lie on the grid at other speeds too, but a contentIn of 7 ticks passes at a
    // speed of 2.
    expect(at(video('a', 0.05, 1, { speed: 2 }))).toThrow(/start = 35280000 ticks/)
    expect(at(video('a', 0, 1, { speed: 2, contentInTicks: 7 }))).not.toThrow()
  })

  test('is wanted as large as each placement shows it, or whole and steady under an effect', () => {
    const transform = { x: 0, y: 0, width: 480, height: 270 }
    const cell = { transform: { ...transform, width: 240, height: 135 } }
    // A zoom of 2 shows the middle half of the source, hence the window from 0.25 to 0.75. It also
    // draws the 480 wide clip as if it were 960 wide. The cell is 240 wide and not zoomed, a
    // quarter of that, so its scale is 0.25 / 4 = 0.0625.
    const clip = video('a', 0, 1, { transform, zoom: { factor: 2 }, layout: { cells: [cell] } })
    expect(planAt(project({ main: [clip] }), 0, 0.25).demands).toMatchObject([
      {
        scale: 0.25,
        window: { x: 0.25, y: 0.25, width: 0.5, height: 0.5 },
        cells: [{ scale: 0.0625, window: undefined }],
      },
    ])
    // A clip blurred behind itself is wanted whole and at the render scale of the plan, whatever
    // its box or zoom.
    const blurred = { ...clip, backdrop: { kind: 'blurredSelf' as const, radius: 9 } }
    const plan = planAt(project({ main: [blurred] }), 0, 0.25)
    expect(plan.demands).toMatchObject([{ scale: 1024 / 1920, window: undefined }])
    expect([...plan.shaders.effects.keys()]).toEqual(['background_blur'])
  })
})

test('media that are not open are listed, and their items stay without a source', () => {
  const plan = planAt(
    project({
      main: [video('a', 0, 1, { video: { assetId: 'picture' } })],
      top: [image('b', 0, 1, { lut: { assetId: 'gone', intensity: 1 } })],
    }),
    0,
  )
  expect(plan.demands.map(({ key }) => key)).toEqual(['b'])
  expect(plan.missing).toEqual([
    { assetId: 'picture', itemId: 'a' },
    { assetId: 'gone', itemId: 'b' },
  ])
})

test('a keyframed width mirrors the clip below zero, whatever its flag says', () => {
  const transform = { x: 0, y: 0, width: 10, height: 10, reflectX: true, reflectY: true }
  // The width runs from 100 to -100 in 2 s. At 0.5 s it is 50, which clears the stored reflectX;
  // at 1.5 s it is -50, which becomes 50 with reflectX set. The height has no keyframes, so
  // reflectY stays.
  const clip = image('a', 0, 2, { transform, animation: { 'transform.width': ramp(100, -100) } })
  const at = (time: number) => firstClipOf(planAt(project({ main: [clip] }), time)).placements[0]!
  expect(at(0.5).transform).toMatchObject({ width: 50, reflectX: false, reflectY: true })
  expect(at(1.5).transform).toMatchObject({ width: 50, reflectX: true })
})

test('an intrinsic text is measured when its box is read, also in a transition', () => {
  const title = text('a', 0, 1, {
    sizing: { mode: 'intrinsic', anchorX: 0, anchorY: 0 },
    transform: { x: 10, y: 10, width: 2, height: 1, rotation: Math.PI / 2 },
    transitionOut: crossFade(0.5),
  })
  const measure = vi.fn(() => ({ width: 100, height: 20 }))
  const rows = { main: [title, text('b', 1, 1)] }
  const [item] = planFrame(project(rows), MADE_UP_MEDIA, seconds(0.8), measure).items
  // Planning alone must not measure; the read of the placement below is what triggers it.
  expect(measure).not.toHaveBeenCalled()
  const box = item?.kind === 'transition' ? item.from.placements[0]!.transform : undefined
  // The stored width and height act as scales, so 100 by 20 becomes 200 by 20. The anchored corner
  // lies at (-100, -10) from the center, or (10, -100) after the quarter turn. With the center at
  // (0, 110) that corner is back at (10, 10).
  expect(box).toMatchObject({
    x: expect.closeTo(0),
    y: expect.closeTo(110),
    width: 200,
    height: 20,
  })
})

test('a group shifts the time of its children, and is dropped when none shows', () => {
  const child = video('child', 2, 1)
  // The group's own time is 1.5 s at 5.5 s, before its child starts at 2 s. At 6.5 s it is 2.5 s,
  // half a second into the child, which is frame 15.
  const rows = { main: [group('g', 5, [child], { contentInTicks: seconds(1) })] }
  expect(planAt(project(rows), 5.5).items).toEqual([])
  expect(planAt(project(rows), 6.5).demands).toMatchObject([
    { key: 'child', sourceFrameNumber: 15 },
  ])
})

test('effects follow their windows and keyframes, and their overlays loop', () => {
  const effect = {
    shader: { type: 'blur' as const, strength: 1 },
    animation: { strength: ramp(0, 10) },
    overlay: { assetId: 'film', blend: 'screen' as const, fit: 'loop' as const },
  }
  const effects = [{ effect, fromTicks: seconds(1), toTicks: seconds(6) }]
  const at = (time: number) =>
    firstClipOf(planAt(project({ main: [image('a', 0, 8, { effects })] }), time))
  // The slider's keyframes count from the start of the content and not of the window: at 1 s the
  // ramp from 0 to 10 over 2 s is halfway, at 5. The window's first tick is part of it.
  expect(at(1)).toMatchObject({ effects: [{ sliders: { strength: 5 } }], padding: 10 })
  // The overlay began with the window at 1 s, so it is 4.5 s in. The film lasts 4 s, which leaves
  // 0.5 s of the second pass, or frame 15.
  expect(at(5.5).overlays).toMatchObject([
    { source: { key: 'a:effect-overlay:0', sourceFrameNumber: 15, loop: { repetition: 1 } } },
  ])
  // The end of a window is exclusive, for the effect as for its overlay.
  expect(at(6)).toMatchObject({ effects: [], overlays: [] })
})

describe('transitions', () => {
  const layout = { cells: [{ transform: { x: 0, y: 0, width: 9, height: 9 } }] }
  const main = [
    video('a', 0, 1, { transitionOut: crossFade(0.5), layout }),
    video('b', 1, 1, { transitionOut: crossFade(0.5) }),
    video('c', 2, 1),
  ]

  test('show both clips beyond their ends, and cells only within them', () => {
    // The window began at 0.5 s and lasts 1 s, so 0.6 s is a progress of 0.1. Clip b is shown
    // already although it starts at 1 s.
    const [early] = planAt(project({ main }), 0.6).items
    expect(early).toMatchObject({
      progress: expect.closeTo(0.1),
      from: { placements: [{ view: 0 }] },
      to: { source: { key: 'b' } },
      cells: [{ id: 'a', placements: [{ view: 1 }] }],
    })
    // Clip a ended at 1 s, so its cell is gone while its picture stays. Clip b is within its time
    // but has no cells.
    expect(planAt(project({ main }), 1.2).items).toMatchObject([
      { from: { source: { key: 'a' } }, cells: [{ id: 'b', placements: [] }] },
    ])
  })

  const played = { contentInTicks: seconds(1), wrap: 'clamp' as const }
  const gif = { ...image('', 0, 1), ...played, kind: 'gif' as const, gif: { assetId: 'gif' } }
  const lottie = { ...gif, kind: 'lottie' as const, lottie: { assetId: 'lottie' } }
  const inverted = {
    shader: { type: 'invert_colors' as const, amount: 1 },
    overlay: { assetId: 'film', blend: 'screen' as const, fit: 'loop' as const },
  }
  const effects = [{ effect: inverted, fromTicks: seconds(1), toTicks: seconds(2) }]

  // The three frames are those at 0.7 s, 1.5 s and 2.3 s for a clip that lies from 1 s to 2 s. The
  // last one shown is a timeline frame before the end: 29/30 s in at a speed of 2 is 58 film
  // frames after frame 30, which makes 88 and not 89.
  test.for<[string, VisualClip, number[]]>([
    ['a shot in the middle of its file', video('', 0, 1, played), [30, 45, 59]],
    ['a faster one', video('', 0, 1, { ...played, speed: 2 }), [30, 60, 88]],
    ['one under an effect', video('', 0, 1, { ...played, effects }), [30, 45, 59]],
    ['a part of a GIF', { ...gif, contentInTicks: seconds(0.2), speed: 0.5 }, [2, 4, 6]],
    ['a GIF that repeats', { ...gif, wrap: 'repeat' }, [0, 5, 9]],
    ['a part of an animation', { ...lottie, contentInTicks: seconds(0.2), speed: 0.5 }, [2, 4, 6]],
  ])('hold the first and last frame of %s outside it', ([, clip, frames]) => {
    const before = image('before', 0, 1, { transitionOut: crossFade(0.5) })
    // With a transition on either side, the clip is the incoming one first and the outgoing one
    // from 1.5 s on.
    const side = { ...clip, id: 'side', startTicks: seconds(1), transitionOut: crossFade(0.5) }
    const planned = project({ main: [before, side, image('after', 2, 1)] })
    const shown = [0.7, 1.5, 2.3].map((time) => {
      const [item] = planAt(planned, time).items
      if (item?.kind !== 'transition') throw new Error('No transition')
      return item.from.id === 'side' ? item.from : item.to
    })
    const frameOf = ({ source }: PlannedClip) => {
      // Lottie frames may be fractions, so they are rounded down to compare with the whole frames
      // of the other kinds.
      if (source?.kind === 'lottie') return Math.floor(Number(source.frame))
      return source && 'sourceFrameNumber' in source && source.sourceFrameNumber
    }
    expect(shown.map(frameOf)).toEqual(frames)
    // The effect's window covers just the clip's own content, so it stays active outside the clip
    // only if the held time decides.
    for (const { effects: active } of shown) expect(active).toHaveLength(clip.effects?.length ?? 0)
    const overlays = shown.flatMap((side) => side.overlays.map(frameOf))
    expect(overlays).toEqual(clip.effects ? [0, 15, 29] : [])
  })

  test('hand over to the next one where their windows meet', () => {
    // At 1.5 s one window ends and the next begins. An exclusive end leaves just the later
    // transition, so b is not drawn twice.
    expect(namesOf(planAt(project({ main }), 1.5))).toEqual(['b>c'])
  })

  test.for([
    ['layer', ['a>b', 'a:transition-overlay', 'adjustment', 'captions', 'above']],
    ['top', ['a>b', 'adjustment', 'captions', 'above', 'a:transition-overlay']],
  ] as const)('place a "%s" overlay among rows and captions', ([placement, names]) => {
    const overlay = { kind: 'lottie' as const, assetId: 'lottie', placement }
    const first = video('a', 0, 1, { transitionOut: { ...crossFade(0.5), overlay }, captioned: {} })
    const rows = { main: [first, video('b', 1, 1)], effects: [rowEffect('e', 0, 2)] }
    const planned = project(rows, { captions: captions() })
    planned.timeline.layersAboveCaptions = [{ id: 'top', clips: [image('above', 0, 2)] }]
    const plan = planAt(planned, 0.75)
    expect(namesOf(plan)).toEqual(names)
    // The overlay starts with the window at 0.5 s, so at 0.75 s it is 0.25 s in, or 2.5 frames at
    // 10 a second.
    expect(plan.demands.find(({ kind }) => kind === 'lottie')).toMatchObject({ frame: 2.5 })
  })
})

test('backdrops loop from the start of their scene, and captions may outlast their clip', () => {
  const backdrop = { kind: 'media' as const, assetId: 'gif' }
  const clip = video('a', 0.5, 2, { backdrop, captioned: { toTicks: seconds(3) } })
  const planned = project({ main: [clip] }, { captions: captions() })
  planned.timeline.backdrop = backdrop
  // The project's backdrop counts from 0 and is at GIF frame 17, which loops to 7. The clip's
  // counts from its start at 0.5 s and is at frame 12, which loops to 2.
  expect(planAt(planned, 1.75).backdrops).toMatchObject([
    { source: { key: 'backdrop:project', sourceFrameNumber: 7 } },
    { source: { key: 'backdrop:a', sourceFrameNumber: 2 } },
  ])
  // The clip ends at 2.5 s, but its captions run to content 3 s, which is 3.5 s on the timeline,
  // exclusive.
  expect(namesOf(planAt(planned, 3))).toEqual(['captions'])
  expect(planAt(planned, 3.5).items).toEqual([])
})

test('the planner finds the times at which sources start, on the frame grid', () => {
  const effect = { shader: { type: 'noise' as const, intensity: 1 } }
  const effects = [{ effect, fromTicks: seconds(0.51), toTicks: seconds(1) }]
  const main = [image('a', 0, 3, { effects, transitionOut: crossFade(1) }), video('b', 3, 2)]
  const planner = createFramePlanner(project({ main }), MADE_UP_MEDIA)
  const frameOf = (plan?: FramePlan) => plan && plan.timeTicks / seconds(1 / 30)
  const starts = [0, 1, 2, 3].map((time) => frameOf(planner.nextStart(seconds(time))))
  // The effect opens at 0.51 s, or 15.3 frames, which is rounded up to frame 16. Frame 60 is where
  // the transition around 3 s begins and frame 90 where the video itself does.
  expect(starts).toEqual([16, 60, 90, undefined])
  const videos = [0, 3, 149 / 30].map((time) =>
    frameOf(planner.nextFrame(seconds(time), ({ kind }) => kind === 'video')),
  )
  // The video is wanted from frame 60, as the transition shows it early. The search begins after
  // the given time: frame 90 leads to 91, and the last frame, 149, to nothing.
  expect(videos).toEqual([60, 91, undefined])
  const [first, later] = [planner.at(0), planner.at(seconds(2))]
  planner.forget(seconds(1))
  // Forgetting up to 1 s makes the plan at 0 s anew, while the one at 2 s is still the same
  // object.
  expect([planner.at(0) === first, planner.at(seconds(2)) === later]).toEqual([false, true])
})

test('the media check names every use of what cannot be drawn', () => {
  const sound = { assetId: 'gone', offsetTicks: 0 }
  const planned = project({
    main: [
      video('a', 0, 1, { video: { assetId: 'gif' }, transitionOut: { ...crossFade(0.1), sound } }),
      group('g', 1, [audio('b', 0, 1, { audio: { assetId: 'gone' } })], { hidden: true }),
    ],
  })
  planned.timeline.backdrop = { kind: 'media', assetId: 'gone' }
  const issues = checkProjectMedia(planned, MADE_UP_MEDIA, new Map([['gone', 'lost']]))
  // Items in a hidden group are checked too, and an asset of the wrong kind is reported along with
  // the absent ones.
  expect(issues.map(({ itemId, use, reason }) => `${itemId} ${use}: ${reason}`)).toEqual([
    'project backdrop: lost',
    'a transition-sound: lost',
    'a picture: gif media on a video clip',
    'b audio: lost',
  ])
  // Without a map of reasons, the absent asset throws instead of being listed.
  expect(() => checkProjectMedia(planned, MADE_UP_MEDIA)).toThrow('Missing asset gone')
})
