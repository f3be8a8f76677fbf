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
  const words: { text: string; sureness: number; startMs: number }[] = []
  for (const group of wordGroupsOf(heard)) {
    const text = textOf(group).trim().replace(SMALL_I, 'I')
    if (text) words.push({ text, sureness: surenessOf(group), startMs: group[0]!.startMs })
  }
  return words.map(({ startMs, ...word }, index) => {
    const from = Math.floor(startMs / MS_PER_SAMPLE)
    const to = Math.floor((words[index + 1]?.startMs ?? Infinity) / MS_PER_SAMPLE)
    const voice = voicedPartOf(samples.subarray(from, to))
    return { ...word, start: startMs + voice.startMs, end: startMs + voice.endMs }
  })
}

const textOf = (heard: HeardToken[]): string =>
  llamaTokenizer.decode(
    heard.map(({ token }) => token),
    false,
  )

/** Signs are left out: where a sentence ends says nothing about its words. */
function surenessOf(heard: HeardToken[]): number {
  const spoken = heard.filter((token) => /[\p{L}\p{N}]/u.test(textOf([token])))
  const logProbability = spoken.reduce((sum, token) => sum + token.logProbability, 0)
  return Number(Math.exp(logProbability).toFixed(2))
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
