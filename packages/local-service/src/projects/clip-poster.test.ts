import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { ffmpegFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { framedShotsOf } from '../faces/framing.ts'
import { createMediaTools } from '../media/media-tools.ts'
import { inWorkFolder } from '../media/work-folder.ts'
import { DISPLAY_SIZES } from './clip-document.ts'
import { filmPoster } from './clip-poster.ts'

test('the poster of a wide clip shows an upright picture in its middle, as the clip does', async () => {
  const drawn = 'color=white:size=90x160:duration=2:rate=10,drawbox=w=20:color=black:t=fill'
  const source = await ffmpegFixture('.mp4', ['-f', 'lavfi', '-i', drawn])
  const found = { face_fps: 4, scenes: [{ id: 0, start: 0, end: 2 }], tracks: [], boxes: [] }
  const shots = framedShotsOf(found, { width: 90, height: 160 }, DISPLAY_SIZES['16:9'])
  const cut = { title: '', startMs: 0, endMs: 2_000, aspect: '16:9' } as const
  const tools = createMediaTools(new AbortController().signal)
  const row = await inWorkFolder(async (folder) => {
    const poster = join(folder, 'poster.jpg')
    await filmPoster({ source, cut, shots, words: [], places: {} }, poster, tools)
    const output = '-vf scale=96:54 -f rawvideo -pix_fmt gray -'.split(' ')
    const options = { encoding: 'buffer' } as const
    const { stdout } = await promisify(execFile)('ffmpeg', ['-i', poster, ...output], options)
    return stdout.subarray(27 * 96, 28 * 96)
  })
  // The black edge of the picture, and what lies beside it
  expect([row[30]! > 128, row[36]! > 128, row[44]! > 128]).toEqual([true, false, true])
})
