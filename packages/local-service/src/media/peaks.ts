import { readFile, writeFile } from 'node:fs/promises'

import { type MediaTools, UNTRUSTED_INPUT } from './media-tools.ts'

const SAMPLE_RATE = 4_000
const PEAKS_PER_SECOND = 20

/** Writes the loudness of a file's sound, slice by slice; the loudest slice is 1. */
export async function writePeaks(source: string, file: string, tools: MediaTools): Promise<void> {
  const sound = ['-vn', '-ac', '1', '-af', `aresample=${SAMPLE_RATE}:async=1:first_pts=0`]
  await tools.convert([...UNTRUSTED_INPUT, '-i', source, ...sound, '-f', 's16le', file])
  const samples = await readFile(file)
  const levels: number[] = []
  for (let index = 0; index * 2 + 1 < samples.length; index++) {
    const slice = Math.floor((index * PEAKS_PER_SECOND) / SAMPLE_RATE)
    levels[slice] = Math.max(levels[slice] ?? 0, Math.abs(samples.readInt16LE(index * 2)))
  }
  const loudest = levels.reduce((most, level) => Math.max(most, level), 1)
  const peaks = levels.map((level) => Math.round((level / loudest) * 100) / 100)
  await writeFile(file, JSON.stringify({ peaks }))
}
