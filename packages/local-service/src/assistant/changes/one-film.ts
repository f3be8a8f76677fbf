import { USUAL_LENGTHS } from '../../choosing/index.ts'
import { NUMBER_WORDS } from '../../english/words.ts'
import {
  type AskedLength,
  firstOrderOf,
  type Form,
  lengthToldIn,
  type Order,
  type PlanLine,
} from '../../requests/index.ts'
import { ofEachFilm } from './per-film.ts'

const NUMBER = String.raw`(?:\d+|${NUMBER_WORDS.slice(2).join('|')})`
const SHOTS = String.raw`(?:clips?|videos?|films?|shots?|takes?|parts?|files?|recordings?|footage|scenes?|bits?|pieces?|material|snippets?)`
/** What was sent, by whatever name: "these clips", "all ten shots", "from 3 videos", "I have 12 clips" */
const SENT = new RegExp(
  String.raw`\b(?:(?:(?:the|these|those|this|my|our|all|both|of|from|each|every) )+(?:${NUMBER} )?|(?:here (?:are|is)|i have|i['’]ve(?: got)?|we have|we['’]ve(?: got)?|i (?:filmed|shot|made|took)|sent) (?:you )?(?:${NUMBER} )?)(?:[\p{L}'’-]+ ){0,3}?${SHOTS}\b`,
  'giu',
)

const SEPARATE =
  /\b(?:separate|individual)(?:ly| (?:films|videos|files|clips))\b|\bby (?:itself|themselves)\b|\bone by one\b|\b(?:each|every) (?:one|video|film|recording|take|shot|of (?:them|these|those))\b/i
const OF_EACH =
  /\b(?:one|an?) (?:\p{L}+ )?(?:film|video|movie)s?,? (?:each|per|(?:for|of|from) (?:each|every))\b/giu
const JOINING =
  /\b(?:merg|join|combin|stitch|splic|concat|assembl|montage|compil)\p{L}*|\btogether\b|\bone after (?:the other|another)\b|\bback to back\b|\b(?:in|into|as|to) (?:just )?(?:a single|one)\b(?! (?:minute|second|hour|by))|\bone (?:\p{L}+ )?(?:film|video|movie)\b|\bone (?!clip|short|reel|teaser|moment|bit|part|scene|thing)\p{L}+ (?:out of|from|of) (?:these|those|all|my)\b/iu
/** "A 2 minute film of all three" */
const OF_ALL =
  /\b(?:film|video|movie|recap|summary) (?:of|from|out of|with) (?:all|both|everything|these|them)\b/i
export const namesJoining = (text: string): boolean => JOINING.test(text)
/** "One film of all 4" is none of the finished clips. */
export const namesOneFilm = (text: string): boolean =>
  /\b(?:one|a single) (?:\p{L}+ )?(?:film|video|movie)\b|\ba (?:[\p{L}\d-]+ ){0,3}(?:film|movie)\b/iu.test(
    text,
  )
/** What there is to be one of */
const FILM =
  /\b(?:films?|videos?|movies?|reel|vlog|recap|montage|compilation|after-?movie|slideshow|documentary|tiktok|short|story|clip|summary|highlights)\b(?! ?(?:clips|moments))/i
const SEVERAL = /\b(?:clips|shorts|reels|tiktoks|videos|films|teasers)\b/i
const COUNTED = new RegExp(
  String.raw`\b${NUMBER} (?:[\p{L}'’-]+ ){0,2}(?:highlights|moments|${SEVERAL.source})`,
  'iu',
)
const CLIP = /\b(?:clips?|shorts?|reels?|tiktoks?|moments?|highlights?)\b/i
const MOMENT = /\b(?:clip|short|reel|tiktok|moment)\b/i
const THEM = /\b(?:these|those|them|all of (?:it|this))\b/i
/** Of these, the best is not the shortest. */
const TAKES =
  /\b(?:takes|tries|attempts|versions)\b|\b(?:best|last|good) take\b|\b(?:two|three|four|several|many|\d) times\b/i
