import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type {
  DesktopExportCreation,
  DesktopLinkDownloadOutcome,
  DesktopMediaFile,
  DesktopUploadSource,
} from '@kavrix/desktop-bridge'
import {
  soundFixture,
  standInYtDlp,
  startYtDlpReleaseHost,
  videoFixture,
} from '@kavrix/desktop-media/testing'
import type { YtDlpReleaseHost } from '@kavrix/desktop-media/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startBareApplication } from './bare-application.ts'
import type { BareApplication } from './bare-application.ts'

let folder: string
let application: BareApplication
let releaseHost: YtDlpReleaseHost

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-local-media-'))
  const program = standInYtDlp({ mediaPath: await videoFixture(), title: 'A linked video' })
  releaseHost = await startYtDlpReleaseHost({ tag: '2026.12.01', program })
  application = await startBareApplication(folder, { CODE_HOST_URL: releaseHost.url })
})

afterAll(async () => {
  await application[Symbol.asyncDispose]()
  releaseHost.close()
  await rm(folder, { recursive: true, force: true })
})

/** Runs a line in the page's console and gives what it answers. */
const ask = async <Answer>(script: string): Promise<Answer> =>
  (await application.page.evaluate(script)) as Answer

const dropFiles = async (files: string[]): Promise<DesktopMediaFile[]> => {
  await ask(`document.addEventListener('dragover', (event) => event.preventDefault())
    document.addEventListener('drop', (event) => {
      event.preventDefault()
      window.dropped = kavrixDesktop.media.register([...event.dataTransfer.files])
    }, { once: true })`)
  const session = await application.page.context().newCDPSession(application.page)
  const data = { items: [], files, dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await session.send('Input.dispatchDragEvent', { type, x: 100, y: 100, data })
  }
  return ask('window.dropped')
}

/** Seeks to the middle, and tells the length and the size at which the page shows it. */
const play = (url: string) =>
  ask<number[]>(`new Promise((resolve, reject) => {
    const video = document.createElement('video')
    video.onerror = () => reject(new Error(video.error.message))
    video.onloadedmetadata = () => { video.currentTime = 0.5 }
    video.onseeked = () =>
      resolve([Math.round(video.duration), video.videoWidth, video.videoHeight])
    video.src = ${JSON.stringify(url)}
  })`)

test('dropped files play, give upload sources and survive a restart', async () => {
  const quickTime = await videoFixture({ extension: '.mov' })
  const phoneVideo = await videoFixture({ rotation: 90, audioCodec: 'libopus' })
  const files = await dropFiles([quickTime, phoneVideo, await soundFixture()])
  expect(files.map(({ kind }) => kind)).toEqual(['video', 'video', 'audio'])
  const shown = []
  for (const { url } of files) shown.push(await play(url))
  expect(shown).toEqual([
    [1, 320, 180],
    [1, 180, 320],
    [1, 0, 0],
  ])
  const range = `fetch(${JSON.stringify(files[0]!.url)}, { headers: { Range: 'bytes=4-7' } })`
  expect(await ask(`${range}.then((response) => response.text())`)).toBe('ftyp')

  await application.restart()
  expect((await ask<DesktopMediaFile[]>('kavrixDesktop.media.list()')).length).toBe(3)
  for (const [index, { hash }] of files.entries()) {
    const located = await ask<DesktopMediaFile>(`kavrixDesktop.media.locate('${hash}')`)
    expect(await play(located.url)).toEqual(shown[index])
    const source = await ask<DesktopUploadSource>(`kavrixDesktop.media.uploadSource('${hash}')`)
    expect(source.kind).toBe(index === 2 ? 'original' : 'copy')
    if (source.kind === 'copy') expect(await play(source.copy.url)).toEqual(shown[index])
  }
})

const download = (videoId: string, cancelPhase = '') =>
  ask<{ outcome: DesktopLinkDownloadOutcome; phases: string[] }>(`(async () => {
    const jobId = crypto.randomUUID()
    const phases = new Set()
    const stop = kavrixDesktop.youtube.onProgress(({ phase }) => {
      phases.add(phase)
      if (phase === '${cancelPhase}') kavrixDesktop.youtube.cancel(jobId)
    })
    const url = 'https://youtu.be/${videoId}'
    const outcome = await kavrixDesktop.youtube.download({ jobId, url })
    stop()
    return { outcome, phases: [...phases] }
  })()`)

test('a link is downloaded with progress, and can be cancelled', async () => {
  const cancelled = await download('endless', 'video')
  expect(cancelled.outcome).toMatchObject({ kind: 'failed', failure: { code: 'cancelled' } })

  const { outcome, phases } = await download('abc')
  expect(phases).toEqual(['preparing', 'video', 'audio', 'merge', 'registering'])
  if (outcome.kind === 'failed') throw new Error(outcome.failure.message)
  expect(outcome.media.name).toBe('A linked video [abc].mp4')
  expect(outcome.media.path).toContain(join(application.home, 'Videos/Kavrix/YouTube'))
  expect(await play(outcome.media.url)).toEqual([1, 320, 180])
})

test('export files are written, closed and aborted', async () => {
  const create = "kavrixDesktop.exportFiles.createInDownloads('video.mp4')"
  const creations = [
    await ask<DesktopExportCreation>(create),
    await ask<DesktopExportCreation>(create),
  ]
  const [finished, unfinished] = creations.map((creation) => {
    if (creation.kind === 'failed') throw new Error(creation.failure.message)
    return creation.file
  })
  const write = (id: string, text: string, position: number) =>
    ask(
      `kavrixDesktop.exportFiles.write('${id}', new TextEncoder().encode('${text}'), ${position})`,
    )
  await Promise.all([write(finished!.id, 'world', 6), write(finished!.id, 'hello ', 0)])
  await write(unfinished!.id, 'half', 0)
  await ask(`kavrixDesktop.exportFiles.abort('${unfinished!.id}')`)
  const { path } = await ask<{ path: string }>(`kavrixDesktop.exportFiles.close('${finished!.id}')`)
  expect(await readFile(path, 'utf8')).toBe('hello world')
  expect(await readdir(join(application.home, 'Downloads'))).toEqual(['video.mp4'])
})
