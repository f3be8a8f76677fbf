import { readdir, readFile } from 'node:fs/promises'

import type { DesktopBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'
import { soundFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'

// What these functions name exists in the page, where they run.
declare const kavrixDesktop: DesktopBridge
declare const document: {
  createElement(name: 'video'): {
    src: string
    videoWidth: number
    videoHeight: number
    onloadeddata: () => void
    onerror: () => void
  }
  getElementById(id: string): { files: Iterable<never> }
}

const registerChosen = (): Promise<DesktopMediaFile[]> =>
  kavrixDesktop.media.register([...document.getElementById('chosen').files])

const readRanges = (urls: string[]): Promise<[number, string | null][]> =>
  Promise.all(
    urls.map(async (url) => {
      const answer = await fetch(url, { headers: { Range: 'bytes=10-19' } })
      const { byteLength } = await answer.arrayBuffer()
      return [answer.status, `${byteLength}`]
    }),
  )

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
  expect(await kavrix.page.evaluate(sizeWhenPlaying, urls[0]!)).toEqual([180, 320])
  const { hash } = files[1]!
  const source = await kavrix.page.evaluate((h) => kavrixDesktop.media.uploadSource(h), hash)
  expect(source).toMatchObject({ kind: 'copy', copy: { width: 320, original: { hash } } })

  const page = await kavrix.restart()
  const located = await page.evaluate((h) => kavrixDesktop.media.locate(h), hash)
  expect(await page.evaluate(sizeWhenPlaying, located!.url)).toEqual([320, 180])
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
    await exportFiles.write(kept.id, new Uint8Array([4, 5, 6]), 3)
    await exportFiles.write(kept.id, new Uint8Array([1, 2, 3]), 0)
    const dropped = await create('Trip.mp4')
    await exportFiles.write(dropped.id, new Uint8Array(100), 0)
    await exportFiles.abort(dropped.id)
    return exportFiles.close(kept.id)
  })
  expect([...(await readFile(exported.path))]).toEqual([1, 2, 3, 4, 5, 6])
  expect((await readdir(new URL('.', `file://${exported.path}`))).length).toBe(1)
})
