/*
 * Checks that conversion and upload copy fail outright, and leave no partial output, when the disk
 * fills up or the source breaks off. Small shell scripts take the place of ffmpeg to bring about
 * each failure, while ffprobe stays the real one.
 */
import { readdir, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { expect, test } from 'vitest'

import { probeMedia } from '../probing/probe-media.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { videoFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'
import { makeUploadCopy } from '../upload-copy/make-upload-copy.ts'
import { convertToEngineMp4 } from './convert-to-engine-mp4.ts'

const BLOCK_BYTES = 512

const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }

test('a disk that is full for the last bytes fails the conversion', async () => {
  const folder = await temporaryFolder()
  const request = {
    input: await videoFixture({ extension: '.mov' }),
    conversion: { video: 'copy', audio: 'copy' },
  } as const
  const whole = join(folder, 'whole.mp4')
  await convertToEngineMp4({ ...request, output: whole, binaries })

  // One byte is taken off before dividing, so the limit always falls short of the whole file. A
  // size of 10,240 gives 19 blocks, not 20, and 10,000 gives 19 too.
  const blocks = Math.floor(((await stat(whole)).size - 1) / BLOCK_BYTES)
  const limited = join(folder, 'limited-ffmpeg')
  // The ignored signal stays ignored across exec, so ffmpeg sees a failed write, as on a full
  // disk, and is not killed by the limit.
  const script = `#!/bin/sh\ntrap '' XFSZ\nulimit -f ${blocks}\nexec '${binaries.ffmpeg}' "$@"\n`
  await writeFile(limited, script, { mode: 0o755 })
  const cut = convertToEngineMp4({
    ...request,
    output: join(folder, 'cut.mp4'),
    binaries: { ...binaries, ffmpeg: limited },
  })
  await expect(cut).rejects.toMatchObject({ code: 'ffmpeg-failed' })
  // Neither cut.mp4 nor any temporary file may remain beside the script and the whole video.
  expect((await readdir(folder)).toSorted()).toEqual(['limited-ffmpeg', 'whole.mp4'])
})

test('a full disk is named, however much an encoder says after it', async () => {
  const folder = await temporaryFolder()
  const input = await videoFixture({ extension: '.mov' })
  const ffmpeg = join(folder, 'verbose-ffmpeg')
  // Puts 2,900 characters after the notice, so that keeping only the end of the error output would
  // lose it.
  const figures = '[libx264] mb I  I16..4: 82.0%'.repeat(100)
  const script = `#!/bin/sh\necho 'out.mp4: No space left on device\n${figures}' >&2\nexit 1\n`
  await writeFile(ffmpeg, script, { mode: 0o755 })
  const request = { input, output: join(folder, 'out.mp4'), binaries: { ...binaries, ffmpeg } }
  const conversion = { video: 'copy', audio: 'copy' } as const
  await expect(convertToEngineMp4({ ...request, conversion })).rejects.toThrow('No space left')
  const { video, durationSeconds } = await probeMedia({ path: input, binaries })
  const copying = makeUploadCopy({ ...request, video: video!, durationSeconds })
  await expect(copying).rejects.toThrow('No space left')
})

test('a source that can no longer be read gives neither a short video nor a short copy', async () => {
  const folder = await temporaryFolder()
  const input = await videoFixture({ extension: '.mov' })
  // What ffmpeg does when a network share goes away.
  const ffmpeg = join(folder, 'cut-off-ffmpeg')
  // The script ends with the status of echo, which is 0, and the real ffmpeg has written a
  // complete output. Only the line on the error stream tells that reading failed.
  const script = `#!/bin/sh\n'${binaries.ffmpeg}' "$@"\necho '${input}: Input/output error' >&2\n`
  await writeFile(ffmpeg, script, { mode: 0o755 })
  const request = { input, output: join(folder, 'out.mp4'), binaries: { ...binaries, ffmpeg } }

  const conversion = { video: 'copy', audio: 'copy' } as const
  const converting = convertToEngineMp4({ ...request, conversion })
  await expect(converting).rejects.toMatchObject({ code: 'ffmpeg-failed' })
  const { video, durationSeconds } = await probeMedia({ path: input, binaries })
  const copying = makeUploadCopy({ ...request, video: video!, durationSeconds })
  await expect(copying).rejects.toMatchObject({ code: 'transcode-failed' })
  // Both attempts aimed at out.mp4, and neither may leave it behind.
  expect(await readdir(folder)).toEqual(['cut-off-ffmpeg'])
})
