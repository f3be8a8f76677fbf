/*
 * Runs whole saved projects through the conversion and compares the resulting project, its items
 * and the issues reported. The cases cover documents without the essentials, repairs of the main
 * track, the choice of a clip to draw a caption, and the ownership of backdrops. Where a list of
 * issue codes is compared as a whole, one additional issue or a changed order fails the test even
 * if the items are right.
 */
import { describe, expect, test } from 'vitest'

import { convertStoredProject } from './convert-project.ts'
import {
  clip,
  convert,
  FRAME,
  image,
  mainRow,
  row,
  savedProject,
  ticks,
  video,
} from './testing/saved-projects.ts'

/**
 * A valid project without rows, from which the cases below spoil one field at a time.
 */
const sound = savedProject([])

test.each([
  [[], ''],
  [{ ...sound, display: { width: 0, height: 10 } }, 'display'],
  [{ ...sound, timeline: undefined }, 'timeline'],
  [{ ...sound, timeline: { fps: '30' } }, 'timeline.fps'],
  [{ ...sound, timeline: { fps: 1e12 } }, 'timeline.fps'],
])('a document without the essentials gives no project (%#)', (document, path) => {
  // toEqual ignores properties that are undefined, so this holds whether the project key is absent
  // or undefined.
  expect(convertStoredProject(document, [])).toEqual({
    mediaIds: [],
    issues: [expect.objectContaining({ code: 'invalid-stored-document', path })],
  })
})

test('bad rows and colours are replaced, and later paths count the rows that stay', () => {
  // The second row repeats the id 'a' and is dropped, so row 'b', saved at index 2, is reported at
  // layers[1].
  const layers = [row('a', []), row('a', []), row('b', [clip('shape', 's', [0, 0])])]
  const display = { width: 10, height: 10, backgroundColor: '#fff' }
  const known = {
    code: 'invalid-layer',
    path: 'timeline.layers[1]',
    message: 'Invalid or duplicate saved layer; layer omitted',
  } as const
  // The issue passed in keeps its path from the saved document and is expected once, ahead of
  // those found here. That is why layers[1] names two different rows in the list below.
  const { project, issues } = convertStoredProject({ ...savedProject(layers), display }, [known])
  expect(project?.display.backgroundColor).toBe('#000000')
  expect(issues.map(({ code, path }) => `${code} ${path}`)).toEqual([
    'invalid-layer timeline.layers[1]',
    'invalid-background-color display.backgroundColor',
    'sdk-only-shape timeline.layers[1].clips[0]',
  ])
})

test('a display is rounded to whole pixels', () => {
  const display = { width: 607.5, height: 0.4, backgroundColor: '#000000' }
  const { project } = convertStoredProject({ ...savedProject([]), display }, [])
  // 607.5 rounds up to 608, while 0.4 would round to 0 and is expected as 1 instead.
  expect(project?.display).toMatchObject({ width: 608, height: 1 })
})

const words = [{ text: 'Hello', start: 0, end: 400 }]
/**
 * Without a videoClipId the caption names no clip, and its owner has to be found from the rows.
 */
const caption = (id: string, span: number[], videoClipId?: string) =>
  clip('CaptionClip', id, span, {
    subtitles: words,
    style: { fontFamily: 'Inter' },
    data: videoClipId ? { videoClipId } : {},
  })

