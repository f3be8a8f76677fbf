/*
 * Runs whole imports, with loaders and without, and compares the resulting project, media and
 * issues. Nearly all of the cases start from a mixed project, change one or a few things in it and
 * check what that costs. The last group builds tiny projects around a single clip or two and uses
 * the synchronous import, which needs neither loaders nor a media library.
 */
import { secondsToTicks, walkItems } from '@kavrix/editor-document'
import { describe, expect, test, vi } from 'vitest'

import { mixedProject } from './fixtures/mixed-project.ts'
import { importStoredProject, importStoredProjectSync, type SyncImportResult } from './index.ts'

/**
 * In the order of the import's `mediaIds`. The prefixed IDs belong to media that a clip carries
 * itself: `frame:star` comes from the clip `star`.
 */
const ALL_MEDIA = ['film', 'logo', 'frame:star', 'lottie:sparkle', 'tune']

/**
 * Warnings are left out, so an empty list does not mean that there were no issues.
 */
const errorsOf = ({ issues }: SyncImportResult) =>
  issues.filter(({ severity }) => severity === 'error').map(({ code, path }) => `${code} ${path}`)

/**
 * Undefined both when the import gave no project and when no item has this ID.
 */
const itemOf = ({ project }: SyncImportResult, id: string) =>
  [...walkItems(project?.timeline.layers.flatMap(({ clips }) => clips) ?? [])].find(
    ({ item }) => item.id === id,
  )?.item

/**
 * Takes a start and a length in seconds, not a start and an end.
 */
const span = (start: number, length: number) => ({
  startTicks: secondsToTicks(start),
  durationTicks: secondsToTicks(length),
})

test('a project with every kind of clip comes through whole', async () => {
  const { project, loaders } = mixedProject()
  const result = await importStoredProject(project, loaders)
  // The import must leave its input as it was, so the project is held against a newly built one.
  expect(project).toEqual(mixedProject().project)
  // An array has to match in length too, so the replaced font is the one finding allowed here.
  expect(result.issues).toMatchObject([
    { code: 'font-family-migrated', details: { from: 'Arial', to: 'Arimo' } },
  ])
  expect(result.project?.timeline).toMatchObject({ fps: 30, gain: 0.9, mainLayerId: 'main' })
  const expected = {
    opening: {
      ...span(0, 4),
      contentInTicks: secondsToTicks(2),
      lut: { assetId: 'lut:TEAL_ORANGE', intensity: 0.8 },
      transitionOut: { beforeTicks: secondsToTicks(0.2) },
      backdrop: {},
      captioned: {},
    },
    sprint: {
      ...span(4, 2),
      contentInTicks: secondsToTicks(10),
      speed: 2,
      crop: { left: 0.1, right: 0.1 },
      stroke: { width: 6, paint: '#ffffff' },
    },
    logo: {
      ...span(0, 2),
      cornerRadius: [0.1, 0.1, 0.1, 0.1],
      animation: { opacity: [{ value: 0 }, { value: 1 }] },
    },
    star: { ...span(2, 2), mask: { shape: 'star' }, crop: { left: 0.25, right: 0.25 } },
    badge: {
      kind: 'group',
      startTicks: secondsToTicks(1),
      children: [{ id: 'sparkle' }, { id: 'title' }],
    },
    pixels: { ...span(5, 1), effect: { shader: { type: 'mosaic', size: 12 } } },
    tune: span(0, 6),
  }
  // Each expected ID is looked up in the result, so a lost item shows up as undefined and fails
  // the match.
  expect(
    Object.fromEntries(Object.keys(expected).map((id) => [id, itemOf(result, id)])),
  ).toMatchObject(expected)
  expect(result.mediaIds).toEqual(ALL_MEDIA)
  // Seven assets for five media IDs: the text's paper texture and the colour table follow the
  // media and are not listed in `mediaIds`.
  expect(result.assets).toMatchObject([
    {
      name: 'coast.mp4',
      source: {
        type: 'media-storage',
        contentHash: '0123456789abcdef0123456789abcdef',
        url: 'gs://media/coast.mp4',
      },
    },
    { kind: 'image', source: { type: 'url', url: 'https://static.example/logo.png' } },
    { kind: 'image', source: { type: 'url', url: 'https://static.example/beach.png' } },
    { kind: 'lottie', source: { type: 'inline', mimeType: 'application/json', data: { w: 100 } } },
    { kind: 'audio', source: { type: 'url', url: 'https://static.example/tune.mp3' } },
    { kind: 'image', source: { url: 'https://static.example/paper.png' } },
    { id: 'lut:TEAL_ORANGE', name: '01_Teal_Orange.png' },
  ])
})

