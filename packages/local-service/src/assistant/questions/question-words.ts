import { wordsWithTagsIn } from '../../english/grammar.ts'
import { isSmallWord, stemOf, wordsIn } from '../../english/words.ts'
import { filmWordsIn } from '../../film-names/film-words.ts'
import { type HeardVideo, wordsIn as spokenIn } from '../../media/heard-video.ts'
import { TYPICAL } from './typical-questions.ts'

const STEMS = TYPICAL.flatMap(([, { asked }]) =>
  asked.flatMap((each) => [...new Set(wordsIn(each).map(stemOf))]),
)
/** What several typical questions say tells of none what it is about. */
const COMMON = new Set(STEMS.filter((stem, at) => STEMS.indexOf(stem) < at))

/** The words by which a question is unlike all others */
export const ownWordsIn = (question: string): string[] =>
  wordsIn(question).filter((word) => {
    const stem = stemOf(word)
    return (
      filmWordsIn(word).length === 0 &&
      !isSmallWord(word.toLowerCase()) &&
      !isSmallWord(stem) &&
      !COMMON.has(stem)
    )
  })

/** What a question names: "astrology or star signs", of "is there anything about astrology or star signs?" */
export function namedIn(question: string): string | undefined {
  const words = ownWordsIn(question)
  const last = words.at(-1)
  return (
    last && question.slice(question.indexOf(words[0]!), question.lastIndexOf(last) + last.length)
  )
}

export const stemsSaidIn = (videos: HeardVideo[]): Set<string> =>
  new Set(
    videos.flatMap((video) => spokenIn(video).flatMap(({ text }) => wordsIn(text).map(stemOf))),
  )

/** "What else is there?" wants nothing that was told, and nothing that a clip shows. */
export const FURTHER = /\b(?:more|else|others?|another|left|rest|not (?:used?|taken?)|haven't)\b/i

/** What stories are called tells of none what it is about. */
const STORY =
  /^(?:stor(?:y|ies)|moments?|bits?|parts?|scenes?|things?|stuff|ones?|clips?|videos?|films?|talk|highlights?|rest)$/i
/** "Nice, and what else?", but not "what else about the boat?" */
export const namesNothing = (text: string): boolean =>
  !wordsWithTagsIn(text).some(
    ({ text: word, plain, is }) =>
      is('Noun') &&
      !is('Pronoun') &&
      !isSmallWord(plain) &&
      !STORY.test(plain) &&
      filmWordsIn(word).length === 0,
  )
