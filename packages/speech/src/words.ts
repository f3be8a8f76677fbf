import llamaTokenizer from 'llama-tokenizer-js'

import type { HeardToken } from './recogniser.ts'
import { SAMPLE_RATE } from './sound.ts'
import type { SpokenWord } from './spoken-word.ts'

const WORD_START = '▁'
const WINDOW_MS = 10
const WINDOW_SAMPLES = (SAMPLE_RATE / 1_000) * WINDOW_MS
const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE
/** Of a word's loudest moment: what stays below it around the word is a pause. */
const PAUSE_LEVEL = 0.05
/** The model writes it small where it is unsure of the sentence. */
const SMALL_I = /^i(?![\p{L}\p{N}])/u

/** The words of a piece of sound; each lasts as long as its voice, and no longer than until the next. */
export function wordsOf(heard: HeardToken[], samples: Float32Array): SpokenWord[] {
  const words: { text: string; startMs: number }[] = []
  for (const group of wordGroupsOf(heard)) {
    const tokens = group.map(({ token }) => token)
    const text = llamaTokenizer.decode(tokens, false).trim().replace(SMALL_I, 'I')
    if (text) words.push({ text, startMs: group[0]!.startMs })
  }
  return words.map(({ text, startMs }, index) => {
    const from = Math.floor(startMs / MS_PER_SAMPLE)
    const to = Math.floor((words[index + 1]?.startMs ?? Infinity) / MS_PER_SAMPLE)
    const voice = voicedPartOf(samples.subarray(from, to))
    return { text, start: startMs + voice.startMs, end: startMs + voice.endMs }
  })
}

function wordGroupsOf(heard: HeardToken[]): HeardToken[][] {
  const groups: HeardToken[][] = []
  for (const each of heard) {
    const startsWord = llamaTokenizer.vocabById[each.token]?.startsWith(WORD_START)
    if (startsWord || groups.length === 0) groups.push([each])
    else groups.at(-1)!.push(each)
  }
  return groups
}

function voicedPartOf(samples: Float32Array): { startMs: number; endMs: number } {
  const levels: number[] = []
  for (const [index, sample] of samples.entries()) {
    const window = Math.floor(index / WINDOW_SAMPLES)
    levels[window] = Math.max(levels[window] ?? 0, Math.abs(sample))
  }
  const least = PAUSE_LEVEL * levels.reduce((most, level) => Math.max(most, level), 0)
  const first = levels.findIndex((level) => level > least)
  const last = levels.findLastIndex((level) => level > least)
  const lengthMs = samples.length * MS_PER_SAMPLE
  return {
    startMs: Math.max(0, first) * WINDOW_MS,
    endMs: Math.min(lengthMs, (last + 1) * WINDOW_MS),
  }
}
