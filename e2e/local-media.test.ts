/*
 * Drives the whole desktop application through its page and checks how files of this computer are
 * taken in, uploaded, rendered and exported. Several helpers are handed to page.evaluate, which
 * sends their source text to the page, so they can use only their argument and the page's globals,
 * never an import or another helper. Files arrive through the input that chooseFiles adds,
 * registerChosen turns them into media, and later steps refer to those by url or hash. Each test
 * opens an application of its own, which "await using" ends even when an expectation fails.
 */
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { DesktopBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'
import {
  ffmpegFixture,
  judgeVideo,
  soundFixture,
  temporaryFolder,
  videoFixture,
} from '@kavrix/desktop-media/testing'
import { project, video } from '@kavrix/editor-document/testing'
import type {
  MediaRecord,
  Project,
  ProjectRender,
  ProjectsPage,
  UploadsAnswer,
  UploadTarget,
} from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf, reviseProject, type ServiceReader } from './service-reader.ts'

// What these functions name exists in the page, where they run.
declare const kavrixDesktop: DesktopBridge
/**
 * Declares no more of the DOM than the page functions below touch. It produces no code, so a
 * function that needs another member has to have it added here to type-check.
 */
declare const document: {
  createElement(name: 'video'): {
    src: string
    videoWidth: number
    videoHeight: number
    onloadeddata: () => void
    onerror: () => void
  }
  /**
   * An iterable of never fits whatever file type register accepts, so no File type is needed here.
   */
  getElementById(id: string): { files: Iterable<never> }
}

/**
 * Needs chooseFiles to have run on this page first. The lookup takes the first element with that
 * id, so choosing a second time without a new page would register the first choice again.
 */
const registerChosen = (): Promise<DesktopMediaFile[]> =>
  kavrixDesktop.media.register([...document.getElementById('chosen').files])

/**
 * Both ends of a range are inclusive, so 10-19 is ten bytes. A server that honours it answers 206
 * with ten bytes, while one that ignores it would answer 200 with the whole file.
 */
const readRanges = (urls: string[]): Promise<[number, string | null][]> =>
  Promise.all(
    urls.map(async (url) => {
      const answer = await fetch(url, { headers: { Range: 'bytes=10-19' } })
      const { byteLength } = await answer.arrayBuffer()
      return [answer.status, `${byteLength}`]
    }),
  )

/**
 * Waits for the first decoded frame, so a codec that the page cannot play rejects instead of
 * giving a size.
 */
const sizeWhenPlaying = (url: string): Promise<number[]> =>
  new Promise((resolve, reject) => {
    const video = document.createElement('video')
    video.onloadeddata = () => resolve([video.videoWidth, video.videoHeight])
    video.onerror = () => reject(new Error('The video does not play'))
    video.src = url
  })

test('files of every kind become playable, are ready to upload and outlast a restart', async () => {
  await using kavrix = await openKavrix()
  await kavrix.chooseFiles([
    await videoFixture({ extension: '.mov', rotation: 90 }),
    await videoFixture({ videoCodec: 'libx265' }),
    await soundFixture(),
  ])
  const files = await kavrix.page.evaluate(registerChosen)
  expect(files.map(({ kind }) => kind)).toEqual(['video', 'video', 'audio'])
  const urls = files.map(({ url }) => url)
  expect(await kavrix.page.evaluate(readRanges, urls)).toEqual(urls.map(() => [206, '10']))
  // The element reports the size after rotation: the .mov turned by 90 degrees gives 180 by 320,
  // while the unturned second file gives 320 by 180 below.
  expect(await kavrix.page.evaluate(sizeWhenPlaying, urls[0]!)).toEqual([180, 320])
  const { hash } = files[1]!
  const source = await kavrix.page.evaluate((h) => kavrixDesktop.media.uploadSource(h), hash)
  expect(source).toMatchObject({ kind: 'copy', copy: { width: 320, original: { hash } } })

  const page = await kavrix.restart()
  // Only the hash is carried over the restart, so the new url has to come from what the
  // application kept on disk.
  const located = await page.evaluate((h) => kavrixDesktop.media.locate(h), hash)
  expect(await page.evaluate(sizeWhenPlaying, located!.url)).toEqual([320, 180])
})

/** As fine as print on a screen: in a smaller copy they run into one grey. */
const STRIPES = "color=s=1920x1080:r=10:d=1,geq=lum='255*mod(X,2)':cb=128:cr=128"

/**
 * Runs in the page and takes one tuple, as evaluate passes a single argument. The first request
 * opens the upload, and its location header says where the bytes go.
 */
const sendFile = async ([from, { url, method, headers }]: [string, UploadTarget]) => {
  const bytes = await (await fetch(from)).blob()
  const opened = await fetch(url, { method, headers })
  // The last position is inclusive: 1000 bytes are announced as "bytes 0-999/1000".
  const range = `bytes 0-${bytes.size - 1}/${bytes.size}`
  // Resolving against the upload's own url lets the location be relative or absolute.
  await fetch(new URL(opened.headers.get('location')!, url), {
    method: 'PUT',
    headers: { 'content-range': range },
    body: bytes,
  })
}

/**
 * Follows the order the service needs: announce the copy, send its bytes to the address in the
 * ticket, then report completion. The hash and size announced are those of the light copy, not of
 * the file that was chosen.
 */
