import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'

import type { MediaTools } from '../media/media-tools.ts'
import { inWorkFolder } from '../media/work-folder.ts'
import { DRUMS, INSTRUMENTS, SAMPLE_RATE } from './instruments.ts'

const SCALES = {
  major: [0, 2, 4, 5, 7, 9, 11],
  minor: [0, 2, 3, 5, 7, 8, 10],
  dorian: [0, 2, 3, 5, 7, 9, 10],
  phrygian: [0, 1, 3, 5, 7, 8, 10],
}

/**
 * Lines have one sign for each eighth and repeat: a digit is a step of the scale (1 is the first),
 * "x" strikes the chord or the drum, "-" holds and "." rests. Blanks only help the reader.
 */
type Line = string
type Voice = { instrument: keyof typeof INSTRUMENTS; line: Line }

export type Tune = {
  beatsPerMinute: number
  bars: number
  /** As a MIDI note. */
  key: number
  scale: keyof typeof SCALES
  /** One step for each bar. The bass and the chords count their steps from it. */
  progression: number[]
  melody: Voice
  chords: Voice
  bass: Line
  drums: Record<keyof typeof DRUMS, Line>
}

const EIGHTHS_PER_BAR = 8
const INTRO_BARS = 2
const ENDING_SECONDS = 2
const PEAK = 0.8

/** Every sign that starts a note, with its place and its length in eighths. */
function notesOf(line: Line, bars: number) {
  const signs = line.replaceAll(' ', '')
  const played = signs.repeat(bars).slice(0, bars * EIGHTHS_PER_BAR)
  return [...played.matchAll(/[\dx]-*/g)].map(({ 0: note, index }) => ({
    sign: note[0]!,
    start: index,
    length: note.length,
  }))
}

async function samplesOf(tune: Tune): Promise<Float32Array> {
  const { bars, key, progression } = tune
  const eighth = 30 / tune.beatsPerMinute
  const end = bars * EIGHTHS_PER_BAR
  const mix = new Float32Array(Math.round((end * eighth + ENDING_SECONDS) * SAMPLE_RATE))
  const sounded = new Map<string, Float32Array>()

  function add(samples: Float32Array, start: number, level: number): void {
    const offset = Math.round(start * eighth * SAMPLE_RATE)
    const count = Math.min(samples.length, mix.length - offset)
    for (let at = 0; at < count; at++) mix[offset + at]! += samples[at]! * level
  }

  function tone(instrument: Voice['instrument'], step: number, length: number): Float32Array {
    const name = [instrument, step, length].join()
    const note = key + 12 * Math.floor(step / 7) + SCALES[tune.scale].at(step % 7)!
    const samples =
      sounded.get(name) ?? INSTRUMENTS[instrument](440 * 2 ** ((note - 69) / 12), length * eighth)
    sounded.set(name, samples)
    return samples
  }

  async function accompany({ instrument, line }: Voice, octave: number, level: number) {
    const last = { sign: octave < 0 ? '1' : 'x', start: end, length: 1.2 / eighth }
    for (const { sign, start, length } of [...notesOf(line, bars), last]) {
      const bar = Math.floor(start / EIGHTHS_PER_BAR)
      const root = start === end ? 0 : progression[bar % progression.length]! - 1
      for (const step of sign === 'x' ? [0, 2, 4] : [Number(sign) - 1]) {
        add(tone(instrument, octave * 7 + root + step, length), start, level)
      }
      // The service goes on answering meanwhile.
      await setImmediate()
    }
  }

  await accompany(tune.chords, 0, 0.16)
  await accompany({ instrument: 'bass', line: tune.bass }, -1, 0.36)
  for (const { sign, start, length } of notesOf(tune.melody.line, bars)) {
    if (start < INTRO_BARS * EIGHTHS_PER_BAR) continue
    const samples = tone(tune.melody.instrument, 6 + Number(sign), length)
    add(samples, start, 0.28)
    add(samples, start + 1.5, 0.06)
  }
  for (const [drum, strike] of Object.entries(DRUMS)) {
    const samples = strike()
    const line = tune.drums[drum as keyof typeof DRUMS]
    for (const { start } of notesOf(line, bars)) add(samples, start, 0.7)
  }
  const loudest = mix.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0)
  return mix.map((sample) => (sample * PEAK) / loudest)
}

export const playTune = (tune: Tune, file: string, tools: MediaTools): Promise<void> =>
  inWorkFolder(async (folder) => {
    const raw = join(folder, 'tune.raw')
    await writeFile(raw, await samplesOf(tune))
    const input = ['-f', 'f32le', '-ar', String(SAMPLE_RATE), '-i', raw]
    const output = ['-ar', '48000', '-c:a', 'aac', '-aac_coder', 'fast', '-b:a', '112k']
    await tools.convert([...input, ...output, '-movflags', '+faststart', '-f', 'mp4', file])
  })
