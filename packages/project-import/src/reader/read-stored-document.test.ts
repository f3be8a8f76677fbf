/*
 * Runs whole stored documents through `readStoredDocument` and compares the issues, the returned
 * copy and the path map with what is expected. Nearly all cases go through `read`, which shortens
 * the first clip's path to `clip`, and build their input with small helpers such as `withClips`
 * and `image`. The cases tell apart a fault that is merely reported from one that also costs an
 * entry, a clip or a group. Some swap entries of the policy registry, always on a fresh `Map`, so
 * the shared registry stays as it was for the other tests.
 */
import { describe, expect, test } from 'vitest'

import { type LegacyProjectDocument, sourcePolicyRegistry } from '../format/index.ts'
import { list, number, numberMap, object, text, union } from '../format/shape.ts'
import type { ImportIssue } from '../issues/index.ts'
import { readStoredDocument } from './index.ts'

/**
 * Spelled exactly as the reader writes paths; another spelling would leave the expected `clip`
 * lines unmatched.
 */
const FIRST_CLIP = 'timeline.layers[0].clips[0]'

/**
 * Gives the reader an issue list and a path map of its own on each call, so nothing carries over
 * between cases.
 */
function read(stored: unknown, registry = sourcePolicyRegistry) {
  const issues: ImportIssue[] = []
  // The reader has to empty a map that it is handed. The renumbering test lists the map's whole
  // content and would fail if this entry survived.
  const pathMap = new Map([['stale', 'entry']])
  const document = readStoredDocument(stored, issues, registry, pathMap) as LegacyProjectDocument
  const clips = document?.timeline?.layers?.flatMap((layer) => layer.clips) ?? []
  // Only a path inside the first clip of the first row gets the short form; the second clip still
  // reads `timeline.layers[0].clips[1]`.
  const lines = issues.map(
    ({ path, message }) => `${path?.replace(FIRST_CLIP, 'clip')}: ${message}`,
  )
  return { document, issues, pathMap, lines, clips, ids: clips.map(({ id }) => id) }
}

/**
 * The row has an ID and a clip list because a row without either is itself refused, which would
 * add issues to every case.
 */
const withClips = (...clips: unknown[]) => ({ timeline: { layers: [{ id: 'row', clips }] } })
const image = (id: string, fields = {}) => ({ id, type: 'image', ...fields })
const group = (id: string, groupClips: unknown) => ({ id, type: 'CustomGroupClip', groupClips })
const titled = (fields: object) => ({ type: 'CustomTextClip', ...fields })
/**
 * Selectors are checked against two alternatives, so the cases built with this show which
 * alternative the reader settles on.
 */
const selecting = (selector: object) => titled({ textAnimators: [{ selectors: [selector] }] })

