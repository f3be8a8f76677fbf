/*
 * Makes a small file for each extension in the accept lists, uploads them together through the
 * queue and checks what the service makes of each. The extensions are read from the lists
 * themselves, so a format added there is tested too, made with the default film recipe unless it
 * has its own. Documents and damaged files go along with different outcomes expected.
 */
import { readFile } from 'node:fs/promises'

import { ffmpegFixture } from '@kavrix/desktop-media/testing'
import { expect, onTestFinished, test } from 'vitest'

import { startTestService } from '../../../foundation/api/testing/signed-in-domain.ts'
import { exchangeOverFetch } from '../../../foundation/api/testing/storage-over-fetch.ts'
import { createResumableUploads } from '../../../foundation/api/uploads/resumable-uploads.ts'
import {
  isAcceptedResourceFile,
  RESOURCE_ACCEPT,
  VISUAL_MEDIA_ACCEPT,
} from '../files/media-formats.ts'
import { createMediaUploadQueue } from './media-upload-queue.ts'
import type { UploadItem } from './upload-item.ts'

/**
 * At 25 frames a second, 0.2 s makes five frames.
 */
const PICTURE = ['-f', 'lavfi', '-i', 'testsrc2=s=160x96:r=25:d=0.2']
const TONE = ['-f', 'lavfi', '-i', 'sine=sample_rate=48000:d=0.2']
const STILL = [...PICTURE, '-frames:v', '1']
const FILM = [...PICTURE, ...TONE]
/**
 * Names the codecs outright instead of leaving them to ffmpeg's choice for the container.
 */
const PHONE_FILM = [...FILM, '-c:v', 'libx264', '-c:a', 'aac']

/** By extension, the ffmpeg arguments for a file of each format that is no usual film. */
const RECIPES: Record<string, string[]> = {
  ...Object.fromEntries(
    ['mp3', 'm4a', 'aac', 'wav', 'aif', 'aiff', 'flac', 'ogg', 'oga', 'opus', 'ac3'].map(
      (extension) => [extension, TONE],
    ),
  ),
  ...Object.fromEntries(['jpg', 'jpeg', 'webp', 'bmp'].map((extension) => [extension, STILL])),
  weba: [...TONE, '-f', 'webm'],
  // Moving, as some stickers are.
  png: [...PICTURE, '-f', 'apng'],
  gif: PICTURE,
  avif: [...STILL, '-c:v', 'libaom-av1', '-still-picture', '1'],
  m2v: PICTURE,
  qt: [...FILM, '-f', 'mov'],
  '3gp': PHONE_FILM,
  '3g2': PHONE_FILM,
}

const DOCUMENTS = ['svg', 'pdf']

const fileOf = async (extension: string): Promise<File> => {
  // A document holds nothing but the letters of its extension, as it is only expected to be kept,
  // not played.
  const bytes = DOCUMENTS.includes(extension)
    ? Buffer.from(extension)
    : await readFile(await ffmpegFixture(`.${extension}`, RECIPES[extension] ?? FILM))
  // Without a type, as browsers hand over what they don't know.
  return new File([new Uint8Array(bytes)], `a.${extension}`)
}

test('the service reads each format that is offered, and says so of what it cannot read', async () => {
  const service = await startTestService()
  onTestFinished(service.stop)
  const media = (await service.signIn('formats@example.com')).getMediaContext()
  const transport = createResumableUploads({ exchange: exchangeOverFetch })
  const options = { media, acceptsFile: isAcceptedResourceFile }
  const queue = createMediaUploadQueue(options, { transport })
  onTestFinished(queue.dispose)

  // The lists may overlap, so the set below keeps one of each extension; entries without a leading
  // dot are left out.
  const accepted = `${RESOURCE_ACCEPT},${VISUAL_MEDIA_ACCEPT}`.split(',')
  const extensions = new Set(accepted.filter((each) => each.startsWith('.')))
  const offered = await Promise.all([...extensions].map((each) => fileOf(each.slice(1))))
  const damaged = ['damaged.bmp', 'damaged.mp3', 'damaged.mp4']
  // Each damaged file contains just its own name as text: the extension gets it accepted and
  // uploaded, and the failure is expected from transcoding.
  queue.enqueue([...offered, ...damaged.map((name) => new File([name], name))])

  const outcomeOf = async ({ file, mediaId, state }: UploadItem): Promise<[string, string]> => {
    // Until an item is uploaded its queue status stands in, so the poll goes on.
    if (state.status !== 'uploaded') return [file.name, state.status]
    const { playable, transcoding } = await media.get(mediaId!)
    return [file.name, playable ? 'playable' : (transcoding?.status ?? 'kept')]
  }
  const outcomes = async () =>
    Object.fromEntries(await Promise.all(queue.getItems().map(outcomeOf)))
  // The order of the spreads matters: a document's "kept" replaces the "playable" set for the
  // offered files. The poll gives up after nine minutes, before the test's own ten, so a failure
  // shows the outcomes that differ.
  await expect.poll(outcomes, { timeout: 540_000, interval: 500 }).toEqual({
    ...Object.fromEntries(offered.map(({ name }) => [name, 'playable'])),
    ...Object.fromEntries(DOCUMENTS.map((extension) => [`a.${extension}`, 'kept'])),
    ...Object.fromEntries(damaged.map((name) => [name, 'FAILED'])),
  })
}, 600_000)
