import { readFile, stat, writeFile } from 'node:fs/promises'
import { extname, join } from 'node:path'

import { ffmpegFixture } from '@kavrix/desktop-media/testing'
import { type MediaRecord, mediaRecordSchema, uploadsAnswerSchema } from '@kavrix/service-records'

import { createMediaTools } from '../media/media-tools.ts'
import type { TestClient } from './test-service.ts'

const encoded = async (
  container: string,
  picture: string,
  seconds: number,
  options: readonly string[],
): Promise<Buffer> => {
  const sources = ['-f', 'lavfi', '-i', `testsrc2=${picture}:d=${seconds}`]
  const tone = ['-f', 'lavfi', '-i', `sine=440:d=${seconds}`]
  return readFile(await ffmpegFixture(`.${container}`, [...sources, ...tone, ...options]))
}

/** Played as it is, and without a sound that somebody would have to listen to. */
export const silentVideo = async (seconds: number): Promise<Buffer> => {
  const source = ['-f', 'lavfi', '-i', `testsrc2=s=160x90:r=10:d=${seconds}`]
  const form = ['-c:v', 'libx264', '-pix_fmt', 'yuv420p']
  return readFile(await ffmpegFixture('.mp4', [...source, ...form]))
}

export const movingPicture = async (): Promise<Buffer> =>
  readFile(await ffmpegFixture('.gif', ['-f', 'lavfi', '-i', 'testsrc2=s=80x60:r=5:d=1']))

/** A test picture with a tone. */
export const testVideo = (seconds: number, codec = 'libx264', container = 'mkv') =>
  encoded(container, 's=320x180:r=25', seconds, ['-c:v', codec])

/** A film with the sound of this ffmpeg source, and as long. */
export async function filmWithSound(source: string): Promise<Buffer> {
  const sources = ['testsrc2=s=160x90:r=10', source].flatMap((each) => ['-f', 'lavfi', '-i', each])
  return readFile(await ffmpegFixture('.mp4', [...sources, '-c:v', 'libx264', '-shortest']))
}

/** A WebM as a page records it, which names no duration. */
export const slicedRecording = (seconds: number) =>
  encoded('webm', 's=160x90:r=10', seconds, ['-c:v', 'libvpx', '-live', '1'])

const PICTURE_TYPES: Record<string, string> = {
  '.gif': 'image/gif',
  '.jpg': 'image/jpeg',
  '.svg': 'image/svg+xml',
}

/** Announces a file; `finish` then stores its bytes and completes the upload. */
export async function beginUpload(
  client: TestClient,
  bytes: Buffer,
  fileName = 'take.mkv',
  contentType = PICTURE_TYPES[extname(fileName)] ?? 'video/x-matroska',
) {
  const file = { fileName, contentType, sizeBytes: bytes.length, probe: null }
  const answer = await client.ask(uploadsAnswerSchema, 'POST', 'media/uploads', {
    files: [{ ...file, contentHash: `hash-${bytes.length}` }],
  })
  const { media, upload } = answer.files[0]!
  return {
    media,
    finish: async (): Promise<MediaRecord> => {
      // The service has the file already.
      if (!upload) return media
      const { url, method, headers } = upload
      const opened = await fetch(url, { method, headers })
      await fetch(new URL(opened.headers.get('location')!, url), {
        method: 'PUT',
        headers: { 'content-range': `bytes 0-${bytes.length - 1}/${bytes.length}` },
        body: new Uint8Array(bytes),
      })
      const path = `media/${media.mediaId}/upload-completed`
      return client.ask(mediaRecordSchema, 'POST', path)
    },
  }
}

/** Writes into the application's lists that the copy with this hash was made from the file. */
export async function listOriginal(folder: string, copyHash: unknown, path: string): Promise<void> {
  const copies = [{ hash: copyHash, original: { hash: path } }]
  const { size: sizeBytes } = await stat(path)
  const entries = [{ hash: path, path, sizeBytes, mimeType: 'video/mp4' }]
  await writeFile(join(folder, 'upload-copies.json'), JSON.stringify({ copies }))
  await writeFile(join(folder, 'media-registry.json'), JSON.stringify({ entries }))
}

/** What ffprobe finds in a file that the service serves. */
export const probeAddress = (url: string) =>
  createMediaTools(new AbortController().signal).probe(url, [])