test('issues of later stages name the stored place, whatever the reader left out before it', async () => {
  const { project, loaders, clip } = mixedProject()
  Object.assign(clip('logo').style ?? {}, { zoom: [2, 3] })
  clip('words').subtitlesUrl = 'https://static.example/gone.json'
  // An empty ID makes the reader leave the clip out. The logo is then stored at `clips[1]` but is
  // counted as `clips[0]` by the later stages.
  project.timeline.layers[1]?.clips.unshift({ id: '' })
  // This comes after the clip was added, so the layer that was 1 until now is stored as 2. A later
  // finding on the logo at `layers[1].clips[0]` must therefore be led back to
  // `layers[2].clips[1]`.
  project.timeline.layers.unshift({ id: '', clips: [] })
  // The nameless entry in front moves `tune` from index 2 to 3, and the expected path has to name
  // 3.
  project.library.media = [
    { id: '' },
    ...(project.library.media ?? []).map((entry) =>
      entry.id === 'tune' ? { ...entry, type: 'score' } : entry,
    ),
  ]
  // The order is left open, and further errors would not fail the test.
  expect(errorsOf(await importStoredProject(project, loaders))).toEqual(
    expect.arrayContaining([
      'invalid-stored-document timeline.layers[0].id',
      'invalid-stored-document timeline.layers[2].clips[0].id',
      'invalid-stored-document library.media[0].id',
      'caption-subtitles-unavailable timeline.layers[8].clips[0].subtitlesUrl',
      'anisotropic-zoom timeline.layers[2].clips[1].style.zoom',
      'unknown-media-type library.media[3].type',
    ]),
  )
})

test('each medium is measured once, and one without a length keeps the saved durations', async () => {
  const { project, loaders } = mixedProject()
  // Zero stands for a medium without a usable length; everything else is measured at 29 seconds.
  const mediaDuration = vi.fn(async ({ id }: { id: string }) => (id === 'film' ? 0 : 29))
  const result = await importStoredProject(project, { ...loaders, mediaDuration })
  // The exact list shows two things: no medium is asked for twice, and the images and the Lottie
  // are not asked for at all.
  expect(mediaDuration.mock.calls.map(([{ id }]) => id)).toEqual(['film', 'tune'])
  expect(result.issues[0]).toMatchObject({
    path: 'timeline.layers[0].clips[0]',
    message: 'Media film reported no duration; its clips keep their saved duration',
  })
  // `opening` keeps its saved four seconds because `film` gave no length. `tune` did get one and
  // ends at five seconds, not at the six of the first test.
  expect([itemOf(result, 'opening'), itemOf(result, 'tune')]).toMatchObject([
    span(0, 4),
    span(0, 5),
  ])
})

