import { USUAL_LENGTHS } from '../../choosing/index.ts'
import {
  type AskedLength,
  firstOrderOf,
  type Form,
  lengthToldIn,
  type Order,
  type PlanLine,
} from '../../requests/index.ts'
import {
  isOfTopic,
  joiningOf,
  namesJoining,
  namesOneFilm,
  speaksOfJoining,
  withoutSent,
} from './joining-words.ts'
import { ofEachFilm } from './per-film.ts'

const MOMENT = /\b(?:clip|short|reel|tiktok|moment)\b/i
const THEM = /\b(?:these|those|them|all of (?:it|this))\b/i
/** Of these, the best is not the shortest. */
const TAKES =
  /\b(?:takes|tries|attempts|versions)\b|\b(?:best|last|good) take\b|\b(?:two|three|four|several|many|\d) times\b/i
const BEST = /\b(?:highlights?|recap|best|summ\p{L}+|short|montage|compil\p{L}*)\b/iu

/** So long a film of shots may be that nobody has given a length. */
const WHOLE_MS = 300_000
const LONG_FILM = 'about 3 minutes'
const BEST_OF_ALL = 'about 60 seconds'

/** Several films, how long they last together, and how long it was to be so far */
type Films = { count: number; ms: number; length?: AskedLength }
/** What a request says from now on */
type Joined = { isOneFilm: boolean; form: Form; lines: PlanLine[] }

const NAMES = { edit: 'the whole video', summary: 'a summary', teaser: 'a teaser' }
const linesOf = (form: keyof typeof NAMES, length?: string): PlanLine[] => [
  ['As', NAMES[form]],
  ...(length ? [['Lasting', length] satisfies PlanLine] : []),
]

/** All of each film, or the best parts of all, as there is room for them. */
function togetherOf(order: Order, films: Films): Omit<Joined, 'isOneFilm'> {
  const { said, length: told } = order
  const { text } = said
  const { lengthMs } = ofEachFilm(text) ?? {}
  const length = lengthMs
    ? lengthToldIn(`about ${(lengthMs / 1_000) * films.count} seconds`)
    : (told ?? films.length)
  if (isOfTopic(order)) return { form: 'summary', lines: linesOf('summary', length?.phrase) }
  const isOfBest = BEST.test(withoutSent(text)) && !TAKES.test(text)
  const mostMs =
    length?.mostMs ??
    (isOfBest ? USUAL_LENGTHS.summary.mostMs : namesJoining(text) ? Infinity : WHOLE_MS)
  const lasting = length?.phrase ?? (isOfBest ? BEST_OF_ALL : LONG_FILM)
  const [form, phrase] = films.ms <= mostMs ? (['edit'] as const) : (['summary', lasting] as const)
  return { form, lines: [['About', 'anything'], ...linesOf(form, phrase)] }
}

/** Each film whole, or cut down to a length */
function apartOf({ said: { text }, form, length }: Order): Omit<Joined, 'isOneFilm'> {
  const own = form === 'teaser' ? form : length || BEST.test(text) ? 'summary' : 'edit'
  return { form: own, lines: linesOf(own, length?.phrase) }
}

/** What becomes of several films by a message that speaks of all of them; nothing where it doesn't tell. */
export function joinedBy(read: Order, films: Films, text = read.said.text): Joined | undefined {
  const order = { ...read, said: { ...read.said, text } }
  const isOfAll = namesJoining(text) || THEM.test(text) || withoutSent(text) !== text
  // "One clip" of long recordings is their best moment.
  const isMoment = films.ms > WHOLE_MS && order.form !== 'teaser' && MOMENT.test(text) && !isOfAll
  const joining = films.count > 1 && !isMoment ? joiningOf(order, films.count) : undefined
  if (!joining) return undefined
  return joining === 'one'
    ? { isOneFilm: true, ...togetherOf(order, films) }
    : { isOneFilm: false, ...apartOf(order) }
}

/** The same for a plan that there is: "a shorter video" says nothing of their number, nor "2 of each" of clips. */
export function joinedAnew(text: string, films: Films, form?: Form): Joined | undefined {
  const read = films.count > 1 ? firstOrderOf(text) : undefined
  // "One of each" of teasers
  const order = read && {
    ...read,
    form: form === 'teaser' && !namesOneFilm(text) ? form : read.form,
  }
  const joined = order && speaksOfJoining(order) ? joinedBy(order, films) : undefined
  const isOfClips =
    form === 'clips' && !joined?.isOneFilm && !/\b(?:films?|videos?|whole)\b/i.test(text)
  return isOfClips ? undefined : joined
}
