import { type Word, wordsWithTagsIn } from '../english/grammar.ts'
import { type Ability, abilityOf } from './abilities.ts'
import { withPlainAmounts } from './amounts.ts'
import { type AskedLength, askedLengthOf, wantsLength, withoutLengths } from './asked-length.ts'
import { readClause } from './clause-reading.ts'
import type { ClauseReading } from './clause-record.ts'
import { type Clause, clausesOf } from './clauses.ts'
import { countOf, uncountedFormOf } from './counting.ts'
import { exclusionAt } from './exclusions.ts'
import { type AskedColor, colorIn, type Looks, looksIn } from './looks.ts'
import { messageLineOf, withoutScript } from './message-text.ts'
import { inEnglish, isForeign } from './own-sentences.ts'
import { FORMS, isOpenForm, textOf } from './phrases.ts'
import { isBarring } from './pieces.ts'
import { asksForPrice } from './price-question.ts'
import { wellSpelt } from './spelling.ts'
import type { AskedTopic } from './topics.ts'

/** What becomes of a video. */
export type Form = 'clips' | 'teaser' | 'summary' | 'edit'

/** What one message asks for, whatever was said before it. */
export type Reading = {
  form?: Form
  /** What it leads to where no form is known yet: who minds the pauses wants an edit. */
  impliedForm?: Form
  count?: number
  /** Others than there are. */
  isMore: boolean
  /** "New" ones, which are others only where there are some */
  isNew: boolean
  /** It names the best moments, and nothing that they are about. */
  isBest: boolean
  /** It tells only of some of those that are planned. */
  isPart: boolean
  about: (AskedTopic & { count?: number })[]
  /** Whatever it was about before, it may be about anything now. */
  isOpen: boolean
  /** What the video is about, by the way: "This is my talk about bees". */
  told: AskedTopic[]
  without: AskedTopic[]
  length?: AskedLength
  looks: Looks & AskedColor
  isPauseless: boolean
  isRetakeless: boolean
  isWhole: boolean
  /** It minds what is never done: "no music". */
  isGranted: boolean
  isQuestion: boolean
  /** How captions are to be, where that is said: "big white subtitles". */
  captionLooks: string[]
  /** It is to show a logo. */
  isBranded: boolean
  /** What else is wanted, of another kind: "3 clips and a teaser". */
  later?: Form
  /** What is asked of the moments that nobody here can judge: "funny". */
  tastes: string[]
  /** What it asks for that the assistant cannot do, in its own words. */
  beyond: string[]
}

type Flag =
  | 'isMore'
  | 'isNew'
  | 'isBest'
  | 'isOpen'
  | 'isPauseless'
  | 'isRetakeless'
  | 'isWhole'
  | 'isDressed'
  | 'isUpright'
  | 'isGranted'
  | 'isPart'
  | 'isBranded'

const LINK = /https?:\/\/\S+/g

/** Without the script that came with it, and in the spelling that is read here. */
export const wordsOfItsOwn = (message: string): string =>
  withPlainAmounts(wellSpelt(inEnglish(withoutScript(message).replace(LINK, ' '))))

function formOf(forms: Ability[], count = 1): Form | undefined {
  const isMade = (form: Ability): boolean => form !== 'edit' && (form !== 'summary' || count === 1)
  // "A teaser of a few short moments"
  const last = forms.findLast((form) => isMade(form) && form !== 'moment') ?? forms.findLast(isMade)
  // Of several teasers, each is a clip.
  if (last === 'teaser' && count > 1) return 'clips'
  if (last === 'teaser' || last === 'summary') return last
  if (last) return 'clips'
  return forms.length > 0 ? 'edit' : undefined
}

/** "Edit the whole video, and make 3 clips of it" */
function otherFormOf(wishes: ClauseReading[], words: Word[]): Form | undefined {
  const counts = wishes.flatMap((wish) => wish.counts)
  const other = uncountedFormOf(counts, words)
  if (other) return other
  const clipsAt = wishes.findIndex((wish) => wish.counts.some(({ form }) => form === 'clip'))
  const isWholeEdit = ({ forms, isWhole }: ClauseReading, at: number): boolean =>
    at !== clipsAt && isWhole && !forms.includes('clip')
  const isAlso = words.some(({ plain }) => /^(?:and|plus|also|then)$/.test(plain))
  return clipsAt >= 0 && isAlso && wishes.some(isWholeEdit) ? 'edit' : undefined
}

const NOTHING: ClauseReading = readClause({ mood: 'wish', words: [], isList: false })

