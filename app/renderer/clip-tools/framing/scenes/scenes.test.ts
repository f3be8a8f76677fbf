import { describe, expect, it } from 'vitest'

import {
  areaOf,
  overlapArea,
  cellShots,
  cropAspectOf,
  LAYOUT_TEMPLATES_BY_WEIGHT,
} from '../../layouts/geometry/index.ts'
import { detectedFacesOf, type FaceBox, type FaceFrame } from '../faces/index.ts'
import { detectionsOf, faceAt, framesOf, swaying } from '../testing/test-faces.ts'
import { type ContentType, contentTypeFraming } from './content-type-framing.ts'
import { facesPerScene } from './faces-per-scene.ts'
import { regionsForScene } from './regions-for-scene.ts'
import type { SceneSubject } from './scene-framing.ts'

const WIDE = 16 / 9
const HOST = faceAt(0.45, 0.4, 0.32)
const PAIR = [faceAt(0.28, 0.4, 0.25), faceAt(0.72, 0.4, 0.25)]
const CORNER_CAMERA = { x: 0.75, y: 0.72, width: 0.24, height: 0.24 }
const PLAYER = { ...faceAt(0.87, 0.84, 0.1), overlay: CORNER_CAMERA }

const alive = (seconds: number, facesAt: (time: number) => FaceBox[]) =>
  framesOf(seconds, (time) => facesAt(time).map((face, slot) => swaying(face, time, 3 + slot)))

describe('the scene builder', () => {
  const build = (frames: FaceFrame[], cuts: number[] = [], type?: ContentType) =>
    contentTypeFraming(type).buildSceneSegments(frames, cuts, 10)
  const summaryOf = (...given: Parameters<typeof build>) =>
    build(...given)
      .map(({ start, end, kind, faces }) => `${start}-${end} ${kind} ${faces.length}`)
      .join(', ')

  it.each<[string, (time: number) => FaceBox[], number[], string]>([
    ['nobody', () => [], [4], '0-10 content 0'],
    ['the same person across a cut', () => [HOST], [4], '0-10 camera 1'],
    ['a cut to two people', (t) => (t < 4 ? [HOST] : PAIR), [4], '0-4 camera 1, 4-10 people 2'],
    ['a face lost for one frame', (t) => (t === 5 ? [] : [HOST]), [], '0-10 camera 1'],
    [
      'a person who leaves',
      (t) => (t < 5 ? [HOST] : []),
      [],
      '0-4.875 camera 1, 4.875-10 content 0',
    ],
    ['a walk across the picture', (t) => [{ ...HOST, x: t / 15 }], [], '0-10 content 0'],
    [
      'a glimpse of two people',
      (t) => (t >= 4 && t < 5.5 ? PAIR : [HOST]),
      [4, 5.5],
      '0-4 camera 1, 4-5.5 content 0, 5.5-10 camera 1',
    ],
    ['three people', () => [0.2, 0.5, 0.8].map((x) => faceAt(x, 0.5, 0.2)), [], '0-10 content 0'],
    [
      'a corner camera beside a stranger',
      () => [PLAYER, faceAt(0.1, 0.1, 0.1)],
      [],
      '0-10 facecam 1',
    ],
  ])('reads %s', (_, facesAt, cuts, expected) => {
    expect(summaryOf(alive(10, facesAt), cuts)).toBe(expected)
  })

  it('covers a range without frames with one sure scene', () => {
    expect(build([], [3, 6])).toEqual([
      { start: 0, end: 10, kind: 'content', faces: [], isSure: true },
    ])
  })

  it('knows no corner cameras in a podcast', () => {
    const frames = alive(10, () => [PLAYER])
    expect(summaryOf(frames, [], 'YOUTUBE_VIDEO')).toBe('0-10 facecam 1')
    expect(summaryOf(frames, [], 'PODCAST')).toBe('0-10 content 0')
  })

  it('tells a game from a calm picture by thumbnails two seconds apart', () => {
    const isGameplay = (every: number, change: number) =>
      build(
        alive(10, () => [PLAYER]).map((frame) => ({
          ...frame,
          ...(frame.time % every === 0 && { thumbnail: Array(256).fill(frame.time * change) }),
        })),
      )[0]!.isGameplay
    expect([isGameplay(2, 5), isGameplay(2, 1), isGameplay(0.25, 50)]).toEqual([
      true,
      false,
      undefined,
    ])
  })

  it('frames a corner camera that returns as it did the first time', () => {
    const moved = { ...PLAYER, overlay: { ...CORNER_CAMERA, x: 0.7 } }
    const frames = alive(10, (time) => (time < 3 ? [PLAYER] : time < 6 ? [HOST] : [moved]))
    expect(build(frames, [3, 6]).map(({ overlay }) => overlay?.x)).toEqual([0.75, undefined, 0.75])
  })
})

