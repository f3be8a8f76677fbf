import { spokenSentencesOf } from '../choosing/index.ts'
import { wordsWithTagsIn } from '../english/grammar.ts'
import { isSmallWord, stemOf, tellingStemsIn } from '../english/words.ts'
import type { SpokenWord } from '../media/speech.ts'

/** Here somebody says who they are, and what all of it is about. */
const OPENING = { speakers: 3, theme: 2 }
/** What is told in so many stories, so far apart, is no story of its own. */
const STORIES_OF_THEME = 3
const SENTENCES_APART = 5
const MYSELF = /\b(?:I['’]m|I am|[Mm]y name(?:['’]s| is)|[Ii]t['’]s) (\p{Lu}\p{L}+)/gu

const namesIn = (sentences: string[]): string[] => [
  ...new Set(sentences.flatMap((text) => [...text.matchAll(MYSELF)].map(([, name]) => name!))),
]

/** The only one who speaks there: of several, each has told a part of it. */
function speakerIn(sentences: string[]): string | undefined {
  const [name, other] = namesIn(sentences.slice(0, OPENING.speakers))
  const isAlone = !other && namesIn(sentences).every((each) => each === name)
  return isAlone ? name : undefined
}

function storiesWith(stem: string, sentences: string[]): number {
  const places = sentences.flatMap((text, at) => (tellingStemsIn(text).includes(stem) ? at : []))
  return places.reduce<number[]>(
    (apart, at) => (at - (apart.at(-1) ?? -Infinity) >= SENTENCES_APART ? [...apart, at] : apart),
    [],
  ).length
}

/** "The captain": what somebody says at the start, and comes back to until the end */
const themesIn = (sentences: string[]): string[] => {
  const nouns = sentences.slice(0, OPENING.theme).flatMap((text) =>
    wordsWithTagsIn(text).flatMap(({ plain, is }) => {
      const isOfTime = is('Duration', 'Date', 'Value', 'Unit')
      return is('Noun') && !is('Pronoun') && !isOfTime && !isSmallWord(plain) ? stemOf(plain) : []
    }),
  )
  return [...new Set(nouns)].filter((stem) => storiesWith(stem, sentences) >= STORIES_OF_THEME)
}

/** What people call films by that they have seen: who speaks in them, and what all of one is about. */
export type Called = {
  stems: string[]
  speaker?: 'he' | 'she'
  /** All that is said there */
  said?: Set<string>
}

function genderOf(names: string): Called['speaker'] {
  const words = wordsWithTagsIn(names)
  const [isOfMan, isOfWoman] = ['MaleName', 'FemaleName'].map((tag) =>
    words.some(({ is }) => is(tag)),
  )
  return isOfMan === isOfWoman ? undefined : isOfMan ? 'he' : 'she'
}

/** What is known of some words is kept by their list. */
const known = new WeakMap<
  SpokenWord[],
  { speaker?: string; themes: string[]; stems: Set<string> }
>()

function heardIn(words: SpokenWord[]) {
  const kept = known.get(words)
  if (kept) return kept
  const sentences = spokenSentencesOf(words).map(({ text }) => text)
  const heard = {
    speaker: speakerIn(sentences),
    themes: themesIn(sentences),
    stems: new Set(sentences.flatMap(tellingStemsIn)),
  }
  known.set(words, heard)
  return heard
}

/** What is said in other films, too, tells none apart. */
export function calledIn(words: SpokenWord[], title: string, others: SpokenWord[][]): Called {
  const { speaker, themes: all, stems: said } = heardIn(words)
  const themes = all.filter((stem) => !others.some((each) => heardIn(each).stems.has(stem)))
  return {
    stems: [...(speaker ? [stemOf(speaker)] : []), ...themes],
    said,
    speaker: genderOf(`${title}. ${speaker ? `I'm ${speaker}.` : ''}`),
  }
}