/** Of another language only the words are known that it shares with English. */
function foreignWishOf(words: Word[]): ClauseReading {
  const abilities = words.map(({ plain }) => abilityOf(plain))
  const number = words.find(
    ({ plain }, at) => /^\d+$/.test(plain) && abilities.slice(at + 1, at + 4).includes('clip'),
  )
  return {
    ...NOTHING,
    forms: abilities.flatMap((each) => (each && FORMS.has(each) ? each : [])),
    counts: number
      ? [{ count: Number(number.plain), at: number, form: 'clip', isOwn: false, isMore: false }]
      : [],
    rest: words,
  }
}

function wishesIn(clauses: Clause[]): ClauseReading[] {
  // "Two clips: the price and the oven", but not "I want this colour: …"
  const isOfClips = clauses.some(({ words }) =>
    words.some(({ plain }) => isOpenForm(abilityOf(plain))),
  )
  // "Add my name: Ruth Hallam, Baker"
  const isListAt = ({ isList, words }: Clause, at: number): boolean =>
    isList &&
    isOfClips &&
    !words[0]!.is('Value') &&
    !isBarring(words[0]!) &&
    !words.some(({ plain }) => abilityOf(plain) === 'clip') &&
    !clauses[at - 1]?.words.some(({ plain }) => /^(?:add|put|write)$/.test(plain))
  return clauses.flatMap((clause, at) => {
    const exclusion = exclusionAt(clauses, at)
    if (exclusion) return exclusion
    return clause.mood === 'wish' ? readClause({ ...clause, isList: isListAt(clause, at) }) : []
  })
}

const listsIn = (wishes: ClauseReading[]): ClauseReading[] =>
  wishes.filter(({ isList, about }) => isList && about.length > 0)

/** "About my products: lamps, chairs and tables" is about these. */
function aboutIn(wishes: ClauseReading[]): Reading['about'] {
  const lists = listsIn(wishes)
  const about = (lists.length > 0 ? lists : wishes).flatMap((wish) => wish.about)
  return about.length > 0 ? about : wishes.flatMap(({ named }) => named)
}

const sharedIn = (wishes: ClauseReading[]): number =>
  aboutIn(wishes).reduce((sum, { count = 0 }) => sum + count, 0)

const isCounted = (word: Word | undefined): boolean =>
  word?.is('Noun') === true && !word.is('Pronoun') && word.mark === ''

function countIn(wishes: ClauseReading[], words: Word[]): number | undefined {
  const counts = wishes.flatMap((wish) => wish.counts)
  const count = countOf(counts, words)
  // "One short per topic: sleep, food, exercise"
  const isEach = words.some(
    ({ plain, mark }, at) =>
      plain === 'per' ||
      (/^(?:each|every)$/.test(plain) &&
        (isCounted(words[at + 1]) ||
          (mark === '' &&
            /^(?:of|for|on|about|clip|short|reel)$/.test(words[at - 1]?.plain ?? '')))),
  )
  const isListed = listsIn(wishes).length > 0 && (isEach || counts.length === 0)
  // "A clip per topic": nobody knows how many that are.
  if (isEach && !isListed && count === 1) return undefined
  const listed = isListed ? aboutIn(wishes).length : 0
  return Math.max(listed, count ?? 0) || undefined
}

/** Whether a whole video is to be shorter: "get this under a minute". */
function isShortening(text: string, words: Word[], { length }: Looks): boolean {
  const abilities = words.map(({ plain }) => abilityOf(plain))
  const isOfWhole =
    abilities.includes('video') || words.some(({ plain }) => /^(?:it|this|that)$/.test(plain))
  return !abilities.includes('clip') && (length === 'less' || (isOfWhole && wantsLength(text)))
}

const impliedFormOf = (isImplied: Partial<Record<Form, boolean>>): Form | undefined =>
  (Object.keys(isImplied) as Form[]).find((form) => isImplied[form])

const PARTS =
  '(?:them|these|those|the (?:\\S+ ){0,3}(?:clips|moments|parts|bits|highlights|scenes|stories))'
/** "Put them together", "stitch the best moments together" */
const JOINED = new RegExp(
  String.raw`\b(?:(?:put|cut|edit|string|glue|stitch|join|merge|combine) ${PARTS}(?: all)? together|(?:stitch|join|merge|combine) ${PARTS})\b`,
  'i',
)

/** "This is my talk about sailing" */
const introducedIn = (told: Clause[]): AskedTopic[] =>
  told
    .filter(({ words }) => words.some(({ plain }) => abilityOf(plain) === 'video'))
    .flatMap((clause) => readClause(clause).about)

const without = (text: string, part: string): string => text.replace(part, '')

