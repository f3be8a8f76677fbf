/*
 * Measures how long it takes to open long files, each against a baseline of its kind: ffprobe's
 * time for the MP4, a plain fetch for files that are read whole, and a walk through the packets
 * with mediabunny for the MP3. Each opening gets a fresh source, except where the stored index is
 * what counts and one source is read twice.
 */
import { ALL_FORMATS, BlobSource, EncodedPacketSink, Input } from 'mediabunny'

import { openAudioAsset } from '../../packages/engine/engine/src/containers/index.ts'
import { readVideoMetadata } from '../../packages/engine/engine/src/containers/read-video-metadata.ts'
import { openVideoIndex } from '../../packages/engine/engine/src/index.ts'
import { compare, fetchWhole, freshSource, ratioLine, secondsOf } from './comparing.page.ts'
import type { Plan } from './plan.page.ts'

/**
 * Returns the work without starting it, so that each run makes its own source and later rounds
 * start as cold as the first.
 */
const open = (url: string) => async (): Promise<void> => {
  const source = freshSource(url)
  await openVideoIndex({ assetId: 'long', key: source.id, source })
}

const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => {
    setTimeout(resolve, milliseconds)
  })

export const measureMp4 = async ({ urls, probeSeconds }: Plan): Promise<string[]> => {
  const first = Math.min(await secondsOf(open(urls.mp4)), await secondsOf(open(urls.mp4)))
  const source = freshSource(urls.mp4)
  // Not timed: it is there to have the index stored under this source's id, which the timed read
  // below passes again.
  await readVideoMetadata(source.id, source, 'video')
  // The index is written behind the back of whoever opened the file.
  await wait(2000)
  const again = await secondsOf(() => readVideoMetadata(source.id, source, 'video'))
  return [
    ratioLine('opening a long MP4, relative to ffprobe', first, probeSeconds),
    ratioLine('opening it again from the stored index', again, probeSeconds),
  ]
}

/** These have no table of their samples, so the whole file is read. */
export const measureLongFiles = async ({ urls, isFull }: Plan): Promise<string[]> => {
  const rounds = isFull ? 1 : 3
  const lines: string[] = []
  for (const [name, url] of [
    ['WebM', urls.webm],
    ['fragmented MP4', urls.fragments],
  ] as const) {
    const title = `opening a long ${name}, relative to fetching it`
    lines.push(await compare(title, open(url), () => fetchWhole(url), rounds))
  }
  return lines
}

const walkWithToolkit = async (url: string): Promise<void> => {
  // The fetch belongs to the timed work, just as reading the source does on the other side.
  const blob = await (await fetch(url)).blob()
  const input = new Input({ formats: ALL_FORMATS, source: new BlobSource(blob) })
  const sink = new EncodedPacketSink((await input.getPrimaryAudioTrack())!)
  let packet = await sink.getFirstPacket()
  // Steps from packet to packet without decoding; the sink answers null after the last one, which
  // ends the loop.
  while (packet) packet = await sink.getNextPacket(packet)
  input.dispose()
}

export const measureAudioFile = async ({ urls }: Plan): Promise<string[]> => {
  const openSong = async (): Promise<void> => {
    const source = freshSource(urls.mp3)
    await openAudioAsset({ assetId: 'song', key: source.id, source })
  }
  const title = 'opening a long MP3, relative to the toolkit alone'
  return [await compare(title, openSong, () => walkWithToolkit(urls.mp3), 2)]
}
