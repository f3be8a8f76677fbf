import { tellingStemsIn } from '../../english/words.ts'
import type { MarkedPassage, Reading } from '../../requests/index.ts'

/** The words of a message that count for something, by what they count for. */
export type Marked = (...marks: MarkedPassage['mark'][]) => string[]

export const markedIn =
  ({ passages }: Pick<Reading, 'passages'>): Marked =>
  (...marks) =>
    passages.flatMap(({ mark, text }) => (marks.includes(mark) ? text : []))

/** "3" and "it" name nothing. */
export const isTelling = (phrase: string): boolean =>
  tellingStemsIn(phrase).some((stem) => /\p{L}|\d{3}/u.test(stem))

/** Whether it names a clip that is there */
export const isOfClip = ({ mark }: MarkedPassage): boolean => mark === 'results' || mark === 'kept'