describe('a clip', () => {
  // Each row gives a name, the fields laid over an image clip `a`, and the expected issue lines.
  // Unknown fields and keys are noted, yet the clip survives. In the selector case `maxAmount`
  // tips the choice to the second alternative, which leaves `basedOn` as a mere unknown field.
  test.each<[string, object, string[]]>([
    ['a sound without a style', { type: 'audio', style: null, perservePitch: false }, []],
    [
      'a mixed gradient and absent animations',
      titled({ style: { fill: ['#fff', 0] }, animation: null, lineHeightAnimation: undefined }),
      [],
    ],
    ['a stale link of a video', { type: 'video', style: { clipId: 'x', mediaDataId: 'y' } }, []],
    ['an empty media link', titled({ style: { mediaDataId: '' } }), []],
    ['a field of another kind', { volume: 1 }, ['clip.volume: Unknown saved field "volume"']],
    [
      'a key of another kind',
      {
        type: 'text',
        customData: [
          ['layoutLink', null],
          ['isTransitionClip', true],
        ],
      },
      ['clip.customData[0][0]: Unknown custom-data key "layoutLink"'],
    ],
    [
      'inherited names',
      JSON.parse('{ "constructor": 1, "__proto__": { "duration": "x" } }'),
      [
        'clip.constructor: Unknown saved field "constructor"',
        'clip.__proto__: Unknown saved field "__proto__"',
      ],
    ],
    [
      'a selector nearer to the second alternative',
      selecting({ kind: 'wiggly', basedOn: 'chars', maxAmount: 1 }),
      ['clip.textAnimators[0].selectors[0].basedOn: Unknown saved field "basedOn"'],
    ],
    [
      'a face',
      { type: 'FaceClip', side: 'left' },
      ['clip: FaceClip is not main playback authoring'],
    ],
  ])('stays with %s', (_, fields, lines) => {
    const result = read(withClips(image('a', fields)))
    expect(result.lines).toEqual(lines)
    expect(result.ids).toEqual(['a'])
    // Guards the inherited-names case: had the copy taken the stored `__proto__` as its real
    // prototype, `duration` would read `x` here.
    expect(result.clips[0]?.duration).toBeUndefined()
  })

  // Here a known field holds a wrong value, and that costs the whole clip. The selector lacks the
  // `maxAmount` of the table above, so the alternatives tie and the complaint falls on `kind`
  // instead of an unknown `basedOn`.
  test.each<[string, object, string[]]>([
    ['no style', { style: null }, ['clip.style: Expected a saved object']],
    [
      'a long pair',
      { style: { scale: [1, 1, '1'] } },
      ['clip.style.scale: Expected 2 saved elements', 'clip.style.scale[2]: Expected saved number'],
    ],
    [
      'a fill of no alternative',
      titled({ style: { stroke: true, fontSize: true } }),
      ['clip.style.stroke: Expected saved string', 'clip.style.fontSize: Expected saved number'],
    ],
    [
      'a selector as far from both alternatives',
      selecting({ kind: 'wiggly', basedOn: 'chars' }),
      ['clip.textAnimators[0].selectors[0].kind: Invalid saved enum value'],
    ],
    [
      'a blend mode of its policy',
      { blendMode: 'overlay' },
      ['clip.blendMode: Invalid saved enum value'],
    ],
    [
      'a Lottie value of another type',
      { type: 'lottie', properties: [{ type: 'text', value: [1, 2], id: 'p' }] },
      ['clip.properties[0].value: Expected saved string'],
    ],
    [
      'a Lottie picture that is a number',
      { type: 'lottie', properties: [{ type: 'image', value: 5 }] },
      ['clip.properties[0].value: Expected saved string'],
    ],
    [
      'the style of another clip',
      { type: 'shape', style: { clipId: 'b' } },
      ['clip.style.clipId: Conflicting saved style linkage'],
    ],
  ])('goes with %s', (_, fields, lines) => {
    // Clip `b` is there to show that the loss stops at the faulty clip. The style linkage case
    // also needs it, as its `clipId` names `b`.
    expect(read(withClips(image('a', fields), image('b')))).toMatchObject({ lines, ids: ['b'] })
  })

  test('loses only the custom-data entries that are wrong', () => {
    // Entries 0 to 2 fail by value, by form and by type. Entry 3 is then the first sound `locked`,
    // entry 4 repeats its key, and `novel` is unknown but kept.
    const customData = [
      ['wrapMode', 'clamp'],
      'junk',
      ['locked', 1],
      ['locked', true],
      ['locked', false],
      ['novel', 1],
    ]
    // The second clip's `customData` is no list at all; it ends up as an empty list and the clip
    // stays.
    const { clips, pathMap } = read(
      withClips(image('a', { customData }), image('b', { customData: 5 })),
    )
    expect(clips.map((clip) => clip.customData)).toEqual([
      [
        ['locked', true],
        ['novel', 1],
      ],
      [],
    ])
    // A custom value can be looked up by its key, and the map leads to the value's place in the
    // stored pair: entry 3, element 1.
    expect(pathMap.get(`${FIRST_CLIP}.customData.locked`)).toBe(`${FIRST_CLIP}.customData[3][1]`)
  })
})

