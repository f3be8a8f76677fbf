import { NUMBER_WORDS } from '../../english/words.ts'
import { firstOrderOf, type Order } from '../../requests/index.ts'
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
/** "A video about the dog" looks for the dog, and "a wedding video" for nothing. */
const TOPIC = /\b(?:about|on|where|when|which|that)\b/i

export const withoutSent = (text: string): string => text.replaceAll(SENT, ' ')

/** Whether it looks for something in the films, and doesn't want all of them */
export const isOfTopic = ({ said, about }: Order): boolean =>
  about.length > 0 && TOPIC.test(withoutSent(said.text))

/** What several films are to become: one together, or one each; nothing where a message tells neither. */
export function joiningOf(order: Order, films = Infinity): 'one' | 'each' | undefined {
  const { said, form, count } = order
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
  if (namesJoining(text)) return 'one'
  if (SEVERAL.test(result) || !FILM.test(result)) return form === 'summary' ? 'one' : undefined
  return isOfTopic(order) ? undefined : 'one'
}

/** Whether a first message wants one film of all that came with it. */
export const wantsOneFilm = (text: string): boolean => joiningOf(firstOrderOf(text)) === 'one'

/** Whether a message says of a plan that several films are to become one, or one each. */
export const speaksOfJoining = ({ said: { text } }: Order): boolean =>
  [JOINING, SEPARATE, OF_ALL].some((each) => each.test(text)) || ofEachFilm(text) !== undefined
