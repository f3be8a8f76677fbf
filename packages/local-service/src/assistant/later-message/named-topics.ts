import { tellingStemsIn } from '../../english/words.ts'
import { type AskedTopic, isWithin, topicNamed } from '../../requests/index.ts'

export const isSame = (phrase: string, topic: AskedTopic): boolean => {
  const said = topicNamed(phrase)
  return said.stems.length > 0 && isWithin(said, topic)
}

/** "3" and "it" name nothing. */
export const isTelling = (phrase: string): boolean =>
  tellingStemsIn(phrase).some((stem) => /\p{L}|\d{3}/u.test(stem))
