import llamaTokenizer from 'llama-tokenizer-js'

import type { SpokenWord } from './spoken-word.ts'

const WORD_START = '▁'

/** Shares the time out by letters. */
export function wordsOf(tokens: number[], startMs: number, endMs: number): SpokenWord[] {
  const groups: number[][] = []
  for (const token of tokens) {
    const startsWord = llamaTokenizer.vocabById[token]?.startsWith(WORD_START)
    if (startsWord || groups.length === 0) groups.push([token])
    else groups.at(-1)!.push(token)
  }
  const texts = groups.map((group) => llamaTokenizer.decode(group, false).trim()).filter(Boolean)
  const msPerLetter = (endMs - startMs) / texts.reduce((sum, text) => sum + text.length + 1, 0)
  let start = startMs
  return texts.map((text) => {
    const word = {
      text,
      start: Math.round(start),
      end: Math.round(start + text.length * msPerLetter),
    }
    start += (text.length + 1) * msPerLetter
    return word
  })
}