test('the copy is renumbered, and the map leads back to the stored places', () => {
  // The number 7 is no clip, and `b` repeats the ID in the first row, which counts although that
  // row is itself refused. That leaves `a` and `c`.
  const clips = [image('a'), 7, image('b'), image('c')]
  const stored = {
    timeline: {
      layers: [
        { id: '', clips: [image('b')] },
        { id: 'kept', volume: 'loud', clips },
        { id: 'kept', clips: [] },
        { id: 'bare' },
      ],
    },
  }
  // Taken before the read, to prove that the reader works on a copy and leaves its input
  // untouched.
  const before = structuredClone(stored)
  const { document, issues, pathMap } = read(stored)
  expect(stored).toEqual(before)
  // A wrong `volume` is reported but does not cost the row, whereas an empty ID, a repeated ID or
  // missing clips do.
  expect(document.timeline?.layers).toEqual([
    { id: 'kept', volume: 'loud', clips: [image('a'), image('c')] },
  ])
  expect(issues.map(({ path }) => path?.slice('timeline.layers'.length))).toEqual([
    '[0].id',
    '[1].volume',
    '[1].clips[1]',
    '[1].clips[2].id',
    '[2].id',
    '[3].clips',
  ])
  // Only elements whose index changed get an entry: the row went from 1 to 0 and `c` from 3 to 1.
  // Clip `a` kept index 0 in its list, so just its row's entry tells where it came from. Comparing
  // the whole map also proves that the stale entry is gone.
  expect([...pathMap]).toEqual([
    ['timeline.layers[0]', 'timeline.layers[1]'],
    ['timeline.layers[0].clips[1]', 'timeline.layers[1].clips[3]'],
  ])
})

// Trying an alternative leaves notes behind, and both directions matter: the notes of the chosen
// one must survive, those of the rejected one must not.
test('a union keeps what its best alternative noted and nothing of the others', () => {
  const withPalette = (currentPalette: object) =>
    read(withClips({ ...group('g', []), currentPalette }))
  const colours = `${FIRST_CLIP}.currentPalette.colors`
  const nearlyRight = withPalette({ colors: [[4, '#fff']], shade: 1 })
  expect(nearlyRight.lines).toEqual(['clip.currentPalette.shade: Unknown saved field "shade"'])
  // This entry exists only if the list is still known as a serialized Map when it is copied, so
  // the winner's note was kept.
  expect(nearlyRight.pathMap.get(`${colours}["4"]`)).toBe(`${colours}[0][1]`)

  // The first alternative fails because `a` is no number. If its note on `pairs` remained, the
  // copy would treat the list as a Map with number keys and drop the pair.
  const triedFirst = union(
    object({ pairs: numberMap(number) }),
    object({ pairs: list(list(text)) }),
  )
  const registry = new Map(sourcePolicyRegistry).set('document', {
    source: 'Test',
    fields: { triedFirst },
  })
  const stored = { triedFirst: { pairs: [['a', 'b']] } }
  expect(read(stored, registry)).toMatchObject({ document: stored, lines: [] })
})

test('a serialized Map keeps the first sound entry of each key', () => {
  // Key 1 repeats after a sound entry, key 3 after an unsound one, `2` is a string where a number
  // is due, and the last entry has no value.
  const colors = [[1, '#fff'], ['2', '#000'], [1, '#111'], [3, 0], [3, '#333'], [4]]
  const registry = new Map(sourcePolicyRegistry).set('document', {
    source: 'Test',
    fields: { colors: numberMap(text) },
  })
  const { document, lines } = read({ colors }, registry)
  expect(document).toEqual({
    colors: [
      [1, '#fff'],
      [3, '#333'],
    ],
  })
  // The check counts the key of entry 3 although its value is wrong, so entry 4 is called a
  // duplicate. The copy skips entry 3 before it looks at keys and therefore still keeps `#333`.
  expect(lines).toEqual([
    'colors[1][0]: Expected saved number',
    'colors[2]: Duplicate serialized Map key',
    'colors[3][1]: Expected saved string',
    'colors[4]: Duplicate serialized Map key',
    'colors[5]: Expected a serialized Map tuple',
  ])
})