describe('the main track', () => {
  test('a late start and a gap of a frame are filled by the clips beside them', () => {
    const blur = { effects: [{ id: 'e', effectId: 'builtin-blur' }] }
    const { items, codes, project } = convert([
      mainRow([image('a', [FRAME / 2, 1], blur), video('b', [1 + FRAME, 2])]),
    ])
    expect(codes).toEqual(['main-track-start-extended', 'main-track-gap-closed'])
    expect(project.timeline.mainLayerId).toBe('main')
    // The image grows by half a frame at the front and half at the back. Its content therefore
    // starts half a frame before 0 and ends at -FRAME / 2 + 1 + FRAME = 1 + FRAME / 2, and the
    // effect has to cover that whole range.
    expect(items.a).toMatchObject({
      startTicks: 0,
      durationTicks: ticks(1 + FRAME),
      contentInTicks: -ticks(FRAME / 2),
      effects: [{ fromTicks: -ticks(FRAME / 2), toTicks: ticks(1 + FRAME / 2) }],
    })
  })

  test('a hole closes with all that the later clips own, while other rows stay', () => {
    // The cover lies across the cut between b and c, so it has to move with them although it ends
    // up in a row of its own.
    const cover = image('cover', [4.5, 5.5], { data: { isTransitionClip: true } })
    const { items, codes, rows } = convert([
      mainRow([video('c', [5, 7]), video('a', [0, 2]), video('b', [4, 5]), cover]),
      row('other', [image('logo', [4, 5])]),
      row('captions', [caption('said', [5, 7])], { data: { captionLayer: true } }),
    ])
    expect(codes).toEqual(['gapped-source-main-track'])
    // The main row was saved as c, a, b and comes back in order of time.
    expect(rows).toMatchObject({ main: ['a', 'b', 'c'], 'main:above-captions': ['cover'] })
    // The hole from 2 to 4 closes by 2 seconds: b moves from 4 to 2, c from 5 to 3 and the cover
    // from 4.5 to 2.5. The logo in the other row stays at 4.
    expect(['b', 'c', 'cover', 'logo'].map((id) => items[id]!.startTicks)).toEqual(
      [2, 3, 2.5, 4].map(ticks),
    )
    // The caption was saved at 5 to 7, the old place of c, and still belongs to c after the move.
    expect(items.c).toHaveProperty('captioned', {})
  })

  // In the first case b overlaps a by a second. In the second the shape cannot be imported, which
  // leaves the second from 2 to 3 empty.
  test.each([
    [[video('b', [1, 3])], ['overlapping-main-track']],
    [
      [clip('shape', 's', [2, 3]), video('b', [3, 4])],
      ['sdk-only-shape', 'main-track-role-unresolved'],
    ],
  ])(
    'a row that cannot be mended keeps its times and loses role and backdrops (%#)',
    (later, found) => {
      const first = video('a', [0, 2], {
        data: { sceneBackground: { kind: 'color', color: 'red' } },
      })
      const { project, codes, items } = convert([mainRow([first, ...later])])
      expect(codes).toEqual([...found, 'scene-backdrop-off-main-track'])
      expect(project.timeline.mainLayerId).toBeUndefined()
      // The last clip of each case is b, so this compares its start with the saved one: 1 in the
      // first case and 3 in the second.
      expect(items.b?.startTicks).toBe(ticks(later.at(-1)!.startTime as number))
    },
  )

  // The layout link is what marks the row 'real' as the replacement; the row has no other sign of
  // being the main one.
  test('an empty main row gives way to the one row that owns layouts', () => {
    const layoutLink = { groupId: 'g', cellId: 'top', isMain: true }
    const { project, codes } = convert([
      mainRow([]),
      row('real', [video('a', [0, 1], { data: { layoutLink } })]),
    ])
    expect([project.timeline.mainLayerId, codes]).toEqual(['real', ['empty-main-row-replaced']])
  })
})

// The two videos meet at 2 seconds. A caption 0.005 before the cut goes to the later video, but
// one 0.02 before it stays with the earlier. At 4.5 both videos are over, so no clip draws it.
test.each([
  [1.995, 'b', 'caption-owner-rerouted'],
  [1.98, 'a', 'caption-owner-rerouted'],
  [4.5, undefined, 'voice-over-caption-uncovered'],
])('a voice-over caption at %s s is drawn by %s', (start, owner, code) => {
  const { items, codes } = convert([
    mainRow([video('a', [0, 2]), video('b', [2, 4])]),
    row('voice', [clip('audio', 'voice', [0, 6])]),
    row('captions', [caption('said', [start, start + 1], 'voice')]),
  ])
  expect(codes).toEqual([code])
  // Looks through all the items, so an owner of undefined also proves that no item was given
  // captions.
  expect(Object.values(items).find((item) => 'captioned' in item)?.id).toBe(owner)
})

