import { createRequire } from 'node:module'

import type grammar from 'compromise'

/** A word with the parts of speech that it has where it stands. */
export type Word = {
  text: string
  plain: string
  /** "Explain" for "explained", "boat" for "boats". */
  root: string
  /** The punctuation before it, and behind it. */
  mark: string
  after: string
  is: (...tags: string[]) => boolean
}

type Term = { text: string; pre: string; post: string; root?: string; tags: string[] }

// Its types know nothing of roots.
const TERM_FACTS: object = { text: true, pre: true, post: true, root: true, tags: true }

const require = createRequire(import.meta.url)
let loaded: typeof grammar | undefined

/** Without this it takes them for verbs and names here and there. */
const KNOWN = {
  thanks: 'Expression',
  thx: 'Expression',
  cheers: 'Expression',
  quote: 'Singular',
  prices: 'Plural',
  clip: 'Singular',
  clips: 'Plural',
  short: 'Singular',
  shorts: 'Plural',
  reels: 'Plural',
  highlights: 'Plural',
  square: 'Adjective',
  subtitles: 'Plural',
  captions: 'Plural',
  bosses: 'Plural',
  asap: 'Expression',
  sorry: 'Expression',
  ex: 'Singular',
  part: 'Singular',
  parts: 'Plural',
}

/** "5 clips, skip sourdough": it takes these for names and things. */
const DROPPING = /^(?:skip|scrap|ditch|axe|toss|trim|drop)$/i

/** Loading it takes half a second: nobody waits for that who has asked for nothing. */
function read(text: string): ReturnType<typeof grammar> {
  if (!loaded) {
    loaded = require('compromise') as typeof grammar
    loaded.addWords(KNOWN, true)
  }
  return loaded(text)
}

const plainOf = (text: string): string => text.toLowerCase().replaceAll('’', "'")

/** "Goals 1, 2 and 3" are names, and count nothing. */
function labelNumbers(terms: Term[]): void {
  let isLabelled = false
  for (const [at, term] of terms.entries()) {
    const [before, next] = [terms[at - 1], terms[at + 1]]
    const isNumber = /^\d+$/.test(term.text) && term.tags.includes('Cardinal')
    const isCounting =
      next !== undefined &&
      /^\s*$/.test(term.post) &&
      (next.tags.some((tag) => /^(?:Noun|Adjective|Unit|Gerund)$/.test(tag)) ||
        /^(?:about|with|for|on|of)$/i.test(next.text))
    const isBehindName =
      before?.tags.includes('Noun') === true &&
      !before.tags.includes('Pronoun') &&
      /^\s*$/.test(before.post) &&
      !/^(?:clips|shorts|reels|tiktoks|videos)$/i.test(before.text)
    const isJoint = /^(?:and|or|&)$/i.test(term.text)
    if (!isNumber) isLabelled &&= isJoint
    else isLabelled = !isCounting && (isLabelled || isBehindName)
    if (isNumber && isLabelled) term.tags = ['Noun', 'Singular']
  }
}

export function wordsWithTagsIn(text: string): Word[] {
  const sentences = read(text).compute('root').json({ terms: TERM_FACTS }) as {
    terms: Term[]
  }[]
  const terms: Term[] = []
  let mark = ''
  for (const term of sentences.flatMap((sentence) => sentence.terms)) {
    const last = terms.at(-1)
    // "Don't" is two words, of which the second has no text.
    if (term.text === '' && last) {
      last.tags.push(...term.tags)
      last.post = term.post
    } else if (/[\p{L}\p{N}]/u.test(term.text)) {
      // "C++" and "C#"
      const [sign = ''] = /^(?:\+\+|#)/.exec(term.post) ?? []
      const [text, post] = [`${term.text}${sign}`, term.post.slice(sign.length)]
      terms.push({ ...term, text, post, pre: `${mark}${term.pre}`, tags: [...term.tags] })
    } else {
      mark += term.text
      continue
    }
    mark = term.post
  }
  labelNumbers(terms)
  for (const [at, { text }] of terms.entries()) {
    const isOpening = at === 0 || /[^\s'’"]/.test(terms[at - 1]!.post)
    if (isOpening && DROPPING.test(text) && /^\s+$/.test(terms[at]!.post))
      terms[at]!.tags = ['Verb', 'Infinitive', 'Imperative']
    // "All the jokes"
    if (/^all$/i.test(text) && terms[at + 1]?.tags.includes('Determiner'))
      terms[at]!.tags = ['Determiner']
    // "The most entertaining moments"
    const isDegree = /^(?:most|very|really|super)$/i.test(terms[at - 1]?.text ?? '')
    if (isDegree && /(?:ing|ed)$/.test(text)) terms[at]!.tags = ['Adjective']
  }
  return terms.map(({ text: said, pre, post, root, tags }) => {
    const plain = plainOf(said)
    const is = (...asked: string[]): boolean => asked.some((tag) => tags.includes(tag))
    return {
      text: said,
      plain,
      root: root ?? plain,
      mark: pre.trim().replace(/^['’]/, ''),
      after: post.trim(),
      is,
    }
  })
}

/** What "twenty-five" stands for. */
export const numberOf = (words: string): number | undefined =>
  (read(words).numbers().get() as number[])[0]
