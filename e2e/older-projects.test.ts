/*
 * Takes the projects that the test service holds from an older editor and checks what the importer
 * makes of them. beforeAll signs in, picks the oldest collection and keeps its raw documents by
 * title, and open then feeds one of them to the importer with the shared loaders. The loaders
 * fetch from the test service, so a file that cannot be downloaded fails as it would in use.
 * Nothing is written back, so the tests do not depend on each other.
 */
import {
  parseComposition,
  TICKS_PER_SECOND,
  type TimelineItem,
  walkItems,
} from '@kavrix/editor-document'
import { type ImportLoaders, importStoredProject, type MediaRequest } from '@kavrix/project-import'
import {
  collectionsPageSchema,
  mediaLibraryPageSchema,
  projectsPageSchema,
} from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import {
  startTestService,
  type TestService,
} from '../packages/local-service/src/testing/test-service.ts'

let service: TestService
let loaders: ImportLoaders<MediaRequest>
const documents = new Map<string, unknown>()

async function download(url: string): Promise<Response> {
  // Stored urls name the storage address of the service, while the test reaches it at another one,
  // so that part is swapped before fetching.
  const answer = await fetch(url.replace(service.service.addresses.storage, service.address))
  // fetch resolves for a 404 too, so without this a missing file would pass as content.
  if (!answer.ok) throw new Error(`${url} answered ${answer.status}`)
  return answer
}

beforeAll(async () => {
  service = await startTestService()
  const { ask } = await service.signIn()
  const { collections } = await ask(collectionsPageSchema, 'GET', 'collections')
  // Relies on the oldest collection being last in the list. The title check below stops the run
  // early if that changes.
  const oldest = collections.at(-1)!
  expect(oldest.title).toBe('From the older editor')
  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=100')
  for (const { title, document, collectionId } of projects) {
    // Leaves out projects of other collections, which would otherwise be able to replace a
    // document of the same title.
    if (collectionId !== oldest.collectionId) continue
    documents.set(title, await (await download(document.url)).json())
  }
  const { media } = await ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO')
  loaders = {
    json: async (url) => (await download(url)).json(),
    mediaInfo: async (url) => {
      // The bytes are read in full only to prove that the file is there. The size is fixed, so the
      // expected layouts do not depend on probing a video.
      await (await download(url)).bytes()
      return { width: 1080, height: 1920 }
    },
    // The service counts in milliseconds and the importer in seconds: 4500 becomes 4.5.
    mediaDuration: async ({ id }) =>
      media.find(({ mediaId }) => mediaId === id)!.durationMs! / 1_000,
    // Hands the request back unchanged, so the assets show exactly what the importer asked for.
    media: (request) => request,
  }
})

afterAll(() => service[Symbol.asyncDispose]())

const open = (title: string) => importStoredProject(documents.get(title), loaders)
/**
 * Ticks are whole numbers, so fractions such as 0.8 or 10.7 seconds are rounded after the
 * multiplication.
 */
const seconds = (count: number) => Math.round(count * TICKS_PER_SECOND)

test('"Weekend recap" converts whole, with every piece that it shows', async () => {
  const { project, issues, assets } = await open('Weekend recap')
  expect(issues).toMatchObject([{ code: 'font-family-migrated', details: { from: 'Arial' } }])
  const { timeline, palette } = parseComposition(project)
  const items = new Map<string, TimelineItem>()
  // Walks into nested items as well, which is how the plate and the text of the badge get entries
  // of their own. The map keeps the order of the walk, and the next check relies on it.
  for (const { item } of walkItems(timeline.layers.flatMap(({ clips }) => clips)))
    items.set(item.id, item)

  expect([timeline.mainLayerId, palette?.presetId]).toEqual(['main', 'weekend'])
  expect([...items.keys()].join(' ')).toBe(
    'morning lake evening photo star badge badge-plate badge-text title',
  )
  // Compares only the fields listed here, so other properties of an item may change without
  // failing this test. Arrays must still match in length: "lake" has exactly one cell and
  // "evening" exactly one effect.
  expect(Object.fromEntries(items)).toMatchObject({
    morning: {
      contentInTicks: seconds(2),
      lut: { assetId: 'lut:WARM_GOLDEN' },
      audio: { fadeIn: { durationTicks: seconds(0.8) } },
      transitionOut: { shader: { type: 'whip_left' } },
    },
    lake: {
      speed: 2,
      contentInTicks: seconds(10),
      layout: { cells: [{ transform: { y: 1230 } }] },
      backdrop: { kind: 'blurredSelf', radius: 30 },
      transitionOut: { overlay: { kind: 'lottie', placement: 'top' } },
    },
    evening: {
      startTicks: seconds(9),
      durationTicks: seconds(6),
      stroke: { width: 9 },
      backdrop: { paint: { stops: [{ color: { slot: 3 } }, { color: { slot: 1 } }] } },
      effects: [{ effect: { shader: { type: 'vignette', amount: 0.45 } } }],
    },
    photo: {
      animations: [{ phase: 'in' }],
      animation: { 'transform.y': [{ value: 1640 }, { value: 1600 }] },
    },
    star: { kind: 'image', mask: { shape: 'star' } },
    badge: { palette: { presetId: '103' } },
    'badge-plate': { overrides: [{ paint: { slot: 2 } }, { paint: { slot: 1 } }] },
    'badge-text': { text: { style: { fill: { slot: 2 } } } },
    title: { animations: [{ phase: 'in' }] },
  })
  // "One" is spoken 0.35 s into the cut, which is 0.7 s of its source.
  expect(items.get('lake')).toHaveProperty(
    'captioned.words.0',
    expect.objectContaining({ text: 'One', startTicks: seconds(10.7) }),
  )
  // Sorting makes the order of loading irrelevant, while the number of each kind still counts:
  // three images, two lotties and one video.
  expect(
    assets
      ?.map(({ kind }) => kind)
      .sort()
      .join(' '),
  ).toBe('image image image lottie lottie video')
})

test('"With a shape" opens without its shape, and "Missing video" without its medium', async () => {
  const withShape = await open('With a shape')
  // The shape is reported as an error and not dropped in silence, and the video beside it must
  // still be there.
  expect(withShape.issues).toMatchObject([{ code: 'sdk-only-shape', severity: 'error' }])
  expect(withShape.assets).toMatchObject([{ kind: 'video', source: { type: 'media-storage' } }])

  const missing = await open('Missing video')
  // Accepts both no list and an empty one, since either means that nothing is left to load.
  expect(missing.assets ?? []).toEqual([])
  expect(missing.issues).toContainEqual(
    expect.objectContaining({ code: 'invalid-stored-document' }),
  )
})
