import { execFile } from 'node:child_process'
import { createHash, randomUUID } from 'node:crypto'
import { mkdir, open, rename, rm, stat, truncate, copyFile, writeFile } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { promisify } from 'node:util'

import { FRAME_NUMBER_BITS } from './frame-number.ts'
import { groupSoundPackets } from './grouped-sound.ts'
import { replaceEditLists, type EditSegment } from './mp4-edit-segments.ts'
import { callSoundMain, forgetFrameRate, turnPhoto, turnPicture } from './stored-facts.ts'

const run = promisify(execFile)

const CACHE_FOLDER = join(import.meta.dirname, '../../../../.cache/media')

const exists = async (path: string): Promise<boolean> =>
  stat(path).then(
    () => true,
    () => false,
  )

/** Tests run side by side, so a file is made under its own name and appears whole. */
const cached = async (
  key: unknown,
  extension: string,
  make: (path: string) => Promise<unknown>,
): Promise<string> => {
  const digest = createHash('sha256').update(JSON.stringify(key)).digest('hex').slice(0, 24)
  const path = join(CACHE_FOLDER, `${digest}${extension}`)
  if (await exists(path)) return path
  await mkdir(CACHE_FOLDER, { recursive: true })
  const unfinished = join(CACHE_FOLDER, `${randomUUID()}${extension}`)
  try {
    await make(unfinished)
    await rename(unfinished, path)
  } finally {
    await rm(unfinished, { force: true })
  }
  return path
}

/** For what ffmpeg never writes, or not in each of its versions. */
const changedCopy = <Change>(
  path: string,
  change: Change,
  apply: (file: FileHandle, change: Change) => Promise<void>,
): Promise<string> =>
  cached([path, apply.name, change], extname(path), async (copy) => {
    await copyFile(path, copy)
    await using file = await open(copy, 'r+')
    await apply(file, change)
  })

/** Any file that ffmpeg can write: its arguments without the output path. */
export const ffmpegFixture = (extension: string, args: readonly string[]): Promise<string> =>
  cached(args, extension, (path) => run('ffmpeg', ['-v', 'error', '-y', ...args, path]))

export type VideoFixture = {
  /** With its dot; it decides the container. */
  extension?: string
  width?: number
  height?: number
  framesPerSecond?: number
  seconds?: number
  videoCodec?: string
  pixelFormat?: string
  videoTracks?: number
  /** Frames between keyframes. */
  keyframeInterval?: number
  audioCodec?: string
  /** Each track has its own tone: 440 Hz, 880 Hz and so on. */
  soundTracks?: number
  /** Degrees that a player turns the stored picture by, clockwise. */
  rotation?: number
  /** Adds a still picture, as music files and some downloads carry one. */
  hasCover?: boolean
  /** More ffmpeg output options. */
  options?: readonly string[]
}

const frameNumberFilter = (width: number, height: number): string => {
  const square = Math.floor(width / FRAME_NUMBER_BITS)
  const top = height - square
  const bits = Array.from(
    { length: FRAME_NUMBER_BITS },
    (_, bit) =>
      `drawbox=x=${bit * square}:y=${top}:w=${square}:h=${square}:color=white:t=fill` +
      `:enable='gt(bitand(n,${2 ** bit}),0)'`,
  )
  return [`drawbox=x=0:y=${top}:w=${width}:h=${square}:color=black:t=fill`, ...bits].join(',')
}

const encodedVideo = (fixture: VideoFixture): Promise<string> => {
  const { extension = '.mp4', width = 320, height = 180 } = fixture
  const { framesPerSecond = 30, seconds = 1, keyframeInterval } = fixture
  const { soundTracks = 1, videoTracks = 1 } = fixture
  const isWebm = extension === '.webm'
  const { videoCodec = isWebm ? 'libvpx' : 'libx264', pixelFormat = 'yuv420p' } = fixture
  const { audioCodec = isWebm ? 'libopus' : 'aac' } = fixture
  const picture = `testsrc2=size=${width}x${height}:rate=${framesPerSecond}:duration=${seconds}`
  const pictureIndexes = Array.from({ length: videoTracks }, () => 0)
  const toneIndexes = Array.from({ length: soundTracks }, (_, index) => index + 1)
  const tones = toneIndexes.flatMap((index) => [
    '-f',
    'lavfi',
    '-i',
    `sine=frequency=${440 * index}:sample_rate=48000:duration=${seconds}`,
  ])
  const cover = ['-f', 'lavfi', '-i', 'color=red:size=64x64:duration=1:rate=1']
  return ffmpegFixture(extension, [
    '-f',
    'lavfi',
    '-i',
    `${picture},${frameNumberFilter(width, height)}`,
    ...tones,
    ...(fixture.hasCover ? cover : []),
    ...(fixture.hasCover ? ['-map', `${soundTracks + 1}:v`] : []),
    ...[...pictureIndexes, ...toneIndexes].flatMap((index) => ['-map', String(index)]),
    ...(videoTracks > 0 ? ['-c:v', videoCodec, '-pix_fmt', pixelFormat] : []),
    ...(videoCodec === 'libx264' ? ['-preset', 'veryfast'] : []),
    ...(keyframeInterval ? ['-g', String(keyframeInterval)] : []),
    ...(fixture.hasCover ? ['-c:v:0', 'mjpeg', '-pix_fmt:v:0', 'yuvj420p'] : []),
    ...(fixture.hasCover ? ['-disposition:v:0', 'attached_pic'] : []),
    ...(soundTracks > 0 ? ['-c:a', audioCodec] : []),
    ...(fixture.options ?? []),
  ])
}

