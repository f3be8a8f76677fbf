import { tellingStemsIn } from '../english/words.ts'
import { resultsNamed } from '../requests/index.ts'
import { tellingIn } from './named-clips.ts'
import { filled, REPLIES } from './replies.ts'
import type { Draft } from './reply.ts'
import type { Latest, Results, Wish } from './wish.ts'

const { which } = REPLIES

/** What stands for a clip where none is marked: "get rid of it", "the funny one in wide" */
const STANDING =
  /\b(?:one of (?:them|these|those)|(?:the|that|this) (?:[\p{L}'’-]+ ){0,3}one|it|that|this)\b/iu

/** The message again, with the clip by its number */
function saidOf({ said: { text, passages } }: Latest, name: string): string {
  const marked = passages.find(({ mark }) => mark === 'results')
  const found = STANDING.exec(text)
  const [start, length] = marked
    ? [marked.start, marked.text.length]
    : [found?.index ?? text.length, found?.[0].length ?? 0]
  const before = text.slice(0, start)
  return `${before}${/\S$/.test(before) ? ', ' : ''}${name}${text.slice(start + length)}`
}

type ClipOption = { label: string; detail: string; reply: string }

function questionOf(
  question: string,
  { titles }: Results,
  replyFor: (clip: string) => string,
): Draft {
  const options = titles.map((title, at): ClipOption => {
    const values = { number: at + 1 }
    const reply = replyFor(filled(which.name, values))
    return { label: `“${title}”`, detail: filled(which.number, values), reply }
  })
  return { told: [], question, card: { type: 'choices', options } }
}

/** Nobody can tell which of the finished clips are meant: whoever has said it chooses one. */
export const whichClipsOf = ({ latest, results }: Wish): Draft =>
  questionOf(which.meant, results!, (clip) => saidOf(latest!, clip))

/** "Two are enough" doesn't say which. */
export const whichGoOf = (there: Results): Draft =>
  questionOf(which.going, there, (clip) => filled(which.out, { clip }))

/** What somebody says who takes out the clip at a place */
export const takenOut = (place: number): string =>
  filled(which.out, { clip: filled(which.name, { number: place + 1 }) })

const isOfClip = (option: Partial<ClipOption>): option is ClipOption =>
  option.detail?.startsWith(filled(which.number, {})) ?? false

/** "Yes, the food one" chooses, and agrees to no plan. */
const YES = /^\W*(?:yes|yeah|yep|ok(?:ay)?|sure)\b,? (?=(?:the|that)\b)/i

/** Whoever is asked which clips they mean may only name them: "the last one" is their message again. */
export function messageMeant(written: string, options: object[]): string {
  const text = options.length > 0 ? written.replace(YES, '') : written
  const clips = options.filter(isOfClip)
  const titles = clips.map(({ label }) => label)
  const known = tellingStemsIn(titles.join(' '))
  const isName = tellingIn(text).every((stem) => known.includes(stem))
  const numbers = isName ? resultsNamed(text, titles).map((at) => at + 1) : []
  if (numbers.length === 0) return text
  const [first, named] = [1, numbers.join(' and ')].map((number) => filled(which.name, { number }))
  return clips[0]!.reply.replace(first!, named!)
}