function clausesIn(text: string, words: Word[]): Clause[] {
  const clauses = clausesOf(words)
  const isPriced = clauses.length === 1 && asksForPrice(text)
  return isPriced ? [{ ...clauses[0]!, mood: 'question' }] : clauses
}

const namesClips = ({ words }: Clause): boolean =>
  words.some(({ plain }) => abilityOf(plain) === 'clip')

/** Who has asked for something else wants the part that is to be cut out of it. */
function withoutCutParts(wishes: ClauseReading[], isBesideOther: boolean): ClauseReading[] {
  const isCut = ({ isCutting, about }: ClauseReading): boolean => isCutting && about.length > 0
  const isOther = (wish: ClauseReading): boolean =>
    !isCut(wish) && (wish.forms.length > 0 || wish.about.length > 0 || wish.isWhole)
  if (!isBesideOther && !wishes.some(isOther)) return wishes
  return wishes.map((wish) =>
    isCut(wish)
      ? { ...wish, forms: [], counts: [], about: [], without: [...wish.without, ...wish.about] }
      : wish,
  )
}

function read(message: string, isLater: boolean): Reading {
  const text = wordsOfItsOwn(messageLineOf(message))
  const words = wordsWithTagsIn(withoutLengths(text))
  const clauses = isForeign(text) ? [] : clausesIn(text, words)
  const told = clauses.filter(({ mood }) => mood === 'telling')
  const wishes = isForeign(text)
    ? [foreignWishOf(words)]
    : withoutCutParts(wishesIn(clauses), isLater || told.some(namesClips))
  const asked = clauses.filter(({ mood }) => mood !== 'telling')
  const isQuestion = asked.length > 0 && asked.every(({ mood }) => mood === 'question')

  const is = (flag: Flag): boolean => wishes.some((wish) => wish[flag])
  const count = countIn(isQuestion ? clauses.map(readClause) : wishes, words)
  const forms = wishes.flatMap((wish) => wish.forms)
  const later = otherFormOf(wishes, words)
  const isJoined = forms.length > 0 && JOINED.test(text)
  const form =
    (later ? 'clips' : isJoined ? 'summary' : formOf(forms, count)) ??
    (sharedIn(wishes) > 0 ? 'clips' : undefined)
  const seen = [...wishes.flatMap(({ rest }) => rest), ...told.flatMap((clause) => clause.words)]
  // "A fun clip" tells nothing of the captions.
  const ofLook = seen.filter((word, at) => !isOpenForm(abilityOf(seen[at + 1]?.plain ?? '')))
  const looks = { ...looksIn(textOf(seen)), family: looksIn(textOf(ofLook)).family }
  // "Make this a Reel" may mean all of it, or a moment.
  const isVague = is('isUpright') && !is('isWhole')
  const isEdit = is('isPauseless') || is('isRetakeless') || is('isWhole') || is('isDressed')
  const about = aboutIn(wishes)
  return {
    form,
    impliedForm: impliedFormOf({
      summary: isShortening(text, words, looks),
      // "Give me ten"
      clips: count !== undefined && count > 1 && !is('isMore') && !isQuestion,
      edit: isEdit && !isVague,
    }),
    count,
    isMore: is('isMore'),
    isNew: is('isNew'),
    isBest: about.length === 0 && is('isBest'),
    isPart: is('isPart'),
    about,
    isOpen: about.length === 0 && is('isOpen'),
    // Whoever introduces a video and then asks for something wants what they ask for.
    told: form ? [] : introducedIn(told),
    without: wishes.flatMap(({ without }) => without),
    length: askedLengthOf(text, form !== 'clips'),
    looks: {
      ...looks,
      ...colorIn(wishes.flatMap(({ beyond }) => beyond).reduce(without, text)),
      aspect: looks.aspect ?? (is('isUpright') ? '9:16' : undefined),
    },
    isPauseless: is('isPauseless'),
    isRetakeless: is('isRetakeless'),
    isWhole: is('isWhole'),
    isGranted: is('isGranted'),
    isQuestion,
    captionLooks: wishes.flatMap(({ captionLooks }) => captionLooks),
    isBranded: is('isBranded'),
    later,
    tastes: wishes.flatMap(({ tastes }) => tastes),
    beyond: wishes.flatMap(({ beyond }) => beyond),
  }
}

/** A conversation is read again with every message. */
const MOST_KEPT = 500
const kept = new Map<string, Reading>()

/** Beside an earlier wish, "cut the part about bread" wants it gone. */
export function readingOf(message: string, isLater = false): Reading {
  const key = `${isLater ? 'later' : 'first'}: ${message}`
  const reading = kept.get(key) ?? read(message, isLater)
  kept.delete(key)
  kept.set(key, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