/** A test picture with moving parts, its frame number burnt in, and a tone. */
export const videoFixture = async (fixture: VideoFixture = {}): Promise<string> => {
  const path = await encodedVideo(fixture)
  if (!fixture.rotation) return path
  return changedCopy(path, fixture.rotation, turnPicture)
}

export type SoundFixture = {
  extension?: string
  seconds?: number
  frequency?: number
  options?: readonly string[]
}

export const soundFixture = (fixture: SoundFixture = {}): Promise<string> => {
  const { extension = '.mp3', seconds = 1, frequency = 440, options = [] } = fixture
  const tone = `sine=frequency=${frequency}:sample_rate=48000:duration=${seconds}`
  return ffmpegFixture(extension, ['-f', 'lavfi', '-i', tone, ...options])
}

/** A still picture, or with the extension ".gif" a moving one. */
export const pictureFixture = (extension = '.png', width = 320, height = 180): Promise<string> => {
  const frames = extension === '.gif' ? ['-t', '0.5'] : ['-frames:v', '1']
  const picture = `testsrc2=size=${width}x${height}:rate=10`
  return ffmpegFixture(extension, ['-f', 'lavfi', '-i', picture, ...frames])
}

/** A photo that lies in its file, and is shown upright. */
export const turnedPhotoFixture = async (): Promise<string> =>
  changedCopy(await pictureFixture('.jpg'), undefined, turnPhoto)

/** The first bytes of a file, as a download that broke off leaves them. */
export const truncatedFixture = (path: string, sizeBytes: number): Promise<string> =>
  cached([path, sizeBytes], extname(path), async (copy) => {
    await copyFile(path, copy)
    await truncate(copy, sizeBytes)
  })

/** An MP4 whose every track plays the given pieces one after another, as trimmed phone videos do. */
export const editedFixture = (path: string, segments: readonly EditSegment[]): Promise<string> =>
  changedCopy(path, segments, replaceEditLists)

/** An MP4 whose sound is AAC, but not of the usual profile. */
export const mainAacFixture = async (): Promise<string> =>
  changedCopy(await videoFixture(), undefined, callSoundMain)

/** A WebM that says nothing of its frame rate, as browsers record it. */
export const unratedFixture = (path: string): Promise<string> =>
  changedCopy(path, undefined, forgetFrameRate)

const AMR_PIECE_BYTES = 32
const AMR_PIECES_A_SECOND = 50

/** A 3GP of an old phone: a still picture and noise in AMR, several pieces of it in each packet. */
export const oldPhoneFixture = (seconds: number): Promise<string> =>
  cached(['old phone', seconds], '.3gp', async (path) => {
    const sound = `${path}.amr`
    const pieces = Buffer.alloc(seconds * AMR_PIECES_A_SECOND * AMR_PIECE_BYTES)
    pieces.forEach((_, at) => {
      // Each piece begins with its kind: 12.2 kbit/s, undamaged.
      pieces[at] = at % AMR_PIECE_BYTES === 0 ? 0x3c : (at * at * 31) >> 3
    })
    await writeFile(sound, Buffer.concat([Buffer.from('#!AMR\n'), pieces]))
    const picture = ['-f', 'lavfi', '-i', 'color=red:size=176x144:rate=1:duration=1']
    try {
      const streams = ['-i', sound, '-map', '0', '-map', '1', '-c:v', 'h263', '-c:a', 'copy']
      await run('ffmpeg', ['-v', 'error', '-y', ...picture, ...streams, path])
    } finally {
      await rm(sound, { force: true })
    }
    await using file = await open(path, 'r+')
    await groupSoundPackets(file, 5)
  })
