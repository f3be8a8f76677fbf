import { tellingStemsIn } from '../../english/words.ts'
import { type AskedTopic, topicNamed } from '../../requests/index.ts'

export const isSame = (phrase: string, { stems }: AskedTopic): boolean => {
  const said = topicNamed(phrase).stems
  return said.length > 0 && said.every((stem) => stems.includes(stem))
}

/** Of "knee surgery" and "recovery", "the surgery" is the first. */
export const oneOfSeveral = (phrase: string, known: AskedTopic[]): string | undefined =>
  known.length > 1 ? known.find((topic) => isSame(phrase, topic))?.phrase : undefined

/** "3" and "it" name nothing. */
export const isTelling = (phrase: string): boolean =>
  tellingStemsIn(phrase).some((stem) => /\p{L}|\d{3}/u.test(stem))
