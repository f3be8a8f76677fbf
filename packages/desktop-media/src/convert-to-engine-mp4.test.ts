/*
 * Checks that a conversion whose output cannot be written to its end is rejected and leaves no
 * file. A first, unhindered run shows how large the output becomes; the second runs the same
 * ffmpeg through a shell script that limits the file size to just below that.
 */
import { readdir, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { expect, test } from 'vitest'

import { convertToEngineMp4 } from './convert-to-engine-mp4.ts'
import { resolveFfmpeg, resolveFfprobe } from './resolve-binaries.ts'
import { videoFixture } from './testing/media-fixtures.ts'
import { temporaryFolder } from './testing/temporary-folder.ts'

const BLOCK_BYTES = 512

test('a disk that is full for the last bytes fails the conversion', async () => {
  const folder = await temporaryFolder()
  const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }
  const request = {
    input: await videoFixture({ extension: '.mov' }),
    conversion: { video: 'copy', audio: 'copy' },
  } as const
  const whole = join(folder, 'whole.mp4')
  await convertToEngineMp4({ ...request, output: whole, binaries })

  // Rounds down from one byte less than the size, so the limit is always too small: 10240 bytes
  // give 19 blocks, or 9728 bytes.
  const blocks = Math.floor(((await stat(whole)).size - 1) / BLOCK_BYTES)
  const limited = join(folder, 'limited-ffmpeg')
  // With the signal ignored, a write past the limit fails with an error instead of killing ffmpeg.
  // Both the limit and the ignored signal outlast exec.
  const script = `#!/bin/sh\ntrap '' XFSZ\nulimit -f ${blocks}\nexec '${binaries.ffmpeg}' "$@"\n`
  await writeFile(limited, script, { mode: 0o755 })
  const cut = convertToEngineMp4({
    ...request,
    output: join(folder, 'cut.mp4'),
    binaries: { ...binaries, ffmpeg: limited },
  })
  await expect(cut).rejects.toMatchObject({ code: 'ffmpeg-failed' })
  expect((await readdir(folder)).toSorted()).toEqual(['limited-ffmpeg', 'whole.mp4'])
})
