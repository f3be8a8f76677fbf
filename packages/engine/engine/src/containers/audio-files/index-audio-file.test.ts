/*
 * Checks the index of audio files against real encoded fixtures. One test compares the byte
 * position and size of each packet with what ffprobe reports; the other cuts files in half and
 * checks that the index ends where the remaining packets end. Both go through `indexAudioFile` and
 * unpack its samples with `readAudioSample`.
 */
import { execFile } from 'node:child_process'
import { stat } from 'node:fs/promises'
import { promisify } from 'node:util'

import { soundFixture, truncatedFixture } from '@kavrix/desktop-media/testing'
import { ticksToSeconds } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { fileSource } from '../../testing/file-source.ts'
import { readAudioSample } from '../sample-tables.ts'
import { indexAudioFile } from './index-audio-file.ts'

const run = promisify(execFile)

test.each(['.mp3', '.m4a', '.aac', '.wav'])(
  'every packet of a long %s file is found where other readers find it',
  async (extension) => {
    const path = await soundFixture({ extension, seconds: 60, options: ['-b:a', '192k'] })
    const source = await fileSource(path)
    const { audio } = await indexAudioFile(source, source.size, path)
    // Plain samples have no packets of their own; readers choose how many they take at once.
    const sizes = extension === '.wav' ? ['-max_size', '4096'] : []
    const args = ['-v', 'error', '-show_packets', '-of', 'json', ...sizes, path]
    // The packet list arrives as one piece of JSON; 2 ** 26 allows 64 MiB of it, where `execFile`
    // stops at 1 MiB by default.
    const { stdout } = await run('ffprobe', args, { maxBuffer: 2 ** 26 })
    const packets: { pos: string; size: string }[] = JSON.parse(stdout).packets
    const found = Array.from({ length: audio.samples.length }, (_, index) => {
      const { segments } = readAudioSample(audio.samples, index)
      return segments.map(({ offset, size }) => [offset, size])
    })
    // ffprobe writes positions and sizes as strings, hence `Number`. The inner array also demands
    // that each packet lies in a single segment.
    expect(found).toEqual(packets.map(({ pos, size }) => [[Number(pos), Number(size)]]))
  },
)

test.each(['.mp3', '.aac', '.wav', '.flac', '.ogg', '.opus'])(
  'a %s file that broke off half way plays as far as it goes',
  async (extension) => {
    const path = await soundFixture({ extension, seconds: 20 })
    const lengthOf = async (file: string): Promise<number> => {
      const source = await fileSource(file)
      const { durationTicks, audio } = await indexAudioFile(source, source.size, file)
      const last = readAudioSample(audio.samples, audio.samples.length - 1)
      // Sample times are in microseconds; one decimal place means agreement within 0.05 seconds.
      expect(ticksToSeconds(durationTicks)).toBeCloseTo((last.cts + last.duration) / 1e6, 1)
      return ticksToSeconds(durationTicks)
    }
    expect(await lengthOf(path)).toBeCloseTo(20, 0)
    const half = await truncatedFixture(path, Math.floor((await stat(path)).size / 2))
    const played = await lengthOf(half)
    // Half the bytes need not be half the time, so anything between 8 and 12 of the 20 seconds
    // will do.
    expect([played > 8, played < 12]).toEqual([true, true])
  },
)