describe('the scenes of a clip', () => {
  const three = [0.2, 0.5, 0.8].map((x) => faceAt(x, 0.5, 0.2))
  const detected = detectedFacesOf(detectionsOf([[HOST], PAIR, [], three, [PLAYER]]))
  const layoutsOf = (...starts: number[]) =>
    facesPerScene(
      starts.map((start) => ({ start, end: start + 8 })),
      detected,
    ).map(
      (scene) => `${scene.kind} ${contentTypeFraming().defaultLayoutFor(scene, undefined, WIDE)}`,
    )

  it('get the layout of whoever is seen for longest', () => {
    expect(layoutsOf(0, 8, 21, 31)).toEqual(['camera 2', 'people 5', 'content 10', 'people 14'])
  })

  it('are not empty beside a corner camera', () => {
    expect(layoutsOf(21, 41)).toEqual(['facecam 3', 'facecam 3'])
  })
})

it.each<[ContentType, Partial<SceneSubject>, string]>([
  ['STREAM', { overlay: { ...CORNER_CAMERA, width: 0.12 } }, '1'],
  ['STREAM', { isGameplay: false }, '1'],
  ['STREAM', { faces: [faceAt(0.85, 0.5, 0.2)] }, '1'],
  ['STREAM', {}, '3'],
  ['YOUTUBE_VIDEO', {}, '11'],
  ['PODCAST', {}, '10'],
])('lays a corner camera out by content type and shape %#', (type, fields, expected) => {
  const scene = { kind: 'facecam' as const, faces: [PLAYER], ...fields }
  expect(contentTypeFraming(type).defaultLayoutFor(scene, undefined, WIDE)).toBe(expected)
})

describe('the crops of a scene', () => {
  const SCENES: SceneSubject[] = [
    { kind: 'camera', faces: [] },
    { kind: 'camera', faces: [faceAt(0.93, 0.2, 0.35)] },
    { kind: 'people', faces: PAIR },
    { kind: 'people', faces: [0.1, 0.25, 0.4, 0.55, 0.7, 0.85].map((x) => faceAt(x, 0.5, 0.15)) },
    { kind: 'facecam', faces: [PLAYER], overlay: CORNER_CAMERA },
    { kind: 'content', faces: [] },
  ]
  const holds = (region: FaceBox, face: FaceBox) =>
    face.x >= region.x &&
    face.y >= region.y &&
    face.x + face.width <= region.x + region.width &&
    face.y + face.height <= region.y + region.height

  it.each([WIDE, 4 / 3, 2.39])('never stretch a source of aspect %f nor leave it', (aspect) => {
    for (const { id } of LAYOUT_TEMPLATES_BY_WEIGHT) {
      for (const scene of SCENES) {
        const { regions } = regionsForScene(id, scene, aspect)
        for (const shot of cellShots(id)) {
          const { x, y, width, height } = regions[shot.id]!
          expect(width / height, shot.id).toBeCloseTo(cropAspectOf(shot, aspect))
          expect(Math.min(x, y, 1 - x - width, 1 - y - height), shot.id).toBeGreaterThan(-1e-9)
        }
      }
    }
  })

  it.each<SceneSubject>([{ kind: 'camera', faces: [HOST] }, SCENES[2]!])(
    'halve no face of a $kind scene in any layout',
    (scene) => {
      const halving = LAYOUT_TEMPLATES_BY_WEIGHT.flatMap(({ id }) =>
        Object.entries(regionsForScene(id, scene, WIDE).regions),
      ).filter(([, region]) =>
        scene.faces.some((face) => Math.abs(overlapArea(region, face) / areaOf(face) - 0.5) < 0.4),
      )
      expect(halving.map(([cell]) => cell)).toEqual([])
    },
  )

  it.each<[string, SceneSubject, Record<string, FaceBox>]>([
    ['2', { kind: 'camera', faces: [PAIR[1]!] }, { '2_1': PAIR[1]! }],
    ['5', SCENES[2]!, { '5_1': PAIR[0]!, '5_2': PAIR[1]! }],
    ['3', SCENES[2]!, { '3_1': PAIR[0]!, '3_2': PAIR[1]! }],
    ['14', SCENES[2]!, { '14_2': PAIR[0]!, '14_3': PAIR[1]! }],
    ['11', SCENES[4]!, { '11_1': PLAYER, '11_2': PLAYER }],
  ])('show whole faces in layout %s', (layoutId, scene, expected) => {
    const { regions } = regionsForScene(layoutId, scene, WIDE)
    for (const [cell, face] of Object.entries(expected)) {
      expect(holds(regions[cell]!, face), cell).toBe(true)
    }
  })
})
