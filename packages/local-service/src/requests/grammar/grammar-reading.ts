import { type Word, wordsWithTagsIn } from '../../english/grammar.ts'
import { abilityOf } from '../words/abilities.ts'
import { withPlainAmounts } from '../words/amounts.ts'
import { type AskedLength, askedLengthOf, withoutLengths } from '../words/asked-length.ts'
import { namesBrand } from '../words/brand.ts'
import { type AskedColor, colorIn, type Looks, looksIn } from '../words/looks.ts'
import { withoutScript } from '../words/message-text.ts'
import { inEnglish, isForeign } from '../words/own-sentences.ts'
import { isOpenForm, textOf } from '../words/phrases.ts'
import { asksForPrice } from '../words/price-question.ts'
import { wellSpelt } from '../words/spelling.ts'
import type { AskedTopic, WantedTopic } from '../words/topics.ts'
import { type Form, formOf, impliedFormOf, isShortening, otherFormOf } from './asked-form.ts'
import { readClause } from './clause-reading.ts'
import { type Clause, clausesOf } from './clauses.ts'
import { aboutIn, countIn, foreignWishOf, sharedIn, wishesIn } from './wishes.ts'
import { inPlainWords } from './wordings.ts'

/** What one message asks for by its grammar, whatever was said before it. */
export type GrammarReading = {
  form?: Form
  /** What it leads to where no form is known yet: who minds the pauses wants an edit. */
  impliedForm?: Form
  count?: number
  /** Others than there are. */
  isMore: boolean
  /** It tells only of some of those that are planned. */
  isPart: boolean
  about: WantedTopic[]
  /** What the video is about, by the way: "This is my talk about bees". */
  told: AskedTopic[]
  without: AskedTopic[]
  /** "Cut the part about bread": beside another wish it goes, whatever these words mean alone. */
  cut: AskedTopic[]
  length?: AskedLength
  looks: Looks & AskedColor
  isPauseless: boolean
  isRetakeless: boolean
  isWhole: boolean
  isQuestion: boolean
  /** It tells something, and wants nothing. */
  isTold: boolean
  /** It is in another language, of which only a few words are known. */
  isForeign: boolean
  /** It is to show a logo, or the look of a brand. */
  isBranded: boolean
  /** What else is wanted, of another kind: "3 clips and a teaser". */
  later?: Form
  /** What it asks for that the assistant cannot do, in its own words. */
  beyond: string[]
}

type Flag =
  | 'isMore'
  | 'isPauseless'
  | 'isRetakeless'
  | 'isWhole'
  | 'isDressed'
  | 'isUpright'
  | 'isPart'
  | 'isBranded'

const LINK = /https?:\/\/\S+/g

/** Without the script that came with it, and well spelt. */
export const wordsOfItsOwn = (message: string): string =>
  wellSpelt(inEnglish(withoutScript(message).replace(LINK, ' ')))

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

export const inReadWords = (said: string): string => withPlainAmounts(inPlainWords(said))

export function grammarReadingOf(said: string): GrammarReading {
  const text = inReadWords(said)
  const words = wordsWithTagsIn(withoutLengths(text))
  const clauses = isForeign(text) ? [] : clausesIn(text, words)
  const told = clauses.filter(({ mood }) => mood === 'telling')
  const wishes = isForeign(text) ? [foreignWishOf(words)] : wishesIn(clauses)
  const asked = clauses.filter(({ mood }) => mood !== 'telling')
  const isQuestion = asked.length > 0 && asked.every(({ mood }) => mood === 'question')

  const is = (flag: Flag): boolean => wishes.some((wish) => wish[flag])
  const count = countIn(isQuestion ? clauses.map(readClause) : wishes, words)
  const forms = wishes.flatMap((wish) => wish.forms)
  const later = otherFormOf(wishes, words)
  const form =
    (later ? 'clips' : formOf(forms, text, count)) ?? (sharedIn(wishes) > 0 ? 'clips' : undefined)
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
    isPart: is('isPart'),
    about,
    // Whoever introduces a video and then asks for something wants what they ask for.
    told: form ? [] : introducedIn(told),
    without: wishes.flatMap(({ without }) => without),
    cut: wishes.flatMap(({ isCutting, without }) => (isCutting ? without : [])),
    length: askedLengthOf(text, form !== 'clips'),
    looks: {
      ...looks,
      ...colorIn(wishes.flatMap(({ beyond }) => beyond).reduce(without, text)),
      aspect: looks.aspect ?? (is('isUpright') ? '9:16' : undefined),
    },
    isPauseless: is('isPauseless'),
    isRetakeless: is('isRetakeless'),
    isWhole: is('isWhole'),
    isQuestion,
    isTold: clauses.length > 0 && told.length === clauses.length,
    isForeign: isForeign(text),
    isBranded: is('isBranded') || namesBrand(text),
    later,
    beyond: wishes.flatMap(({ beyond }) => beyond),
  }
}
