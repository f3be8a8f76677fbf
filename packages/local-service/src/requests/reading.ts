import { type Word, wordsWithTagsIn } from '../english/grammar.ts'
import { type Ability, abilityOf } from './abilities.ts'
import { type AskedLength, askedLengthOf, wantsLength, withoutLengths } from './asked-length.ts'
import { type ClauseReading, readClause } from './clause-reading.ts'
import { type Clause, clausesOf } from './clauses.ts'
import { type AskedColor, colorIn, type Looks, looksIn } from './looks.ts'
import { inEnglish, isForeign } from './own-sentences.ts'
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
  isQuestion: boolean
  /** What it asks for that the assistant cannot do, in its own words. */
  beyond: string[]
}

const LINK = /https?:\/\/\S+/g
const BULLET = /:?\s*\n\s*(?:[-–•*]|\d+[.)])\s+/g

/** What follows a request that ends in a colon is quoted, like a recording's script. */
export const isQuoting = (text: string): boolean => /^[^\n]*:[^\S\n]*(?:\n|$)/.test(text)

/** A list is read like one that stands in a line. */
const inOneLine = (text: string): string => {
  const [first = '', ...items] = text.split(BULLET)
  return items.length > 0 ? `${first}: ${items.join(', ')}` : text
}

export const wordsOfItsOwn = (message: string): string => {
  const text = inOneLine(inEnglish(message.replace(LINK, ' ')))
  return wellSpelt(isQuoting(text) ? text.split('\n')[0]! : text)
}

const FORMS_OF_LISTS = new Set<Ability | undefined>(['clip', 'moment', 'teaser'])

function formOf(forms: Ability[], count = 1): Form | undefined {
  const last = forms.findLast((form) => form !== 'edit' && (form !== 'summary' || count === 1))
  if (last === 'teaser' || last === 'summary') return last
  if (last) return 'clips'
  return forms.length > 0 ? 'edit' : undefined
}

/** "This is my talk about sailing" */
const isIntroduction = ({ words }: Clause): boolean =>
  words.some(({ plain }) => abilityOf(plain) === 'video')

const EMPTY: ClauseReading = readClause({ mood: 'wish', words: [], isList: false })

/** Of another language only the words are known that it shares with English. */
function foreignReadingOf(words: Word[]): ClauseReading {
  const forms = words.flatMap(({ plain }) => abilityOf(plain) ?? [])
  const known = ['clip', 'moment', 'teaser', 'edit']
  const number = words.findIndex(({ plain }, at) => {
    const isCounting = words.slice(at + 1, at + 4).some((next) => abilityOf(next.plain) === 'clip')
    return /^\d+$/.test(plain) && isCounting
  })
  return {
    ...EMPTY,
    forms: forms.filter((form) => known.includes(form)),
    counts: number < 0 ? [] : [Number(words[number]!.plain)],
    rest: words,
  }
}

function read(message: string): Reading {
  const text = wordsOfItsOwn(message)
  const words = wordsWithTagsIn(withoutLengths(text))
  const clauses = isForeign(text) ? [] : clausesOf(words)
  // "Two clips: the price and the oven", but not "I want this colour: …"
  const isClipList = words.some(({ plain }) => FORMS_OF_LISTS.has(abilityOf(plain)))
  const wishes = clauses
    .filter(({ mood }) => mood === 'wish')
    .map((clause) => readClause({ ...clause, isList: clause.isList && isClipList }))
  if (isForeign(text)) wishes.push(foreignReadingOf(words))
  const told = clauses.filter(({ mood }) => mood === 'telling')
  const all = <Key extends keyof ClauseReading>(key: Key) => wishes.map((wish) => wish[key])

  // "About my products: lamps, chairs and tables"
  const lists = wishes.filter(({ isList, about: listed }) => isList && listed.length > 0)
  const about = (lists.length > 0 ? lists : wishes).flatMap((wish) => wish.about)
  const questions = clauses.filter(({ mood }) => mood === 'question')
  const isQuestion = clauses.length > 0 && questions.length === clauses.length
  const counts = isQuestion
    ? questions.flatMap((clause) => readClause(clause).counts)
    : all('counts').flat()
  const shared = about.reduce((sum, topic) => sum + (topic.count ?? 0), 0)
  // "One short per topic: sleep, food, exercise"
  const isEach = words.some(({ plain }) => plain === 'per' || plain === 'each')
  const listed = lists.length > 0 && (isEach || counts.length === 0) ? about.length : 0
  const count = Math.max(shared, listed, ...counts) || undefined
  const form = formOf(all('forms').flat(), count) ?? (shared > 0 ? 'clips' : undefined)
  const [isPauseless, isRetakeless, isWhole, isDressed] = (
    ['isPauseless', 'isRetakeless', 'isWhole', 'isDressed'] as const
  ).map((key) => all(key).includes(true)) as [boolean, boolean, boolean, boolean]
  const isEdit = isPauseless || isRetakeless || isWhole || isDressed
  const looks = looksIn(
    [...all('rest').flat(), ...told.flatMap((clause) => clause.words)]
      .map(({ plain }) => plain)
      .join(' '),
  )
  // "Get this under a minute"
  const isOfWhole = words.some(
    ({ plain }) => /^(?:it|this|that)$/.test(plain) || abilityOf(plain) === 'video',
  )
  const isClip = words.some(({ plain }) => abilityOf(plain) === 'clip')
  const isShortening = !isClip && (looks.length === 'less' || (isOfWhole && wantsLength(text)))
  return {
    form,
    impliedForm: isShortening ? 'summary' : isEdit ? 'edit' : undefined,
    count,
    isMore: all('isMore').includes(true),
    about: about.length > 0 ? about : all('named').flat(),
    isOpen: about.length === 0 && all('isOpen').includes(true),
    // Whoever introduces a video and then asks for something wants what they ask for.
    told: form ? [] : told.filter(isIntroduction).flatMap((clause) => readClause(clause).about),
    without: all('without').flat(),
    length: askedLengthOf(text, form !== 'clips'),
    looks: { ...looks, ...colorIn(text) },
    isPauseless,
    isRetakeless,
    isWhole,
    isQuestion,
    beyond: all('beyond').flat(),
  }
}

/** A conversation is read again with every message. */
const MOST_KEPT = 500
const kept = new Map<string, Reading>()

export function readingOf(message: string): Reading {
  const reading = kept.get(message) ?? read(message)
  kept.delete(message)
  kept.set(message, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
