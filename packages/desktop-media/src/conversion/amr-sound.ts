import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { ProbedAudio } from '../probing/ffprobe-output.ts'
import { FFMPEG_REPORTING } from '../processes/ffmpeg-progress.ts'
import { runFfmpeg } from '../processes/run-ffmpeg.ts'

export type SoundFile = { path: string; delaySeconds: number }

const AMR_CODECS = ['amr_nb', 'amr_wb']

type Source = { input: string; ffmpeg: string; signal?: AbortSignal }

const copySound = async ({ input, ffmpeg, signal }: Source, output: string): Promise<void> => {
  const args = [
    ...FFMPEG_REPORTING,
    '-i',
    input,
    '-map',
    '0:a:0',
    '-c',
    'copy',
    '-f',
    'amr',
    output,
  ]
  await runFfmpeg({ ffmpeg, args, signal })
}

/**
 * Old phones put several pieces of sound into one packet, of which ffmpeg decodes only the first.
 * In a file of its own every piece is a packet.
 */
export const withAmrSound = async <Result>(
  source: Source,
  audio: ProbedAudio | undefined,
  work: (sound?: SoundFile) => Promise<Result>,
): Promise<Result> => {
  if (!audio || !AMR_CODECS.includes(audio.codec)) return work()
  const folder = await mkdtemp(join(tmpdir(), 'kavrix-sound-'))
  try {
    const path = join(folder, 'sound.amr')
    await copySound(source, path)
    return await work({ path, delaySeconds: audio.delaySeconds })
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}