describe('groups', () => {
  // `x` and `y` are listed by `outer` and again by `inner`, which lies inside it. The outer
  // listing gives way, and one issue with a count of 2 stands for both.
  test('a member of nested groups stays in the innermost', () => {
    const marked = image('x', { customData: [['groupId', 'outer']] })
    const { clips, issues } = read(
      withClips(
        group('outer', ['x', 'middle', 'y']),
        group('middle', ['inner']),
        group('inner', ['x', 'y', 'gone']),
        marked,
        image('y'),
      ),
    )
    // The dangling `gone` stays in the innermost list and raises no issue.
    expect(clips.map(({ groupClips }) => groupClips).slice(0, 3)).toEqual([
      ['middle'],
      ['inner'],
      ['x', 'y', 'gone'],
    ])
    // The marker still names `outer`; it is not rewritten to the group that now holds the clip.
    expect(clips[3]).toEqual(marked)
    expect(issues).toMatchObject([
      {
        code: 'group-membership-reduced',
        path: `${FIRST_CLIP}.groupClips[0]`,
        details: { groupId: 'outer', count: 2 },
      },
    ])
  })

  // Unlike nested groups, these memberships cannot be reduced. The paths show that a clip shared
  // by unrelated groups is reported at both places, a cycle at the member that closes it and a
  // duplicate at its second mention.
  test.each<[string, object[], string[]]>([
    [
      'Clip belongs to multiple groups',
      [group('g', ['x']), group('h', ['x'])],
      ['[0].groupClips[0]', '[1].groupClips[0]'],
    ],
    ['Cyclic group membership', [group('g', ['h']), group('h', ['x', 'g'])], ['[1].groupClips[1]']],
    [
      'Duplicate group member ID',
      [group('g', ['h', 'h']), group('h', ['x'])],
      ['[0].groupClips[1]'],
    ],
  ])('%s: the subtrees go', (message, groups, paths) => {
    const { ids, issues } = read(withClips(...groups, image('x'), image('loose')))
    // The members go along with their groups, so `x` is lost each time and only the clip outside
    // survives.
    expect(ids).toEqual(['loose'])
    expect(issues).toMatchObject(
      paths.map((path) => ({
        path: `timeline.layers[0].clips${path}`,
        message: expect.stringContaining(message),
      })),
    )
  })

  // Group `g` exists but does not list `x`, while `gone` does not exist; the two get different
  // codes. Either way just the marker is dropped and the clip stays.
  test.each([
    ['g', 'invalid-stored-document'],
    ['gone', 'dangling-group-marker'],
  ])('a marker that names %s is dropped with %s', (groupId, code) => {
    const { clips, issues } = read(
      withClips(image('x', { customData: [['groupId', groupId]] }), group('g', [])),
    )
    expect(issues).toMatchObject([{ code, path: `${FIRST_CLIP}.customData[0][1]` }])
    expect(clips[0]?.customData).toEqual([])
  })
})

test('the library loses repeated and malformed entries and reports those that cannot be played', () => {
  // Both entries named `twice` go, though only the second is reported. `blank` and `unused` differ
  // only in that a clip uses the first. The volumes 201 and 200 lie on either side of the accepted
  // limit.
  const media = [
    { id: 'twice' },
    { id: 'stream', type: 'Video/MP4', customData: [['initialVolume', 201]] },
    { id: 'twice' },
    { id: 'blank', type: 'none' },
    { id: 'unused', type: 'none' },
    { id: 'lottie', data: { layers: [{ shapes: [{ it: [{ it: [{ nm: 5 }] }] }] }] } },
    { id: 'stored', type: 'video', hash: 'abc', customData: [['initialVolume', 200]] },
  ]
  // With a resolution saved, the video without a `hash` is reported as unresolved, while the one
  // that has a `hash` is not.
  const settings = { m3u8MaxResolution: [1280, 720] }
  const { document, issues } = read({
    ...withClips(image('a', { mediaDataId: 'blank' })),
    settings,
    library: { media },
  })
  expect(document.library?.media?.map(({ id }) => id)).toEqual([
    'stream',
    'blank',
    'unused',
    'stored',
  ])
  expect(issues.map(({ code, path }) => `${code} ${path}`)).toEqual([
    'unresolved-m3u8-selection library.media[1].hash',
    'invalid-stored-document library.media[1].customData[0][1]',
    'invalid-stored-document library.media[2].id',
    'uninitialized-media library.media[3].type',
    'invalid-stored-document library.media[5].data',
  ])
})

