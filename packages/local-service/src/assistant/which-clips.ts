import { tellingStemsIn } from '../english/words.ts'
import { numbersIn } from '../requests/index.ts'
import { apartTold } from './clips-told.ts'
import { placesNamed, tellingIn } from './named-clips.ts'
import type { Offer } from './offer.ts'
import { filled, REPLIES } from './replies.ts'
import type { Draft } from './reply.ts'
import type { Results, Wish } from './wish.ts'

const { which } = REPLIES

type ClipOption = Required<Omit<Offer, 'way'>>

function questionOf(question: string, results: Results, start = 0): Draft {
  const options = results.titles.map((title, at): ClipOption => {
    const number = filled(which.number, { number: start + at + 1 })
    const apart = apartTold(results, at)
    return { label: `“${title}”`, detail: [number, ...apart].join(', '), reply: number }
  })
  return { told: [], question, card: { type: 'choices', options } }
}

/** "I'd like to keep the sea": whether the others are to go */
function whetherOthersGo({ titles }: Results, going: number[]): Draft {
  const kept = [...titles.keys()].filter((at) => !going.includes(at))
  const listed = (names: string[]): string => new Intl.ListFormat('en').format(names)
  const clips = listed(kept.map((at) => filled(which.name, { number: at + 1 })))
  const { question, only, all } = which.others
  const options = [
    {
      ...only,
      detail: listed(kept.map((at) => `“${titles[at]}”`)),
      reply: filled(only.reply, { clips }),
    },
    all,
  ]
  return { told: [], question, card: { type: 'choices', options } }
}

/** Nobody can tell which of the finished clips are meant: whoever has said it chooses one. */
export function whichClipsOf({ results, latest }: Wish): Draft {
  if (latest?.isKeeping) return whetherOthersGo(results!, latest.spoken.places)
  // Those that went are counted behind those that are there.
  return latest?.gone
    ? questionOf(which.back, latest.gone, results!.titles.length)
    : questionOf(which.meant, results!)
}

/** "Two are enough" doesn't say which. */
export const whichGoOf = (there: Results): Draft => questionOf(which.going, there)

/** Whoever quotes a title means its clip, and no words in it; nobody has to quote it to the letter. */
export const withNumbers = (text: string, { titles }: Pick<Results, 'titles'>): string =>
  text.replaceAll(/(?:\bthe )?["“]([^"“”]+)["”](?: (?:one|clip)\b)?/gi, (quote, title: string) => {
    const said = new Set(tellingStemsIn(title))
    const isAlike = (each: string): boolean =>
      said.size > 1 && said.symmetricDifference(new Set(tellingStemsIn(each))).size === 0
    const exact = titles.filter((each) => each === title)
    const [named, other] = exact.length > 0 ? exact : titles.filter(isAlike)
    return named !== undefined && other === undefined
      ? filled(which.name, { number: titles.indexOf(named) + 1 })
      : quote
  })

/** What somebody says who takes out the clip at a place */
export const takenOut = (place: number): string =>
  filled(which.out, { clip: filled(which.name, { number: place + 1 }) })

export const isOfClip = (option: Partial<ClipOption>): option is ClipOption =>
  option.detail?.startsWith(filled(which.number, {})) ?? false

/** "Yes, the food one" chooses, and agrees to no plan. */
const YES = /^\W*(?:yes|yeah|yep|ok(?:ay)?|sure)\b,? (?=(?:the|that)\b)/i

/** The places of the clips that answer which ones are meant. */
export function clipsChosen(
  written: string,
  options: Partial<Offer>[],
  saidAt: (place: number) => string = () => '',
): number[] {
  const ofClips = options.filter(isOfClip)
  const [start = 1] = numbersIn(ofClips[0]?.reply ?? '')
  const said = ofClips.map((_, at) => saidAt(start - 1 + at))
  return placesChosen(written, ofClips, said).map((at) => start - 1 + at)
}

/** "Bring them back" chooses none: it orders something else. */
const ORDERING =
  /\b(?:bring|back|put|get|give|keep|leave|delete|remove|drop|undo|restore|make|do)\b|\btake\b.*\b(?:out|away|off)\b/i
/** "I'll take the first" */
const CHOOSING = /^\W*(?:i|we)(?:['’](?:ll|d))? (?:take|have|want|like|pick|choose|go for)\b/i

/** What an answer chooses: by a button, or by what it is called. */
export function placesChosen(
  written: string,
  options: Partial<Offer>[],
  said: string[] = [],
): number[] {
  const pressed = options.findIndex(({ reply }) => reply === written)
  if (pressed >= 0) return [pressed]
  const text = written.replace(YES, '').replace(CHOOSING, '')
  const titles = options.map(({ label = '' }) => label)
  const known = tellingStemsIn([...titles, ...said].join(' '))
  const isName = tellingIn(text).every((stem) => known.includes(stem))
  return isName && !ORDERING.test(text)
    ? placesNamed(text, { titles, ...(said.some(Boolean) && { said: () => said }) })
    : []
}
