/**
 * How well and how fast speech is heard, and what memory an hour of it takes. ffmpeg's own voices
 * read the samples' scripts: no recordings of people lie here. Run with `node bench/speech.ts`.
 */
import { readFileSync } from 'node:fs'

import { ffmpegFixture } from '@kavrix/desktop-media/testing'
import { createListener, SAMPLE_RATE } from '@kavrix/speech'
import { speechSource } from '@kavrix/speech/testing'

type Samples = { videos: { passages: { shots: { says: string }[] }[] }[] }
type Line = { text: string; startMs: number }

const VOICES = ['slt', 'awb', 'rms'] as const
const PAUSE = new Float32Array(0.3 * SAMPLE_RATE)
const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE

const sampleFile = new URL('../packages/local-service/content/samples.json', import.meta.url)
const texts = (JSON.parse(readFileSync(sampleFile, 'utf8')) as Samples).videos
  .flatMap(({ passages }) => passages.flatMap(({ shots }) => shots.map(({ says }) => says)))
  .flatMap((says) => says.split(/(?<=[.?!]) /))
  // Numbers may be written in two ways, and ffmpeg reads some signs as its own.
  .filter((text) => /^[\w ,]{20,90}[.?!]$/.test(text) && !/\d/.test(text))

/** One sentence after the other, as people talk. */
async function talkBy(voice: (typeof VOICES)[number]) {
  const parts: Float32Array[] = []
  const lines: Line[] = []
  let length = 0
  for (const text of texts) {
    const source = speechSource([{ text, voice, startMs: 0 }])
    const form = ['-ar', String(SAMPLE_RATE), '-ac', '1', '-f', 'f32le']
    const file = await ffmpegFixture('.raw', ['-f', 'lavfi', '-i', source, ...form])
    const part = new Float32Array(new Uint8Array(readFileSync(file)).buffer)
    lines.push({ text, startMs: length * MS_PER_SAMPLE })
    parts.push(part, PAUSE)
    length += part.length + PAUSE.length
  }
  return { lines, samples: Float32Array.from(parts.flatMap((part) => [...part])) }
}

async function* repeated(samples: Float32Array, length: number): AsyncGenerator<Float32Array> {
  for (let from = 0; from < length; from += samples.length) {
    yield samples.subarray(0, length - from)
  }
}

const plainWordsOf = (text: string): string[] =>
  text
    .toLowerCase()
    .replaceAll('-', ' ')
    .match(/[a-z]+/g) ?? []

/** The fewest words to add, leave out or replace. */
function differenceOf(said: string[], heard: string[]): number {
  let row = [0, ...heard.map((_, index) => index + 1)]
  for (const [line, word] of said.entries()) {
    const next = [line + 1]
    for (const [index, other] of heard.entries()) {
      const replaced = row[index]! + Number(other !== word)
      next.push(Math.min(row[index + 1]! + 1, next[index]! + 1, replaced))
    }
    row = next
  }
  return row.at(-1)!
}

const shareOf = (values: number[], share: number): string =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length * share)]!.toFixed(0)

const listener = createListener()
const talks = await Promise.all(VOICES.map(talkBy))
for (const [index, { lines, samples }] of talks.entries()) {
  const { words } = await listener.listen(repeated(samples, samples.length))
  const said = plainWordsOf(texts.join(' '))
  const wrong = differenceOf(said, plainWordsOf(words.map(({ text }) => text).join(' ')))
  const offsets = lines.flatMap(({ text, startMs }) => {
    const [first] = plainWordsOf(text)
    const near = words.filter(({ start }) => Math.abs(start - startMs) < 1_000)
    const heard = near.find((word) => plainWordsOf(word.text)[0] === first)
    return heard ? [Math.abs(heard.start - startMs)] : []
  })
  console.log(
    `${VOICES[index]}: ${((wrong / said.length) * 100).toFixed(1)} % of ${said.length} words wrong, sentences begin ${shareOf(offsets, 0.5)} ms off (median), ${shareOf(offsets, 0.9)} ms (nine of ten)`,
  )
}

const [{ samples }] = talks as [(typeof talks)[number]]
const peaks: number[] = []
for (const minutes of [10, 60]) {
  let peak = 0
  const look = setInterval(() => (peak = Math.max(peak, process.memoryUsage().rss)), 100)
  const startedAt = performance.now()
  await listener.listen(repeated(samples, minutes * 60 * SAMPLE_RATE))
  const seconds = (performance.now() - startedAt) / 1_000
  clearInterval(look)
  peaks.push(peak)
  console.log(
    `${minutes} minutes: heard ${((minutes * 60) / seconds).toFixed(0)} times as fast as said (${seconds.toFixed(0)} s), ${(peak / 2 ** 20).toFixed(0)} MiB`,
  )
}
console.log(`memory of an hour against ten minutes: ${(peaks[1]! / peaks[0]!).toFixed(2)}`)
