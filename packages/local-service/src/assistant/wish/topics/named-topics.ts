/*
 * Matches a phrase to an asked topic; without stems it matches none.
 */
import { type AskedTopic, isWithin, topicNamed } from '../../../requests/index.ts'

export const isSame = (phrase: string, topic: AskedTopic): boolean => {
  const said = topicNamed(phrase)
  return said.stems.length > 0 && isWithin(said, topic)
}
