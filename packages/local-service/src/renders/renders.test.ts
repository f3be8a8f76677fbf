import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { judgeVideo } from '@kavrix/desktop-media/testing'
import {
  collectionsPageSchema,
  mediaLibraryPageSchema,
  projectRenderSchema,
  projectsPageSchema,
} from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import {
  renderedFilm,
  renderFilmOf,
  renderOwnFilm,
  requestFilmOf,
  requestRenderOf,
  uploadTake,
} from '../testing/test-film.ts'
import { beginUpload, testVideo } from '../testing/test-media.ts'
import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

/** How many pixels of the bar above the picture are red. */
function redPixelsOf(rgba: Uint8Array): number {
  let count = 0
  for (let at = 0; at < 320 * 28 * 4; at += 4) if (rgba[at]! > 180 && rgba[at + 1]! < 80) count++
  return count
}

test('a render shows the whole document, with its sound, at the rate that was asked for', async () => {
  const { render } = await renderOwnFilm(client, 60)
  expect(render.error).toBeNull()
  const file = join(service.folder, 'render.mp4')
  await writeFile(file, await (await fetch(render.videoUrl!)).bytes())
  const { streams, complaints, pixels } = await judgeVideo(file)
  expect(complaints).toBe('')
  expect(streams).toMatchObject([
    { codec_name: 'h264', width: 320, height: 240, nb_read_frames: '120' },
    { codec_name: 'aac' },
  ])
  const pictures = Buffer.from(pixels, 'base64')
  const frameOf = (number: number) => pictures.subarray(number * 320 * 240 * 4)
  expect(redPixelsOf(frameOf(59))).toBeGreaterThan(300)
  expect(redPixelsOf(frameOf(60))).toBe(0)
})

test('a project and its collection show what was saved last, and when', async () => {
  const owner = await service.signIn('editing@kavrix.test')
  const shown = async () => {
    const { projects } = await owner.ask(projectsPageSchema, 'GET', 'projects?limit=1')
    const { collections } = await owner.ask(collectionsPageSchema, 'GET', 'collections')
    const { collectionId, posterUrl } = projects[0]!
    const around = collections.find((collection) => collection.collectionId === collectionId)!
    return { poster: new URL(posterUrl!).pathname, editedAt: around.updatedAt }
  }
  const before = await shown()
  const { renderPath } = await requestFilmOf(owner, await uploadTake(owner))
  expect((await shown()).editedAt > before.editedAt).toBe(true)
  // Nobody waits for this render any more; the picture comes without it.
  await owner.outcome('GET', `${renderPath}?urgency=none`)
  await expect
    .poll(async () => (await shown()).poster, { timeout: 170_000 })
    .not.toBe(before.poster)
})

test('a preview is whole, though it stood still while a download was made', async () => {
  const { projectId, renderPath } = await requestFilmOf(client, await uploadTake(client))
  const askFor = () => client.ask(projectRenderSchema, 'GET', `${renderPath}?urgency=preview`)
  await expect.poll(async () => (await askFor()).status, { timeout: 170_000 }).toBe('RENDERING')
  const order = { revision: (await askFor()).revision, fps: 60 }
  const { id } = await client.ask(
    projectRenderSchema,
    'POST',
    `projects/${projectId}/renders`,
    order,
  )
  expect(await askFor()).toMatchObject({ status: 'QUEUED', queuePosition: 1 })
  expect((await renderedFilm(client, `projects/${projectId}/renders/${id}`)).error).toBeNull()

  const render = await renderedFilm(client, renderPath)
  expect(render.error).toBeNull()
  const file = join(service.folder, 'preview.mp4')
  await writeFile(file, await (await fetch(render.videoUrl!)).bytes())
  const { streams, complaints } = await judgeVideo(file)
  expect(complaints).toBe('')
  expect(streams).toMatchObject([{ nb_read_frames: '60' }, { codec_name: 'aac' }])
})