describe('the media of a project', () => {
  type Change = (fixture: ReturnType<typeof mixedProject>) => unknown
  // Replaces the library's second entry, the logo. The given fields come last, so they can also
  // override the ID, which is how the entry goes missing in the first case.
  const logoEntry =
    (fields: object): Change =>
    ({ project }) =>
      project.library.media?.splice(1, 1, { id: 'logo', type: 'image', ...fields })
  // Throws for the logo alone. For the others it hands back the request itself, so the assets of
  // the result can be compared by ID.
  const refusingLogo: Change = ({ loaders }) => {
    loaders.media = (request) => {
      if (request.id === 'logo') throw new Error('Unreadable')
      return request
    }
  }

  // Each row holds a title, the change, the ID of the medium that is lost and the message that
  // says why. An empty ID means that none is lost: a thumbnail is only reported, and a Lottie that
  // does not decode still has an entry with its URL.
  test.each<[string, Change, string, string]>([
    ['an entry that is missing', logoEntry({ id: 'other' }), 'logo', 'Expected saved media logo'],
    ['an empty address', logoEntry({ url: '' }), 'logo', 'Invalid saved media url'],
    ['an entry without a source', logoEntry({}), 'logo', 'Saved media logo has no source'],
    ['a loader that throws', refusingLogo, 'logo', 'Unreadable'],
    [
      'a frame of no size',
      ({ clip }) => (clip('star').frameWidth = 0),
      'frame:star',
      'Invalid frame/source dimensions',
    ],
    [
      'a thumbnail',
      logoEntry({ url: 'https://a.example/l.png', thumbnail: 'x' }),
      '',
      'Media thumbnails are resolved at runtime and are not migrated yet: logo',
    ],
    [
      'a Lottie that does not decode',
      ({ clip }) => (clip('sparkle').dataUrl = 'data:broken'),
      '',
      'Invalid inline Lottie data URL',
    ],
  ])('%s costs no other medium', async (_, change, lost, message) => {
    const fixture = mixedProject()
    change(fixture)
    const { assets = [], issues } = await importStoredProject(fixture.project, fixture.loaders)
    // The filter removes the texture and the colour table, which have IDs of their own. What is
    // left must be the full list less the lost medium, in the same order.
    expect(assets.map(({ id }) => id).filter((id) => ALL_MEDIA.includes(id))).toEqual(
      ALL_MEDIA.filter((id) => id !== lost),
    )
    expect(issues.map((issue) => issue.message)).toContain(message)
  })

  test('a texture of two texts is created once', async () => {
    const { project, loaders, clip } = mixedProject()
    // The copy shares the style of `title`, and with it the texture, but needs its own ID.
    project.timeline.layers.push({
      id: 'more',
      clips: [{ ...clip('title'), id: 'again', customData: [] }],
    })
    const result = await importStoredProject(project, loaders)
    expect(errorsOf(result)).toEqual([])
    expect(
      result.assets?.filter(({ source }) => 'url' in source && source.url?.endsWith('paper.png')),
    ).toHaveLength(1)
  })
})

// The texts join code and path, so the failure of the whole import, whose path is empty, ends in a
// space. The deep nesting shows that even an error thrown midway comes back as an issue and does
// not reject.
test.each<[string, object, string[]]>([
  ['no library', { library: undefined }, ['invalid-stored-document library']],
  [
    'an impossible frame rate',
    { timeline: { fps: 1e12, layers: [] } },
    ['invalid-stored-document timeline.fps'],
  ],
  [
    'endless nesting',
    { extra: JSON.parse('['.repeat(100_000) + ']'.repeat(100_000)) },
    ['importer-failure '],
  ],
])('a project with %s gives no media', async (_, fields, errors) => {
  const { project, loaders } = mixedProject()
  const result = await importStoredProject(
    { ...project, ...fields },
    { ...loaders, mediaDuration: undefined },
  )
  expect(result.assets).toBeUndefined()
  expect(errorsOf(result)).toEqual(errors)
})

// Each row is an argument list, so the empty array has to be wrapped once more to arrive as a
// value.
test.each([[null], ['project'], [[]]])('%j is no project', async (stored) => {
  const result = await importStoredProject(stored, mixedProject().loaders)
  expect(result.issues.map(({ message }) => message)).toEqual([
    'Expected a saved object',
    'Expected a saved project document',
  ])
  // Without a record to work on, the asynchronous import takes the same path as the synchronous
  // one and adds neither assets nor a hydrated input.
  expect(importStoredProjectSync(stored)).toEqual(result)
})

test("a highlight's edits end the import before anything is loaded", async () => {
  const edits = {
    version: 1,
    framings: {},
    captionStyles: {},
    hiddenCaptions: {},
    captionTransforms: {},
    captionTexts: {},
  }
  // Compared as a whole: one issue, no project, no assets and no hydrated input, from either
  // import.
  const expected = {
    mediaIds: [],
    issues: [expect.objectContaining({ code: 'wrong-document-kind' })],
  }
  expect(await importStoredProject(edits, mixedProject().loaders)).toEqual(expected)
  expect(importStoredProjectSync(edits)).toEqual(expected)
})

