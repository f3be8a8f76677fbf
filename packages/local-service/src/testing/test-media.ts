import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { type MediaRecord, mediaRecordSchema, uploadsAnswerSchema } from '@kavrix/service-records'
import { createMediaTools } from '../media/media-tools.ts'
import type { TestClient } from './test-service.ts'

const CACHE = join(tmpdir(), 'kavrix-service-test-media')

/** A test picture with a tone, made once and kept outside the checkout. */
export function testVideo(seconds: number, codec = 'libx264', container = 'mkv'): Buffer {
  const path = join(CACHE, `${codec}-${seconds}.${container}`)
  if (!existsSync(path)) {
    mkdirSync(CACHE, { recursive: true })
    const inputs = [`testsrc2=s=320x180:r=25:d=${seconds}`, `sine=440:d=${seconds}`]
    const sources = inputs.flatMap((input) => ['-f', 'lavfi', '-i', input])
    const made = `${path}.${process.pid}.${container}`
    execFileSync('ffmpeg', ['-v', 'error', '-y', ...sources, '-c:v', codec, made])
    renameSync(made, path)
  }
  return readFileSync(path)
}

/** Announces a file; `finish` then stores its bytes and completes the upload. */
export async function beginUpload(client: TestClient, bytes: Buffer, fileName = 'take.mkv') {
  const file = { fileName, contentType: 'video/x-matroska', sizeBytes: bytes.length, probe: null }
  const answer = await client.ask(uploadsAnswerSchema, 'POST', 'media/uploads', {
    files: [{ ...file, contentHash: `hash-${bytes.length}` }],
  })
  const { media, upload } = answer.files[0]!
  return {
    media,
    finish: async (): Promise<MediaRecord> => {
      const { url, method, headers } = upload!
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

/** What ffprobe finds in a file that the service serves. */
export const probeAddress = (url: string) =>
  createMediaTools(new AbortController().signal).probe(url, [])

/** A WebM as a page records it: written to a pipe, it names no duration. */
export function slicedRecording(seconds: number): Buffer {
  const inputs = [`testsrc2=s=160x90:r=10:d=${seconds}`, `sine=440:d=${seconds}`].flatMap(
    (source) => ['-f', 'lavfi', '-i', source],
  )
  return execFileSync('ffmpeg', [
    '-v',
    'error',
    ...inputs,
    '-c:v',
    'libvpx',
    '-live',
    '1',
    '-f',
    'webm',
    '-',
  ])
}
