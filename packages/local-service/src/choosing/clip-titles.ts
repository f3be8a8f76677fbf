import type { Stretch } from './film.ts'
import { type Speech, spokenSentencesOf } from './sentences.ts'
import { isIn, storySaidAround } from './stories-around.ts'
import { titlesBySentence, titlesOf } from './titles.ts'

/**
 * What a clip of these parts may be called, the best first. Its whole story tells which is best, so a moment is
 * called the same in every clip that shows it.
 */
export function titlesShowing(
  speech: Speech,
  shown: Stretch[],
  isOpen?: (title: string) => boolean,
): string[] {
  const story = storySaidAround(speech, shown)
  const titles = titlesBySentence(story, isOpen).filter(({ sentence }) =>
    isIn(story[sentence]!, shown),
  )
  if (titles.length > 0) return titles.map(({ text }) => text)
  return titlesOf(
    spokenSentencesOf(speech.words).filter((sentence) => isIn(sentence, shown)),
    isOpen,
  )
}