async function uploadLightCopy(page: Page, read: ServiceReader): Promise<MediaRecord> {
  const [file] = await page.evaluate(registerChosen)
  const source = await page.evaluate((hash) => kavrixDesktop.media.uploadSource(hash), file!.hash)
  if (source.kind !== 'copy') throw new Error('The video got no light copy')
  const { hash: contentHash, sizeBytes, mimeType: contentType, url } = source.copy
  const announced = { fileName: 'screen.mp4', contentType, sizeBytes, contentHash, probe: null }
  const uploads = { method: 'POST', body: { files: [announced] } }
  const [ticket] = (await read<UploadsAnswer>('media/uploads', uploads)).files
  await page.evaluate(sendFile, [url, ticket!.upload!] as [string, UploadTarget])
  return read(`media/${ticket!.media.mediaId}/upload-completed`, { method: 'POST', body: {} })
}

/**
 * Renders the newest revision, so a revision must be saved before this is called. A failed render
 * is returned too, which lets the caller show its error instead of running into the timeout.
 */
async function renderOf(read: ServiceReader, projectId: string): Promise<ProjectRender> {
  const { headRevision: revision } = await read<Project>(`projects/${projectId}`)
  const renders = `projects/${projectId}/renders`
  const { id } = await read<ProjectRender>(renders, { method: 'POST', body: { revision, fps: 30 } })
  const current = () => read<ProjectRender>(`${renders}/${id}`)
  const statusOf = async () => (await current()).status
  await expect.poll(statusOf, { timeout: 240_000 }).toMatch(/READY|FAILED/)
  return current()
}

test('a render is as sharp as the file on this computer', { timeout: 360_000 }, async () => {
  await using kavrix = await openKavrix()
  await kavrix.signIn('sharp@kavrix.test')
  const { page } = kavrix
  const read = await readerOf(page)
  const screen = ['-f', 'lavfi', '-i', STRIPES, '-pix_fmt', 'yuv420p']
  await kavrix.chooseFiles([await ffmpegFixture('.mp4', screen)])
  const { url, contentHash } = await uploadLightCopy(page, read)

  const { projects } = await read<ProjectsPage>('projects?limit=1')
  const { projectId } = projects[0]!
  const display = { width: 320, height: 180, backgroundColor: '#000000' }
  // Keeps the picture at its full 1920 by 1080 around the middle of a 320 by 180 display. Only a
  // sixth of its width shows, and one pixel of the file meets one pixel of the render, so the
  // stripes survive only if the full file is used.
  const transform = { x: 160, y: 90, width: 1920, height: 1080 }
  await reviseProject(page, read, await read(`projects/${projectId}`), () => ({
    project: project({ main: [video('screen', 0, 0.5, { transform })] }, { display }),
    media: [
      {
        id: 'film',
        kind: 'video',
        source: { type: 'media-storage', contentHash: contentHash!, url: url! },
      },
    ],
  }))
  const { videoUrl, error } = await renderOf(read, projectId)
  expect(error).toBeNull()
  // Spreads the bytes into a plain array so that they can be handed back from the page as a simple
  // value.
  const bytes = await page.evaluate(
    async (address) => [...new Uint8Array(await (await fetch(address)).arrayBuffer())],
    videoUrl!,
  )
  const file = join(await temporaryFolder(), 'render.mp4')
  await writeFile(file, Buffer.from(bytes))
  // Skips 90 rows of 320 pixels with four bytes each, 115200 bytes, to start at the middle row.
  // Below, 4 * pixel picks the first channel of each pixel in that row.
  const row = Buffer.from((await judgeVideo(file)).pixels, 'base64').subarray(320 * 90 * 4)
  const [darkest, brightest] = [Math.min, Math.max].map((pick) =>
    pick(...Array.from({ length: 320 }, (_, pixel) => row[4 * pixel]!)),
  )
  // Neighbouring columns are drawn as 0 and 255, so a sharp render keeps them far apart even after
  // lossy encoding, while averaged stripes would differ little.
  expect(brightest! - darkest!).toBeGreaterThan(150)
})

test('an exported file appears whole, and an aborted one not at all', async () => {
  await using kavrix = await openKavrix()
  const exported = await kavrix.page.evaluate(async () => {
    const { exportFiles } = kavrixDesktop
    const create = async (name: string) => {
      const created = await exportFiles.createInDownloads(name)
      if (created.kind !== 'created') throw new Error(created.failure.message)
      return created.file
    }
    const kept = await create('Trip.mp4')
    // The second half is written first, at offset 3, so the expected 1 to 6 come out only if the
    // position counts and not the order of the calls.
    await exportFiles.write(kept.id, new Uint8Array([4, 5, 6]), 3)
    await exportFiles.write(kept.id, new Uint8Array([1, 2, 3]), 0)
    // Takes the same name while the first file is still open, so the two must not end up sharing
    // one file.
    const dropped = await create('Trip.mp4')
    await exportFiles.write(dropped.id, new Uint8Array(100), 0)
    await exportFiles.abort(dropped.id)
    return exportFiles.close(kept.id)
  })
  expect([...(await readFile(exported.path))]).toEqual([1, 2, 3, 4, 5, 6])
  // Lists the folder that holds the exported file. It starts empty for each application, so a
  // single entry means that the aborted export left nothing behind.
  expect((await readdir(new URL('.', `file://${exported.path}`))).length).toBe(1)
})
