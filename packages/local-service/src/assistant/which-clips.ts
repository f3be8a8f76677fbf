import { tellingStemsIn } from '../english/words.ts'
import { placesNamed, tellingIn } from './named-clips.ts'
import { filled, REPLIES } from './replies.ts'
import type { Draft, Offer } from './reply.ts'
import type { Results, Wish } from './wish.ts'

const { which } = REPLIES

type ClipOption = Required<Offer>

function questionOf(question: string, { titles, shapes }: Results): Draft {
  const options = titles.map((title, at): ClipOption => {
    const number = filled(which.number, { number: at + 1 })
    // Another shape of the same clip is called alike.
    const isAlone = titles.indexOf(title) === titles.lastIndexOf(title)
    const detail = isAlone ? number : `${number}, ${REPLIES.shapes[shapes[at]!]}`
    return { label: `“${title}”`, detail, reply: number }
  })
  return { told: [], question, card: { type: 'choices', options } }
}

/** Nobody can tell which of the finished clips are meant: whoever has said it chooses one. */
export const whichClipsOf = ({ results }: Wish): Draft => questionOf(which.meant, results!)

/** "Two are enough" doesn't say which. */
export const whichGoOf = (there: Results): Draft => questionOf(which.going, there)

/** Whoever quotes a title means its clip, and no words in it. */
export const withNumbers = (text: string, { titles }: Pick<Results, 'titles'>): string =>
  text.replaceAll(/["“]([^"“”]+)["”]/g, (quote, title: string) => {
    const isOfOne = titles.filter((each) => each === title).length === 1
    return isOfOne ? filled(which.name, { number: titles.indexOf(title) + 1 }) : quote
  })

/** What somebody says who takes out the clip at a place */
export const takenOut = (place: number): string =>
  filled(which.out, { clip: filled(which.name, { number: place + 1 }) })

export const isOfClip = (option: Partial<ClipOption>): option is ClipOption =>
  option.detail?.startsWith(filled(which.number, {})) ?? false

/** "Yes, the food one" chooses, and agrees to no plan. */
const YES = /^\W*(?:yes|yeah|yep|ok(?:ay)?|sure)\b,? (?=(?:the|that)\b)/i

/** The places of the clips that answer which ones are meant. */
export const clipsChosen = (written: string, options: Partial<Offer>[]): number[] =>
  placesChosen(written, options.filter(isOfClip))

/** What an answer chooses: by a button, or by what it is called. */
export function placesChosen(written: string, options: Partial<Offer>[]): number[] {
  const pressed = options.findIndex(({ reply }) => reply === written)
  if (pressed >= 0) return [pressed]
  const text = written.replace(YES, '')
  const titles = options.map(({ label = '' }) => label)
  const known = tellingStemsIn(titles.join(' '))
  const isName = tellingIn(text).every((stem) => known.includes(stem))
  return isName ? placesNamed(text, { titles }) : []
}
