import { readdirSync, readFileSync } from 'node:fs'

import { isSmallWord, listed } from '../../english/words.ts'

/** What the application shows, in all of its languages; some of it is there to be sent. */
const TEXTS = new URL('../../../../../app/renderer/locales/', import.meta.url)
const FILES = ['workspace.json', 'assistant.json']
const SENT = /request|placeholders\.|reply/
const BLANK = /\{\{\w+\}\}/

type Sentence = { pattern: RegExp; english: string }
type OwnTexts = { sentences: Sentence[]; foreignWords: Set<string> }

let known: OwnTexts | undefined

const wordsOf = (text: string): string[] => text.toLowerCase().match(/\p{L}+/gu) ?? []

/** Each text with the keys that lead to it. */
function textsIn(value: unknown, path = ''): [string, string][] {
  if (typeof value === 'string') return [[path, value]]
  const entries = typeof value === 'object' && value !== null ? Object.entries(value) : []
  return entries.flatMap(([key, inner]) => textsIn(inner, `${path}.${key}`))
}

const textsOf = (language: string): Map<string, string> =>
  new Map(
    FILES.flatMap((file) =>
      textsIn(JSON.parse(readFileSync(new URL(`${language}/${file}`, TEXTS), 'utf8')), file),
    ),
  )

/** A text to be filled in matches whatever fills it. */
function patternOf(text: string): RegExp {
  const parts = text.replace(/[.…]$/, '').split(BLANK)
  const literal = parts.map((part) =>
    RegExp.escape(part).replaceAll(/\\x20|\\xa0/g, String.raw`\s`),
  )
  return new RegExp(String.raw`^\s*${literal.join('([^]*)')}[.…]?\s*$`, 'iu')
}

function read(): OwnTexts {
  const english = textsOf('en')
  const others = readdirSync(TEXTS)
    .filter((language) => language !== 'en')
    .map(textsOf)
  const foreignWords = new Set(others.flatMap((texts) => [...texts.values()].flatMap(wordsOf)))
  for (const word of [...english.values()].flatMap(wordsOf)) foreignWords.delete(word)
  // "He" and "me" are Portuguese, too.
  for (const word of foreignWords) if (isSmallWord(word)) foreignWords.delete(word)
  const sentences = others.flatMap((texts) =>
    [...texts].flatMap(([key, text]) => {
      const meant = english.get(key)
      return SENT.test(key) && meant ? { pattern: patternOf(text), english: meant } : []
    }),
  )
  return { sentences, foreignWords }
}

/** What the application's own sentences say in English; everything else stays as it is. */
export function inEnglish(text: string): string {
  known ??= read()
  for (const { pattern, english } of known.sentences) {
    const filled = pattern.exec(text)
    if (filled) return english.replace(BLANK, () => filled[1]!)
  }
  return text
}

/** An English sentence of so many words has one like "the" or "of". */
const FEWEST_WORDS = 7

/** Of languages that the application has no texts in; none of these is an English word. */
const NEIGHBOURS =
  listed(`und der das ich bitte für mit nicht ist ein eine einen mir kannst können wir auf aus
  von zu zum wenn nur noch aber auch dem het een voor ik niet maar graag och att jag
  som på med ett proszę się nie jest dla`)

/** Whether it is written in another language, those of the application above all. */
export function isForeign(text: string): boolean {
  known ??= read()
  if (/\p{L}/u.test(text) && !/\p{Script=Latin}/u.test(text)) return true
  const words = [...new Set(wordsOf(text))]
  if (words.length >= FEWEST_WORDS && !words.some(isSmallWord)) return true
  const count = words.filter((word) => known!.foreignWords.has(word)).length
  const near = words.filter((word) => NEIGHBOURS.has(word)).length
  return (count > 1 && count > words.length / 3) || (near > 1 && near > words.length / 6)
}
