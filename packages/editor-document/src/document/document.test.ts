/*
 * Tests reading whole documents, single media references, the fit between assets and media, and
 * the replacement of system fonts. Most cases build a small project with the shared helpers, wrap
 * it with `documentOf` and send it through `readEditorDocument`, so they cover the order of the
 * checks as well as each check. Refusals are matched by message, since the reader stops at the
 * first fault. Some tests compare by identity, because unchanged records are expected to come back
 * as the same objects.
 */
import { describe, expect, test } from 'vitest'

import type { Composition, TextClip, VideoClip } from '../items/index.ts'
import {
  audio,
  crossFade,
  group,
  image,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '../test-projects.ts'
import { hostedFallbackOf } from '../text/index.ts'
import {
  type EditorDocument,
  mapHostedFonts,
  type MediaReference,
  readEditorDocument,
  readEditorMediaReference,
} from './index.ts'

/**
 * The fields are spread last, so a case can replace any default, even with an invalid value; the
 * cast lets such values through.
 */
const media = (id: string, kind = 'video', fields: object = {}) =>
  ({ id, kind, source: { type: 'url', url: `/${id}` }, ...fields }) as MediaReference

/**
 * One medium of each kind, with ids that differ from the kinds, so an expected message shows which
 * of the two it names.
 */
const catalogue = [
  media('film'),
  media('song', 'audio'),
  media('picture', 'image'),
  media('dance', 'gif'),
  media('spark', 'lottie'),
]

/**
 * The format and version are written out as they are stored, so a change of the constants in the
 * reader makes these tests fail.
 */
const documentOf = (value: Composition, references = catalogue): EditorDocument => ({
  format: 'kavrix-editor',
  version: 1,
  project: value,
  media: references,
})

describe('a document', () => {
  const whole = documentOf(project({ main: [video('v', 0, 1)], a: [audio('s', 0, 1)] }))

  test('survives being stored', () => {
    // Going through JSON loses object identity, so the second read starts from fresh objects too
    // and still must change nothing.
    const read = readEditorDocument(JSON.parse(JSON.stringify(whole)))
    expect(read).toEqual(whole)
    expect(readEditorDocument(JSON.parse(JSON.stringify(read)))).toEqual(read)
  })

  test('that holds a video between two frames opens with one that can be shown', () => {
    // Starts are counted in frames of a thirtieth of a second. At normal speed 2.5 frames becomes
    // 2 and 3 stays 3, while the clip at speed 1.1 keeps its 2.5.
    const frame = seconds(1 / 30)
    const clips = [2.5 * frame, 3 * frame].map((contentInTicks, index) =>
      video(`v${index}`, index, 1, { contentInTicks }),
    )
    const fast = video('fast', 2, 1, { contentInTicks: 2.5 * frame, speed: 1.1 })
    const { timeline } = readEditorDocument(documentOf(project({ main: [...clips, fast] }))).project
    const starts = timeline.layers[0]!.clips.map((clip) => (clip as VideoClip).contentInTicks)
    expect(starts).toEqual([2 * frame, 3 * frame, 2.5 * frame])
  })

  const cut = { scenes: [], layers: [], ends: [], moments: [] }
  // A cut scene whose clip `w` has an id that the project does not use; `lost` is the same scene
  // with an asset that the catalogue lacks.
  const scene = { clip: video('w', 0, 1), copies: [], isStart: true, isEnd: true }
  const lost = { ...scene, clip: { ...scene.clip, video: { assetId: 'lost' } } }
  // Each kind of bad cut material is dropped instead of ending the read. In the last case the cut
  // clip `s` has the id of a clip that is still in the project.
  test.each([
    ['is damaged', { scenes: [{}] }],
    ['misses its media', { ...cut, scenes: [lost] }],
    ['has the ids of what is there', { ...cut, layers: [{ id: 'a', clips: [audio('s', 1, 1)] }] }],
  ])('opens without what cuts took out when that %s', (_, cutMaterial) => {
    const documentWith = (material: unknown) => {
      const timeline = { ...whole.project.timeline, cutMaterial: material }
      return { ...whole, project: { ...whole.project, timeline } }
    }
    expect(readEditorDocument(documentWith(cutMaterial))).toEqual(whole)
    // Usable cut material has to survive, which shows that the reader does not simply drop all of
    // it.
    const sound = documentWith({ ...cut, scenes: [scene] })
    expect(readEditorDocument(sound)).toEqual(sound)
  })

  const { format: _format, ...unlabelled } = whole
  // Some values have two faults, to fix which is reported: an empty project comes before a missing
  // catalogue, and an invalid reference before a duplicate id. The version `'1'` is refused
  // because the comparison is strict, though its message looks like the supported number.
  test.each<[unknown, string | RegExp]>([
    [[whole], 'Invalid editor document'],
    [{ ...whole, note: 1 }, 'Unknown editor document field'],
    [unlabelled, 'Unsupported editor document format: undefined'],
    [{ ...whole, version: '1' }, 'Unsupported editor document version: 1'],
    [{ ...whole, project: {}, media: undefined }, /^display: /],
    [{ ...whole, media: undefined }, 'Missing editor media catalogue'],
    [{ ...whole, media: [media('a'), media('a')] }, 'Duplicate editor media ID: a'],
    [{ ...whole, media: [media('a'), media('a'), {}] }, 'Invalid editor media ID'],
  ])('is refused for the first thing wrong with it (%#)', (value, message) => {
    expect(() => readEditorDocument(value)).toThrow(message)
  })
})

describe('a media reference', () => {
  test.each([
    { type: 'url', url: 'https://example.com/a.mp4', version: '2' },
    { type: 'url', url: 'gs://bucket/a' },
    { type: 'media-storage', contentHash: 'abc', url: '/a' },
    { type: 'local', contentHash: 'abc' },
  ])('from %j is accepted', (source) => {
    const reference = { id: 'a', kind: 'gif', name: 'A', source }
    expect(readEditorMediaReference(reference)).toEqual(reference)
  })

  // Each case breaks one thing in an otherwise valid reference with the id `a`, which is the name
  // that ends many of the messages.
  test.each<[object, string]>([
    [{ kind: 'film' }, 'Invalid editor media kind: a'],
    [{ name: '' }, 'Invalid editor media name: a'],
    [{ size: 1 }, 'Unknown editor media field'],
    [{ source: null }, 'Missing editor media source: a'],
    [{ source: { type: 'url', url: '//example.com/a' } }, 'Unsupported media URL: a'],
    [{ source: { type: 'url', url: 'ftp://example.com' } }, 'Unsupported media URL: a'],
    [{ source: { type: 'url', url: '/a', contentHash: 'b' } }, 'Unknown media URL field'],
    [{ source: { type: 'media-storage', url: '/a' } }, 'Invalid media content hash: a'],
    [
      { source: { type: 'local', contentHash: 'b', url: '/a' } },
      'Unknown local media source field: a',
    ],
    [{ source: { type: 'disk' } }, 'Unknown editor media source: a'],
  ])('with %j is refused', (fields, message) => {
    expect(() => readEditorMediaReference(media('a', 'video', fields))).toThrow(message)
  })
})

describe('every use of an asset needs a fitting medium', () => {
  const overlay = (assetId: string) => ({ assetId, blend: 'add' as const, fit: 'loop' as const })
  const look = { type: 'none' as const }
  // The shader names no asset, so the overlay is the only thing in this effect that can fail.
  const window = (assetId: string) => ({
    effect: { shader: look, overlay: overlay(assetId) },
    fromTicks: 0,
    toTicks: 1,
  })
  // An effect that is an item of its own takes another branch of the check than an effect on a
  // clip, hence a case for each.
  const soft = rowEffect('soft', 0, 1)

  // An undefined message means that the project is accepted, as with a GIF in a video clip. The
  // clip inside a group shows that children are checked as well.
  test.each<[Composition, string | undefined]>([
    [project({ a: [video('v', 0, 1, { video: { assetId: 'dance' } })] }), undefined],
    [
      project({ a: [video('v', 0, 1, { video: { assetId: 'song' } })] }),
      'Video clip v references audio media',
    ],
    [
      project({ a: [group('g', 0, [video('v', 0, 1, { video: { assetId: 'gone' } })])] }),
      'Missing editor media: gone',
    ],
    [
      project({ a: [image('i', 0, 1, { image: { assetId: 'dance' } })] }),
      'Missing or incompatible editor media: dance',
    ],
    [
      project({ a: [audio('s', 0, 1, { audio: { assetId: 'spark' } })] }),
      'Audio clip s references Lottie media',
    ],
    [
      project({ a: [image('i', 0, 1, { lut: { assetId: 'film', intensity: 1 } })] }),
      'Missing LUT image: film',
    ],
    [
      project({ a: [text('t', 0, 1, { effects: [window('gone')] })] }),
      'Missing effect overlay media: gone',
    ],
    [
      project({ a: [{ ...soft, effect: { shader: look, overlay: overlay('gone') } }] }),
      'Missing effect overlay media: gone',
    ],
    [
      project({
        a: [
          text('t', 0, 1, {
            transitionOut: { ...crossFade(0.1), sound: { assetId: 'picture', offsetTicks: 0 } },
          }),
          text('u', 1, 1),
        ],
      }),
      'Audio clip t references image media',
    ],
    [
      // Backdrops are looked at before anything else.
      project({
        main: [
          video('v', 0, 1, { video: { assetId: 'gone' } }),
          image('i', 1, 1, { backdrop: { kind: 'media', assetId: 'song' } }),
        ],
      }),
      'Invalid backdrop media kind: audio',
    ],
  ])('%#: %2$s', (value, message) => {
    const read = () => readEditorDocument(documentOf(value))
    if (message) expect(read).toThrow(message)
    else expect(read).not.toThrow()
  })
})

describe('system fonts', () => {
  // Outer spaces, letter case and a matching pair of quotes do not matter. A longer name that
  // merely begins with a known one finds nothing, and neither does a name with unequal quotes.
  test.each([
    [` 'arial' `, 'Arimo'],
    ['"COURIER NEW"', 'Cousine'],
    ['Arial Narrow', undefined],
    [`'Arial"`, undefined],
  ])('%s is drawn with %s', (family, hosted) => {
    expect(hostedFallbackOf(family)?.hostedFamily).toBe(hosted)
  })

  // Gives each family a run of one character: three families make the text `xxx` with runs 0 to 1,
  // 1 to 2 and 2 to 3.
  const withRuns = (families: string[], style: object = {}): TextClip => {
    const runs = families.map((fontFamily, index) => ({
      start: index,
      end: index + 1,
      style: { fontFamily },
    }))
    const value = 'x'.repeat(families.length)
    return text('t', 0, 1, { text: { value, style, runs } })
  }

  test('give way to hosted ones, and runs that became equal are merged', () => {
    const value = project({ a: [withRuns(['Helvetica', 'Arial', 'Lato'])] })
    const { project: mapped, renamed } = mapHostedFonts(value)
    // The empty name stands for the text's own style, which names no family; it comes last because
    // it is added after the walk.
    expect([...renamed]).toEqual([
      ['Helvetica', 'Arimo'],
      ['Arial', 'Arimo'],
      ['', 'Arimo'],
    ])
    // Helvetica and Arial both become Arimo, so their runs join into 0 to 2, while Lato keeps 2 to
    // 3.
    expect((mapped.timeline.layers[0]!.clips[0] as TextClip).text).toMatchObject({
      style: { fontFamily: 'Arimo' },
      runs: [
        { start: 0, end: 2, style: { fontFamily: 'Arimo' } },
        { start: 2, end: 3, style: { fontFamily: 'Lato' } },
      ],
    })
    const warnings: string[] = []
    const read = readEditorDocument(documentOf(value), (message) => warnings.push(message))
    // The first read left its records marked, so reading its result again hands back the very same
    // layer.
    expect(readEditorDocument(read).project.timeline.layers[0]).toBe(
      read.project.timeline.layers[0],
    )
    expect(warnings).toHaveLength(3)
    expect(warnings[0]).toMatch(/^Font family "Helvetica" is a system family; .*"Arimo"$/)
  })

  test('a project that names hosted fonts only stays the same object', () => {
    // A list with one hosted family counts as naming a family, so no default is filled in.
    const value = project({ a: [withRuns(['Lato', 'Arimo'], { fontFamily: ['Lato'] })] })
    expect(mapHostedFonts(value)).toEqual({ project: value, renamed: new Map() })
    // Equality would also hold for a copy; callers rely on identity to see that nothing was
    // replaced.
    expect(mapHostedFonts(value).project).toBe(value)
  })
})
