import { createRequire } from 'node:module'

import type grammar from 'compromise'

/** A word with the parts of speech that it has where it stands. */
export type Word = {
  text: string
  plain: string
  /** "Explain" for "explained", "boat" for "boats". */
  root: string
  is: (...tags: string[]) => boolean
}

type Term = { text: string; post: string; root?: string; tags: string[] }

// Its types know nothing of roots.
const TERM_FACTS: object = { text: true, post: true, root: true, tags: true }

const require = createRequire(import.meta.url)
let loaded: typeof grammar | undefined

export function wordsWithTagsIn(text: string): Word[] {
  // Loading it takes half a second: nobody waits for that who has asked for nothing.
  loaded ??= require('compromise') as typeof grammar
  const sentences = loaded(text).compute('root').json({ terms: TERM_FACTS }) as { terms: Term[] }[]
  const terms: Term[] = []
  for (const term of sentences.flatMap((sentence) => sentence.terms)) {
    // "Don't" is two words, of which the second has no text.
    if (term.text === '') terms.at(-1)?.tags.push(...term.tags)
    else if (/[\p{L}\p{N}]/u.test(term.text)) {
      // "C++" and "C#"
      const [sign = ''] = /^(?:\+\+|#)/.exec(term.post) ?? []
      terms.push({ ...term, text: `${term.text}${sign}`, tags: [...term.tags] })
    }
  }
  return terms.map(({ text: said, root, tags }) => {
    const plain = said.toLowerCase().replaceAll('’', "'")
    const is = (...asked: string[]): boolean => asked.some((tag) => tags.includes(tag))
    return { text: said, plain, root: root ?? plain, is }
  })
}