describe("the panels' presets", () => {
  // The smallest project that converts. It has no library, which is enough here because the
  // synchronous import builds no media catalogue.
  const wrapping = (...layers: object[]) =>
    importStoredProjectSync({
      display: { width: 1080, height: 1920, backgroundColor: '#000000' },
      timeline: { fps: 30, layers },
    })
  // `style` is merged over the default position and scale, while `fields` replaces whole members
  // of the clip. An import with errors fails here, before the item is looked at.
  const importText = (style: object, fields = {}) => {
    const clip = {
      id: 'new',
      type: 'CustomTextClip',
      text: 'Hello',
      startTime: 0,
      duration: 5,
      style: { position: [540, 960], scale: [1, 1], ...style },
      ...fields,
    }
    const result = wrapping({ id: 'layer', clips: [clip] })
    expect(errorsOf(result)).toEqual([])
    return itemOf(result, 'new')
  }
  const type = {
    fontSize: 38,
    fontFamily: 'Roboto',
    fontWeight: 'bold',
    fontStyle: 'normal',
    letterSpacing: 0,
    padding: 0,
    lineHeight: 1.375,
    align: 'center',
    verticalAnchor: 'center',
  }
  const wrapped = { wordWrap: true, wordWrapWidth: 918 }

  test.each([
    { fill: '#FFFFFF', fontWeight: 'normal', lineHeight: 1.2, wordWrap: false },
    {
      ...wrapped,
      fill: '#000000',
      backgroundColor: '#facc15',
      boxPadding: [23, 23, 23, 23],
      borderRadius: 21,
    },
    {
      ...wrapped,
      fill: '#ffffff',
      stroke: '#000000',
      strokeThickness: 8,
      dropShadow: true,
      dropShadowColor: '#000000',
      dropShadowBlur: 16,
      dropShadowDistance: 0,
    },
    { ...wrapped, fill: '#fdf4ff', glowColor: '#d946ef', glowRadius: 24, glowStrength: 3 },
  ])('a title in $fill becomes a text', (look) => {
    // Only what the looks have in common is compared: the stored position [540, 960] becomes `x`
    // and `y`, and five seconds become ticks. The fills, boxes and shadows must convert without an
    // error but are not compared.
    expect(importText({ ...type, ...look })).toMatchObject({
      kind: 'text',
      ...span(0, 5),
      transform: { x: 540, y: 960 },
      text: { value: 'Hello', style: { fontFamily: 'Roboto', fontSize: 38 } },
    })
  })

  test('a text animation remembers its preset', () => {
    const easing = { handleOut: { time: 0.42, value: 0 }, handleIn: { time: 0.58, value: 1 } }
    const selector = { basedOn: 'chars', shape: 'smooth', randomizeOrder: false, easing }
    const shared = { enabled: true, selector, properties: { y: 20, opacity: 0 } }
    // `sourcePresetIds` is keyed by phase, so `rise` has to end up on the animator of phase `in`
    // and `bob` on the looping one.
    const textAnimators = [
      { ...shared, id: 'ta_1', phase: 'in', duration: 1, stagger: 0.5, timeEasing: easing },
      { ...shared, id: 'ta_2', phase: 'loop', duration: 1.5, loopStagger: 0, loopMirror: true },
    ]
    expect(
      importText({}, { textAnimators, sourcePresetIds: { in: 'rise', loop: 'bob' } }),
    ).toMatchObject({
      animations: [
        { kind: 'timed', phase: 'in', presetId: 'rise' },
        { kind: 'timed', phase: 'loop', presetId: 'bob' },
      ],
    })
  })

  test('a caption style becomes the captions of the project', () => {
    const second = { startTime: 0, duration: 1 }
    const source = {
      id: 'source',
      type: 'video',
      mediaDataId: 'source',
      ...second,
      leftTrim: 0,
      rightTrim: 0,
      style: { width: 1080, height: 1920, position: [540, 960], scale: [1, 1] },
    }
    // The custom data names the video clip that the captions belong to. There are no subtitles, so
    // the expected style and layout can come only from the configuration, borrowed from the mixed
    // project's `words`.
    const caption = {
      id: 'caption',
      type: 'CaptionClip',
      ...second,
      subtitles: [],
      config: mixedProject().clip('words').config,
      customData: [['videoClipId', 'source']],
    }
    const result = wrapping({ id: 'source', clips: [source] }, { id: 'captions', clips: [caption] })
    expect(errorsOf(result)).toEqual([])
    // The result is read from the project itself, not from an item on the timeline.
    expect(result.project?.captions).toMatchObject({
      style: { fontFamily: 'Roboto', fontSize: 56 },
      activeWord: { fill: '#ffcc00' },
      layout: { maxLines: 2, maxWordsPerLine: 3, maxWidth: 0.8 },
    })
  })
})
