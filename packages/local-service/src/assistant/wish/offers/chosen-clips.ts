import { tellingStemsIn } from '../../../english/words.ts'
import { messageLineOf, numbersIn, readingOf } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Facts, Results } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Offer } from '../offer.ts'
import type { Wish } from '../wish.ts'

const { which } = REPLIES

export type ClipOption = Required<Omit<Offer, 'set' | 'titles' | 'way' | 'step'>>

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

/** "One more about the horn", "the first two square": whoever orders something of its own answers no question. */
function isOwnOrder(written: string, count: number): boolean {
  const { passages, looks } = readingOf(messageLineOf(written), {
    state: 'made',
    form: 'clips',
    count,
  })
  return looks.aspect !== undefined || passages.some(({ mark }) => mark === 'further')
}

/** What is said in a clip by its place, those that went behind those that are there */
export function saidAtIn(there: Wish | undefined, gone: Results | undefined, { saidIn }: Facts) {
  const ids = [there?.results, gone].flatMap((each) => each?.projectIds ?? [])
  return (place: number): string => (ids[place] ? saidIn(ids[place]) : '')
}

/** The places of the clips that answer which ones are meant. */
export function clipsChosen(
  written: string,
  options: Partial<Offer>[],
  saidAt: (place: number) => string = () => '',
): number[] {
  const ofClips = options.filter(isOfClip)
  const isPressed = ofClips.some(({ reply }) => reply === written)
  if (ofClips.length === 0 || (!isPressed && isOwnOrder(written, ofClips.length))) return []
  const [start = 1] = numbersIn(ofClips[0]?.reply ?? '')
  const said = ofClips.map((_, at) => saidAt(start - 1 + at))
  // "9 and 10", where eight are there, and only those that went can be chosen
  const counted = written.replaceAll(/\b\d+\b/g, (number) =>
    Number(number) < start ? number : String(Number(number) - start + 1),
  )
  return placesChosen(isPressed ? written : counted, ofClips, said).map((at) => start - 1 + at)
}

/** "Bring them back" and "the last one can go" choose none: they order something else. */
const ORDERING =
  /\b(?:bring|back|put|get|give|keep|leave|delete|remove|drop|undo|restore|make|do|(?:can|must|should|(?:has|have) to) go)\b|\btake\b.*\b(?:out|away|off)\b/i
/** "I'll take the first", "only the first" */
const CHOOSING =
  /^\W*(?:(?:i|we)(?:['’](?:ll|d))? (?:take|have|want|like|pick|choose|go for)\b\s*)?(?:only|just)?\b/i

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
