import { copyFile, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { ffmpegFixture, judgeVideo } from '@kavrix/desktop-media/testing'
import { type ProjectRender, projectRenderSchema } from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { renderedFilm, renderFilmOf } from '../testing/test-film.ts'
import { beginUpload, listOriginal, testVideo } from '../testing/test-media.ts'
import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient
let original: string

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
  original = join(service.folder, 'talk.mp4')
})
afterAll(() => service[Symbol.asyncDispose]())

/** All blue, which its copy is not. */
async function makeOriginal(): Promise<void> {
  const sources = ['color=blue:s=640x360:r=25:d=5', 'sine=440:d=5']
  const inputs = sources.flatMap((source) => ['-f', 'lavfi', '-i', source])
  await copyFile(await ffmpegFixture('.mp4', [...inputs, '-pix_fmt', 'yuv420p']), original)
}

/** Uploads what passes for a copy of the original. */
async function uploadCopy(): Promise<string> {
  const copy = await testVideo(5, 'libx264', 'mp4')
  const { media, finish } = await beginUpload(client, copy, 'take.mp4')
  await listOriginal(service.folder, media.contentHash, original)
  return (await finish()).url!
}

async function showsOriginal({ videoUrl, error }: ProjectRender): Promise<boolean> {
  expect(error).toBeNull()
  const file = join(service.folder, 'render.mp4')
  await writeFile(file, await (await fetch(videoUrl!)).bytes())
  const middle = 4 * (320 * 120 + 160)
  const pixels = Buffer.from((await judgeVideo(file)).pixels, 'base64').subarray(middle)
  return pixels[0]! < 50 && pixels[1]! < 50 && pixels[2]! > 200
}

test(
  'a render shows the original, and is made anew once the original is back',
  { timeout: 360_000 },
  async () => {
    await makeOriginal()
    const url = await uploadCopy()
    await rm(original)
    const { projectId, render } = await renderFilmOf(client, url)
    expect(await showsOriginal(render)).toBe(false)

    const { revision, fps } = render
    const renders = `projects/${projectId}/renders`
    const askAgain = () => client.ask(projectRenderSchema, 'POST', renders, { revision, fps })
    expect((await askAgain()).id).toBe(render.id)
    await makeOriginal()
    const [again, atOnce] = await Promise.all([askAgain(), askAgain()])
    expect(again.id).not.toBe(render.id)
    expect(atOnce.id).toBe(again.id)
    expect(await showsOriginal(await renderedFilm(client, `${renders}/${again.id}`))).toBe(true)
    await rm(original)
    expect((await askAgain()).id).toBe(again.id)
  },
)

test('a render shows the copy of an original whose frames cannot be decoded', async () => {
  await makeOriginal()
  const bytes = await readFile(original)
  const frames = [bytes.indexOf('mdat') + 2_000, bytes.indexOf('moov') - 4] as const
  await writeFile(original, bytes.fill(0xff, ...frames))
  expect(await showsOriginal((await renderFilmOf(client, await uploadCopy())).render)).toBe(false)
})