const BEST = /\b(?:highlights?|recap|best|summ\p{L}+|short|montage|compil\p{L}*)\b/iu
/** "A video about the dog" looks for the dog, and "a wedding video" for nothing. */
const TOPIC = /\b(?:about|on|where|when|which|that)\b/i

const withoutSent = (text: string): string => text.replaceAll(SENT, ' ')

/** What several films are to become: one together, or one each; nothing where a message tells neither. */
function joiningOf(
  { said, form, about, count }: Order,
  films = Infinity,
): 'one' | 'each' | undefined {
  const { text } = said
  const result = withoutSent(text)
  const ofEach = ofEachFilm(text)
  if (form === 'teaser') return ofEach || count === films ? 'each' : undefined
  // "10 seconds of each, in one film", but "one film per lesson"
  const isTogether = JOINING.test(text.replaceAll(OF_EACH, ' '))
  const isOfEach = !isTogether && (ofEach !== undefined || SEPARATE.test(text))
  // "2 from each" are clips.
  const isOfClips = (ofEach?.count ?? 1) > 1 || (form !== 'edit' && CLIP.test(result))
  if (isOfEach) return isOfClips ? undefined : 'each'
  if (COUNTED.test(result)) return undefined
  if (JOINING.test(text)) return 'one'
  if (SEVERAL.test(result) || !FILM.test(result)) return form === 'summary' ? 'one' : undefined
  return about.length > 0 && TOPIC.test(result) ? undefined : 'one'
}

/** Whether a first message wants one film of all that came with it. */
export const wantsOneFilm = (text: string): boolean => joiningOf(firstOrderOf(text)) === 'one'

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
function togetherOf({ said, length: told, about }: Order, films: Films): Omit<Joined, 'isOneFilm'> {
  const { text } = said
  const { lengthMs } = ofEachFilm(text) ?? {}
  const length = lengthMs
    ? lengthToldIn(`about ${(lengthMs / 1_000) * films.count} seconds`)
    : (told ?? films.length)
  const isOfTopic = about.length > 0 && TOPIC.test(withoutSent(text))
  if (isOfTopic) return { form: 'summary', lines: linesOf('summary', length?.phrase) }
  const isOfBest = BEST.test(withoutSent(text)) && !TAKES.test(text)
  const isJoined = JOINING.test(text)
  const mostMs =
    length?.mostMs ?? (isOfBest ? USUAL_LENGTHS.summary.mostMs : isJoined ? Infinity : WHOLE_MS)
  const lasting = length?.phrase ?? (isOfBest ? BEST_OF_ALL : LONG_FILM)
  const [form, phrase] = films.ms <= mostMs ? (['edit'] as const) : (['summary', lasting] as const)
  return { form, lines: [['About', 'anything'], ...linesOf(form, phrase)] }
}

/** Each film whole, or cut down to a length */
function apartOf({ said: { text }, form, length }: Order): Omit<Joined, 'isOneFilm'> {
  const own = form === 'teaser' ? form : length || BEST.test(text) ? 'summary' : 'edit'
  return { form: own, lines: linesOf(own, length?.phrase) }
}

/** Whether a message says of a plan that several films are to become one, or one each. */
const speaksOfJoining = ({ said: { text } }: Order): boolean =>
  [JOINING, SEPARATE, OF_ALL].some((each) => each.test(text)) || ofEachFilm(text) !== undefined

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

/** What becomes of several films by a message that speaks of all of them; nothing where it doesn't tell. */
export function joinedBy(read: Order, films: Films, text = read.said.text): Joined | undefined {
  const order = { ...read, said: { ...read.said, text } }
  const isOfAll = JOINING.test(text) || THEM.test(text) || withoutSent(text) !== text
  // "One clip" of long recordings is their best moment.
  const isMoment = films.ms > WHOLE_MS && order.form !== 'teaser' && MOMENT.test(text) && !isOfAll
  const joining = films.count > 1 && !isMoment ? joiningOf(order, films.count) : undefined
  if (!joining) return undefined
  return joining === 'one'
    ? { isOneFilm: true, ...togetherOf(order, films) }
    : { isOneFilm: false, ...apartOf(order) }
}
