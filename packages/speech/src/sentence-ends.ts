import type { SpokenWord } from './spoken-word.ts'

/** English writes these large only where a sentence begins. */
const OPENING_WORDS = new Set(
  `a an the this that these those my your our his her its some any all every we you they he she it
  who what which how why when where in on at to for from with without by and or but not no yes is are
  was were do does did can could will would if so as then there here because after before now once
  first next finally today let please thank also maybe everybody nobody`.split(/\s+/),
)

const isOpening = (text: string): boolean =>
  /^\p{Lu}[\p{Ll}'’]*\P{L}?$/u.test(text) &&
  OPENING_WORDS.has(text.toLowerCase().replace(/\P{L}$/u, ''))

/** Who talks fast is heard without full stops, though each new sentence still begins large. */
export const withSentenceEnds = (words: readonly SpokenWord[]): SpokenWord[] =>
  words.map((word, index) => {
    const next = words[index + 1]
    const isOpen = /[\p{L}\p{N}]$/u.test(word.text)
    return next && isOpen && isOpening(next.text) ? { ...word, text: `${word.text}.` } : word
  })