// The row that exists is called `row`, so `gone` matches nothing and the whole `specialLayers`
// pair is dropped.
test('a main row that does not exist costs the entry that names it', () => {
  const { document, lines } = read({
    ...withClips(),
    customData: [['specialLayers', { mainLayerId: 'gone' }]],
  })
  expect(lines).toEqual(['customData[0][1].mainLayerId: Dangling main-layer ID'])
  expect(document.customData).toEqual([])
})

// The start of 2 and the right trim of 2 cancel out, so the visible end equals the duration. An
// excess of 0.0000005 s is within the tolerance, one of 0.5 s is not.
test.each([
  [10.000_000_5, []],
  [10.5, [{ code: 'stale-fit-duration', details: { saved: 10, measured: 10.5 } }]],
])('a saved length of 10 s is compared with a visible end at %d s', (duration, expected) => {
  // Would put the end at 60 s if hidden rows counted.
  const hidden = { id: 'hidden', visible: false, clips: [image('b', { duration: 60 })] }
  const layers = [
    { id: 'row', clips: [image('a', { startTime: 2, duration, rightTrim: 2 })] },
    hidden,
  ]
  expect(read({ timeline: { fitDuration: 10, layers } }).issues).toMatchObject(expected)
})

// Two clips share one issue, which carries the path of the first and the count 2. For
// `textTransform` only the value in the style run is counted, not the one in the clip's own style.
test('values that draw nothing are reported once for each name', () => {
  const video = (id: string) => ({ id, type: 'video', customData: [['realAssetSize', [4, 3]]] })
  const style = { textTransform: 'uppercase' }
  const { lines } = read(
    withClips(video('a'), video('b'), titled({ id: 'c', style, styleRuns: [{ style }] })),
  )
  expect(lines).toEqual([
    'clip.customData[0][1]: 2 saved realAssetSize values dropped: main keeps them for later edits and draws nothing from them',
    'timeline.layers[0].clips[2].styleRuns[0].style.textTransform: 1 saved textTransform value dropped: main keeps it for later edits and draws nothing from it',
  ])
})

test('without its policy a field passes at its neutral value only', () => {
  // The `layer` policy here names no source, which makes the row itself fail, and the codec loses
  // its policy altogether.
  const registry = new Map(sourcePolicyRegistry).set('layer', { customData: {} })
  registry.delete('B.output.encoderCodec')
  expect(read({ settings: { encoderCodec: 'vp9' } }).lines).toEqual([])
  // `h264` passes without a policy, while `vp9` below is refused; with the full registry `vp9`
  // passes too.
  expect(read({ settings: { encoderCodec: 'h264' } }, registry).lines).toEqual([])
  expect(read({ settings: { encoderCodec: 'vp9' }, ...withClips() }, registry).lines).toEqual([
    'settings.encoderCodec: Source payload requires registered owner policy: B.output.encoderCodec',
    'timeline.layers[0]: Owner policy layer requires source evidence',
  ])
})

test("a highlight's edits are told from a project", () => {
  // Two faults are planted: a hidden caption set to `false`, and no `captionTexts`.
  const edits = {
    version: 1,
    framings: {},
    captionStyles: {},
    hiddenCaptions: { a: false },
    captionTransforms: {},
  }
  const { document, issues } = read(edits)
  // The same object comes back, not a copy, because highlight edits are never renumbered.
  expect(document).toBe(edits)
  expect(issues.map(({ code, path }) => `${code} ${path}`)).toEqual([
    'wrong-document-kind ',
    'invalid-stored-document hiddenCaptions.a',
    'invalid-stored-document captionTexts',
  ])
})
