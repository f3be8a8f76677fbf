import { stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { MediaTools } from '../media/media-tools.ts'
import { phrasesOf } from '../media/speech.ts'
import { PEOPLE } from './people.ts'
import type { Script } from './script.ts'

/** A quiet chord, so that a video can be heard as well. */
export const CHORD = '0.05*(sin(440*t)+sin(554*t)+sin(659*t))*(0.6+0.4*sin(3*t))'

const RATE = 16_000
const TRIM_SILENCE = 'silenceremove=start_periods=1:start_threshold=-42dB,areverse'

/**
 * Speaks the script into the folder, every sentence at the time of its words, and answers the
 * arguments that give ffmpeg that sound. An ffmpeg without a synthesiser plays the chord.
 */
export async function prepareVoices(
  script: Script,
  folder: string,
  tools: MediaTools,
): Promise<string[]> {
  const sentences = script.flatMap(({ speaker, words }) =>
    phrasesOf(words).map((phrase) => ({
      voice: PEOPLE[speaker].voice,
      text: phrase.map(({ text }) => text).join(' '),
      start: phrase[0]!.start,
      end: phrase.at(-1)!.end,
    })),
  )
  const speak = async ({ voice, text, start, end }: (typeof sentences)[number], index: number) => {
    await writeFile(join(folder, `${index}.txt`), text)
    const source = `flite=textfile=${index}.txt:voice=${voice},${TRIM_SILENCE},${TRIM_SILENCE}`
    await tools.convert(
      ['-f', 'lavfi', '-i', source, '-ar', String(RATE), '-f', 's16le', `${index}.raw`],
      folder,
    )
    const { size } = await stat(join(folder, `${index}.raw`))
    const tempo = Math.max(0.5, ((size / 2 / RATE) * 1_000) / (end - start))
    const input = `amovie=${index}.raw:f=s16le:format_opts=sample_rate=${RATE}`
    return `${input},atempo=${tempo},adelay=${start}[s${index}]`
  }
  const spoken = await Promise.allSettled(sentences.map(speak))
  const chains = spoken.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []))
  if (chains.length === 0 || chains.length < sentences.length) {
    return ['-f', 'lavfi', '-i', `aevalsrc='${CHORD}'`]
  }
  const all = chains.map((_, index) => `[s${index}]`).join('')
  const mix = `${all}amix=inputs=${chains.length}:normalize=0,aresample=48000,apad`
  return ['-f', 'lavfi', '-i', [...chains, mix].join(';')]
}