test('a project that ends before its saved clips did says so', () => {
  // The second clip runs to 3 seconds but adds nothing to the imported extent, which ends with the
  // image at 1.
  const { issues } = convert([row('a', [image('a', [0, 1]), clip('ColorClip', 'b', [0, 3])])])
  expect(issues.at(-1)).toMatchObject({
    code: 'duration-mismatch',
    message: 'Imported visible extent 1 differs from measured source extent 3',
  })
})

test('backdrops become paints and media, each address once, and take their companions along', () => {
  // The upper-case ending and the query are deliberate: the address still has to be requested as a
  // video, although the backdrops call it an image.
  const url = 'https://media.test/loop.WEBM?v=2'
  const backed = (id: string, at: number, sceneBackground: object) =>
    image(id, [at, at + 1], { data: { sceneBackground } })
  const motion = clip('CustomLottieClip', 'motion', [0, 1], {
    dataUrl: `data:application/json,${encodeURIComponent('{"layers":[]}')}`,
    leftTrim: 0.5,
    data: { motionBackgroundOwnerId: '__project__' },
  })
  // Backdrops a and b share one address. The others are faulty: c has a number for a colour, d an
  // address that is no URL, and e a motion backdrop that no clip names as its owner.
  const { items, project, assetRequests, rows, issues } = convert(
    [
      row('behind', [motion, image('drawn', [0, 1], { data: { sceneBackgroundOwnerId: 'a' } })]),
      mainRow([
        backed('a', 0, { kind: 'image', url }),
        backed('b', 1, { kind: 'image', url, mediaId: 'unknown' }),
        backed('c', 2, { kind: 'color', color: 7 }),
        backed('d', 3, { kind: 'image', url: 'nowhere' }),
        backed('e', 4, { kind: 'motion' }),
      ]),
    ],
    { data: { sceneBackgroundProject: { kind: 'motion' } } },
  )
  expect(issues.map(({ code }) => code)).toEqual([
    'unsupported-scene-background',
    'invalid-scene-background',
    'motion-backdrop-companion-invalid',
  ])
  // Both companions are taken over by their owners, so neither is left as an item in the row.
  expect(rows.behind).toEqual([])
  // The motion clip becomes the backdrop of the project, and its left trim of 0.5 seconds becomes
  // the start of the content.
  expect(project.timeline.backdrop).toMatchObject({
    assetId: 'lottie:motion',
    contentInTicks: ticks(0.5),
  })
  expect(items.b).toHaveProperty('backdrop', { kind: 'media', assetId: 'backdrop:a' })
  // One request serves both a and b, under the id of the clip that came first.
  expect(assetRequests).toEqual([{ id: 'backdrop:a', kind: 'video', source: { type: 'url', url } }])
})

test.each([
  ['audio', {}, ['invalid-scene-background']],
  ['CustomTextClip', { text: 'Hello', mediaDataId: undefined }, []],
  ['EffectClip', { sceneEffectId: 'blur' }, []],
  ['CustomGroupClip', { groupClips: [] }, []],
])('a clip of type %s cannot own a backdrop, and only a sound says so', (type, fields, found) => {
  const data = { sceneBackground: { kind: 'color', color: 'red' } }
  const drawn = image('drawn', [0, 1], { data: { sceneBackgroundOwnerId: 'a' } })
  const { issues, rows } = convert([
    row('row', [clip(type, 'a', [0, 1], { ...fields, data })]),
    row('behind', [drawn]),
  ])
  // The companion is withdrawn from its row even though its owner cannot show a backdrop, while
  // the owner itself stays.
  expect(rows).toEqual({ row: ['a'], behind: [] })
  // Compares only issues about the backdrop, so others that these clips may raise do not matter
  // here.
  const about = issues.filter(({ path }) => path?.endsWith('sceneBackground'))
  expect(about.map(({ code }) => code)).toEqual(found)
})