/** It says that its video lasts eight seconds; the shape makes it one that can only be viewed. */
const olderProjectOf = (url: string) => {
  const style = { width: 320, height: 240, position: [160, 120], scale: [1, 1] }
  const span = { startTime: 0, duration: 8, rightTrim: 4 }
  const cut = { id: 'cut', type: 'video', mediaDataId: 'take', ...span, style }
  const shape = { id: 'dot', type: 'shape', startTime: 0, duration: 1, style }
  return {
    display: { width: 320, height: 240, backgroundColor: '#000000' },
    customData: [['specialLayers', { mainLayerId: 'main' }]],
    timeline: {
      fps: 30,
      layers: [
        { id: 'main', clips: [cut] },
        { id: 'shapes', clips: [shape] },
      ],
    },
    library: { media: [{ id: 'take', type: 'video/mp4', permanentUrl: url }] },
  }
}

test('a project of the older editor is rendered as the editor opens it', async () => {
  const owner = await service.signIn('older@kavrix.test')
  const { renderPath } = await requestRenderOf(owner, olderProjectOf(await uploadTake(owner)))
  const render = await renderedFilm(owner, renderPath)
  expect(render.error).toBeNull()
  const file = join(service.folder, 'older.mp4')
  await writeFile(file, await (await fetch(render.videoUrl!)).bytes())
  const { streams } = await judgeVideo(file)
  // The video lasts five seconds, so one is left of it.
  expect(streams).toMatchObject([{ nb_read_frames: '30' }, { codec_name: 'aac' }])
})

test('a document can not bring other people’s videos into a render', async () => {
  const stranger = await service.signIn('stranger@kavrix.test')
  const list = 'media?contentKind=VIDEO&limit=1'
  const { media } = await stranger.ask(mediaLibraryPageSchema, 'GET', list)
  const codes = [
    [media[0]!.url!, 'MEDIA_NOT_ALLOWED'],
    ['https://elsewhere.test/a.mp4', 'MEDIA_NOT_ALLOWED'],
    [`gs://../../${client.userId}/etc/passwd`, 'MEDIA_MISSING'],
  ] as const
  for (const [url, code] of codes) {
    expect((await renderFilmOf(client, url)).render.error?.code).toBe(code)
  }
})

test('a file that a document knows on a computer only is found once its owner has sent it', async () => {
  const owner = await service.signIn('owner@kavrix.test')
  const stranger = await service.signIn('other@kavrix.test')
  const bytes = await testVideo(5, 'libx264', 'mp4')
  const { contentHash } = await (await beginUpload(stranger, bytes)).finish()
  const { finish } = await beginUpload(owner, bytes)
  const source = { type: 'local', contentHash: contentHash! } as const
  const { renderPath } = await requestFilmOf(owner, source)
  expect(await owner.ask(projectRenderSchema, 'GET', renderPath)).toMatchObject({
    status: 'FAILED',
    error: { code: 'MEDIA_MISSING' },
  })
  await finish()
  expect((await renderFilmOf(owner, source)).render.error).toBeNull()
})

test('what the document itself holds, as animations of older projects, is in the render', async () => {
  const film = Buffer.from(await testVideo(5, 'libx264', 'mp4')).toString('base64')
  const { render } = await renderFilmOf(client, `data:video/mp4;base64,${film}`)
  expect(render.error).toBeNull()
})

test('a render that the service was making when it stopped is made after its next start', async () => {
  const first = await startTestService()
  const before = await first.signIn()
  const { renderPath } = await requestFilmOf(before, await uploadTake(before))
  const statusOf = async () => (await before.ask(projectRenderSchema, 'GET', renderPath)).status
  await expect.poll(statusOf, { timeout: 170_000, interval: 10 }).toBe('RENDERING')
  await first.service.stop()

  await using second = await startTestService(first.folder)
  const render = await renderedFilm(await second.signIn(), renderPath)
  expect(render.error).toBeNull()
  expect((await fetch(render.videoUrl!)).ok).toBe(true)
})
