import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../english/grammar.ts'
import { tellingStemsIn } from '../english/words.ts'
import { filmWordsIn, stemsWithin, withoutFilmWords } from '../film-names/film-words.ts'
import { readOnce } from './kept.ts'
import { partsOfKind } from './words/moods.ts'
import { nearEndIn } from './words/near-end.ts'
import { type AskedTopic, topicOf } from './words/topics.ts'

/** "The one with the dog", "everything about money", "everything bar politics" */
const HOLDER =
  /^(?:everything (?:with|about|on)|(?:the )?(?:one|bit|part|story|thing) (?:with|about|of|where|when)|bar|with|about|of) /i
/** "The pension bit" is about the pension. */
const PIECE = /(?<=\p{L}{4})(?<!\b(?:first|opening|last|final|closing)) bit$/iu
/** "Where she talks about the price" */
const TALK =
  /^(?:(?:where|when|my|our) (?:\S+ ){1,3})?(?:talk|speak|tell|chat|sa(?:y|id)\b)\p{L}* (?:\S+ )?about (?=\S)/iu
/** "Talking", of "no talking about money" */
export const isOnlyTalk = ({ text, start }: MarkedPassage, whole: string): boolean =>
  (TALK.exec(whole.slice(start))?.[0].length ?? 0) > text.length
const SOMEBODY = /^(?:i|we|you|he|she|it|they)\b/i

/** "The bit where I get stung" as the assistant says it back: "where you get stung". */
export function topicPhraseOf(said: string): string {
  const text = said.replace(HOLDER, '').replace(PIECE, '').replace(TALK, '')
  const phrase = topicOf(wordsWithTagsIn(text))?.phrase
  if (phrase) return SOMEBODY.test(text) ? `where ${phrase}` : phrase
  return text || said
}

/** "Put the interview back in" */
const BESIDE_FILM = /(?:^| )(?:back|again|in|too|as well|please)$/i

/** "Beginning of the interview" needs no article. */
function nearEndOf(phrase: string): ReturnType<typeof nearEndIn> {
  const said = withoutFilmWords(phrase).replace(BESIDE_FILM, '')
  const whole = nearEndIn(`the ${said.replace(/^the /i, '')}`)
  return whole.near?.isAlone ? whole : nearEndIn(said)
}

/** What the assistant has spoken about, by the name that it gave it. */
export const topicNamed = readOnce((phrase): AskedTopic => {
  const [like, about] = partsOfKind(phrase)
  if (about) return { ...topicNamed(about), phrase, like, subject: topicNamed(about) }
  const films = filmWordsIn(phrase)
  const { near, rest: said } = films.length > 0 ? nearEndOf(phrase) : nearEndIn(phrase)
  const topic: AskedTopic = {
    stems: tellingStemsIn(said),
    ...topicOf(wordsWithTagsIn(said)),
    phrase,
    like,
    ...(near && { near }),
  }
  if (films.length === 0) return topic
  const { stems, details = [] } = topic
  const isOfAll = stems.length === 0
  // "The captain's sheep" are the sheep of his film.
  const named = said.replaceAll(/\s+/g, ' ')
  return {
    phrase: isOfAll ? phrase : `${named} of ${films.join(' and ')}`,
    ...(near && { near }),
    stems: stemsWithin(films, stems),
    ...(!isOfAll && details.length > 0 && { details: stemsWithin(films, details) }),
  }
})

const LIST = new Intl.ListFormat('en')

export function topicsTogether(topics: AskedTopic[]): AskedTopic | undefined {
  if (topics.length === 0) return undefined
  const details = [...new Set(topics.flatMap((topic) => topic.details ?? []))]
  return {
    phrase: LIST.format(topics.map(({ phrase }) => phrase)),
    stems: [...new Set(topics.flatMap(({ stems }) => stems))],
    ...(topics.length === 1 && topics[0]!.near && { near: topics[0]!.near }),
    ...(details.length > 0 && { details }),
  }
}
