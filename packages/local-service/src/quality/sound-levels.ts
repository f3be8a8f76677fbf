import { readFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'

import { medianOf } from '../faces/median.ts'
import { type MediaTools, UNTRUSTED_INPUT } from '../media/media-tools.ts'
import type { SpokenWord } from '../media/speech.ts'
import { inWorkFolder } from '../media/work-folder.ts'

/** Levels in decibels below the loudest possible sound, and the share of samples at that limit. */
export type SoundLevels = { voice: number; noise: number | null; clipped: number }

type Range = { startMs: number; endMs: number }

const SAMPLES_PER_MS = 16
const WINDOW_MS = 50
/** Words end softly, and their times are not exact. */
const AROUND_WORDS_MS = 250
const LONGEST_MS = 60_000
const LIMIT = 32_700

const levelOf = (power: number): number => 10 * Math.log10(power / 32_768 ** 2 + 1e-10)

/** The sound of a stretch while somebody speaks, and between the words. */
export function soundLevelsOf(
  samples: Int16Array,
  words: SpokenWord[],
  startMs: number,
): SoundLevels | undefined {
  const spoken: number[] = []
  const between: number[] = []
  const size = WINDOW_MS * SAMPLES_PER_MS
  for (let at = 0; at + size <= samples.length; at += size) {
    const window = samples.subarray(at, at + size)
    const power = window.reduce((sum, sample) => sum + sample ** 2, 0) / size
    const timeMs = startMs + at / SAMPLES_PER_MS + WINDOW_MS / 2
    const distance = Math.min(
      ...words.map(({ start, end }) => Math.max(start - timeMs, timeMs - end, 0)),
    )
    if (distance === 0) spoken.push(power)
    else if (distance > AROUND_WORDS_MS) between.push(power)
  }
  if (spoken.length === 0) return undefined
  const clipped = samples.reduce((sum, sample) => sum + (Math.abs(sample) >= LIMIT ? 1 : 0), 0)
  return {
    voice: levelOf(medianOf(spoken)),
    noise: between.length > 0 ? levelOf(medianOf(between)) : null,
    clipped: clipped / samples.length,
  }
}

/** Reads the beginning of a long stretch only. */
export const measureSound = (
  file: string,
  { startMs, endMs }: Range,
  words: SpokenWord[],
  tools: MediaTools,
): Promise<SoundLevels | undefined> =>
  inWorkFolder(async (folder) => {
    const lengthMs = Math.min(endMs - startMs, LONGEST_MS)
    const stretch = ['-ss', String(startMs / 1_000), '-t', String(lengthMs / 1_000)]
    const input = [...stretch, ...UNTRUSTED_INPUT, '-i', resolve(file)]
    const output = [
      '-vn',
      '-ac',
      '1',
      '-ar',
      String(SAMPLES_PER_MS * 1_000),
      '-f',
      's16le',
      'sound',
    ]
    await tools.convert([...input, ...output], folder)
    const bytes = await readFile(join(folder, 'sound'))
    const samples = new Int16Array(bytes.buffer, bytes.byteOffset, bytes.length >> 1)
    return soundLevelsOf(samples, words, startMs)
  })
