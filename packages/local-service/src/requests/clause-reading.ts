import { numberOf, type Word } from '../english/grammar.ts'
import { type Ability, abilityOf, type Order, orderOf } from './abilities.ts'
import type { Clause } from './clauses.ts'
import { type AskedTopic, isAboutIt, topicEndOf, topicOf, topicsIn } from './topics.ts'

/** What one clause asks for. */
export type ClauseReading = {
  /** What is to be made: clips, a summary, an edit. */
  forms: Ability[]
  counts: number[]
  isMore: boolean
  about: (AskedTopic & { count?: number })[]
  /** What is only named: "the oven, please". */
  named: AskedTopic[]
  without: AskedTopic[]
  isWhole: boolean
  isPauseless: boolean
  isRetakeless: boolean
  isCaptioned: boolean
  /** What the editor does, or nobody. */
  beyond: string[]
  /** Everything that names no topic. */
  rest: Word[]
}

type State = {
  order?: Order
  /** The verb, where Kavrix does not know what it asks for. */
  strange?: Word
  preposition: string
  isBarred: boolean
  /** What was named last. */
  form?: Ability
  /** How many of it, until it is told what they are about. */
  count?: number
}

const FORMS = new Set<Ability | undefined>(['clip', 'moment', 'teaser', 'summary', 'edit'])
const MORE = /^(?:more|another|others?|different|further|extra)$/
const BARRING = /^(?:no|not|without|except|nothing|none|never|instead|than)$/
const KEEPING = /^(?:keep|leave|add|have|want|like)$/
const WHOLE = /^(?:whole|entire|full|complete|all)$/
const SEVERAL: Record<string, number> = { couple: 2, few: 3, dozen: 12 }

export const textOf = (words: Word[]): string => words.map(({ text }) => text).join(' ')

const isInPhrase = (word: Word): boolean =>
  MORE.test(word.plain) ||
  (word.is('Noun', 'Determiner', 'Adjective', 'Value', 'Gerund', 'Participle') &&
    !(word.is('Pronoun') && !word.is('Possessive')))

/** "The three best moments", from its first word on. */
function phraseAt(words: Word[], start: number): Word[] {
  const length = words
    .slice(start)
    .findIndex((word, index) => !isInPhrase(word) || (index > 0 && word.mark !== ''))
  return words.slice(start, length < 0 ? words.length : start + length)
}

function countIn(phrase: Word[]): number | undefined {
  const several = phrase.find(({ plain }) => Object.hasOwn(SEVERAL, plain))
  if (several) return SEVERAL[several.plain]! / (phrase[0]!.plain === 'half' ? 2 : 1)
  const numbers = phrase.filter((word) => word.is('Cardinal') && !word.is('Unit'))
  const isReference = phrase[0]!.is('Determiner', 'Possessive') && !MORE.test(phrase[0]!.plain)
  if (numbers.length === 0 || (isReference && numbers.at(-1)!.plain === 'one')) return undefined
  return numberOf(textOf(numbers))
}

/** Where the words begin that tell what a clip is about, if they do so here. */
function topicStartAt(words: Word[], at: number, { form, order }: State): number | undefined {
  const word = words[at]!
  if (isAboutIt(word)) return at + 1
  const isOfClips = form === 'clip' || form === 'moment' || form === 'teaser'
  if (/^(?:on|of|covering|with)$/.test(word.plain) && isOfClips && words[at + 1]) {
    const phrase = phraseAt(words, at + 1)
    // "Of the christmas story", but not "of the best moments" or "of my class video"
    const isVideo = phrase.some(({ plain }) => ['video', 'time'].includes(abilityOf(plain) ?? ''))
    const topic = topicOf(phrase.filter(({ plain }) => abilityOf(plain) === undefined))
    const isDefinite = phrase[0]?.is('Determiner', 'Possessive') ?? false
    const isNamed = topic && !isVideo && (word.plain !== 'with' || isDefinite)
    return isNamed || /^(?:what|how|why)$/.test(words[at + 1]!.plain) ? at + 1 : undefined
  }
  if (!/^(?:where|when|how|what|why)$/.test(word.plain) || !(isOfClips || order)) return undefined
  const inner = words.findIndex((each, place) => place > at && isAboutIt(each))
  return inner < 0 ? at : inner + 1
}

/** "For my students", but not "look for the oven" or "what do you want for two clips" */
function isAudienceAt(words: Word[], at: number): boolean {
  const isSearch = /^(?:look|search)$/.test(words[at - 2]?.root ?? '')
  return !isSearch && !phraseAt(words, at).some(({ plain }) => abilityOf(plain) === 'clip')
}

export function readClause({ words, isList }: Clause): ClauseReading {
  const reading: ClauseReading = {
    forms: [],
    counts: [],
    isMore: false,
    about: [],
    named: [],
    without: [],
    isWhole: false,
    isPauseless: false,
    isRetakeless: false,
    isCaptioned: false,
    beyond: [],
    rest: [],
  }
  const state: State = { preposition: '', isBarred: false }

  const takeTopics = (topics: AskedTopic[]): void => {
    if (state.isBarred) return void reading.without.push(...topics)
    const { count } = state
    reading.about.push(
      ...topics.map((topic) => (topics.length === 1 ? { ...topic, count } : topic)),
    )
    state.count = undefined
  }

  const takeForm = (phrase: Word[], form: Ability, formAt: number): void => {
    const [first] = phrase
    const head = phrase[formAt]!
    state.form = form
    // "The robot part" and "pricing clips" are about them.
    const countedAt = phrase.findLastIndex(
      (word, at) => at < formAt && (word.is('Value') || Object.hasOwn(SEVERAL, word.plain)),
    )
    const telling = phrase
      .slice(countedAt + 1, formAt)
      .filter((word) => word.is('Noun', 'Gerund') && !word.is('Possessive', 'Value'))
    const topic = telling.every(({ plain }) => abilityOf(plain) === undefined) && topicOf(telling)
    const isPart = form === 'moment' && phrase[0]!.is('Determiner')
    if (topic) takeTopics([isPart ? { ...topic, phrase: textOf(phrase) } : topic])
    // "My reel" and "this clip" are there already.
    const isThere = first!.is('Possessive') || /^(?:this|these|those|that)$/.test(first!.plain)
    if (state.isBarred || (isThere && form === 'clip')) return
    const isSingle = !head.is('Plural') && !head.plain.endsWith('s')
    const count =
      countIn(phrase.slice(0, formAt + 1)) ?? (isSingle && form !== 'edit' ? 1 : undefined)
    if (count !== undefined) reading.counts.push((state.count = count))
    reading.forms.push(form)
  }

  const takeVideo = (phrase: Word[]): void => {
    reading.isWhole ||= phrase.some(({ plain }) => WHOLE.test(plain))
    const count = countIn(phrase)
    // "Into a finished video", "make two videos"
    const isNew = phrase[0]!.is('Value') || /^an?$/.test(phrase[0]!.plain)
    if (!isNew || state.isBarred) return
    if (count && count > 1) reading.counts.push(count)
    reading.forms.push(count && count > 1 ? 'clip' : 'edit')
    state.form = 'edit'
  }

  const takePhrase = (phrase: Word[]): void => {
    const { isBarred, preposition, order, strange } = state
    const formAt = phrase.findLastIndex(({ plain }) => FORMS.has(abilityOf(plain)))
    const head = phrase[formAt] ?? phrase.findLast((word) => word.is('Noun')) ?? phrase.at(-1)!
    const isForStudio = phrase.some(({ plain }) => abilityOf(plain) === 'studio')
    const ability = formAt < 0 && isForStudio ? 'studio' : abilityOf(head.plain)
    reading.isMore ||= phrase.some(({ plain }) => MORE.test(plain))
    if (FORMS.has(ability)) return takeForm(phrase, ability!, formAt)
    if (ability === 'video') return takeVideo(phrase)
    if (
      phrase.every((word) => word.is('Value', 'Determiner', 'Adjective') || MORE.test(word.plain))
    ) {
      const count = preposition === '' ? countIn(phrase) : undefined
      if (count) {
        reading.counts.push((state.count = count))
        state.form ??= 'clip'
      }
      return
    }
    const isKept = KEEPING.test(words.find((word) => word.is('Verb'))?.root ?? '') && !isBarred
    if (ability === 'pause') reading.isPauseless ||= !isKept
    else if (ability === 'take') reading.isRetakeless ||= !isKept
    else if (ability === 'studio' || ability === 'time') reading.beyond.push(textOf(phrase))
    else if (ability === 'caption' && !isBarred) reading.isCaptioned = true
    else if (ability === 'caption' || (ability === 'look' && isBarred))
      reading.beyond.push(textOf(phrase))
    else if (ability === undefined && (preposition === '' || isBarred)) {
      const topic = topicOf(phrase)
      const isDefinite = phrase[0]!.is('Determiner', 'Possessive', 'ProperNoun')
      if (topic && isBarred) reading.without.push(topic)
      else if (
        topic &&
        !strange &&
        !words.at(-1)!.after.includes(':') &&
        (isDefinite || order === 'make') &&
        order !== 'edit'
      )
        reading.named.push(topic)
    }
  }

  const takeVerb = (word: Word, at: number): void => {
    state.preposition = ''
    const isOut = words
      .slice(at + 1, at + 6)
      .some(({ plain }) => plain === 'out' || plain === 'off')
    const order =
      isOut && /^(?:take|leave|cut|edit|keep)$/.test(word.root) ? 'leaveOut' : orderOf(word.root)
    if (order === 'leaveOut') state.isBarred = !state.isBarred
    if (order === 'edit') reading.forms.push('edit')
    if (order === 'sumUp') reading.forms.push('summary')
    if (!order && !word.is('Auxiliary', 'Modal', 'Copula') && !state.form) state.strange ??= word
    state.order = order ?? state.order
  }

  let at = 0
  while (at < words.length) {
    const word = words[at]!
    const isListed =
      isList && at === 0 && !words.some(isAboutIt) && abilityOf(word.plain) === undefined
    const start = isListed ? 0 : topicStartAt(words, at, state)
    if (start !== undefined && start < words.length) {
      const end = topicEndOf(words, start)
      const said = words.slice(start, end)
      // "A version where the dead air is gone"
      if (start === at && said.some(({ plain }) => abilityOf(plain) === 'pause')) {
        reading.isPauseless = true
      } else takeTopics(topicsIn(said))
      at = end
      continue
    }
    if (word.plain === 'for' && isAudienceAt(words, at + 1)) {
      // Who is to watch, and where: "for people who love the sea"
      const audience = words
        .slice(at + 1)
        .findIndex(
          (each) => each.mark !== '' || isAboutIt(each) || /^(?:with|where|from)$/.test(each.plain),
        )
      const end = audience < 0 ? words.length : at + 1 + audience
      reading.rest.push(...phraseAt(words, at + 1))
      at = end
      continue
    }
    reading.rest.push(word)
    const isBarring = BARRING.test(word.plain) || word.is('Negative')
    if (isBarring && (words[at + 1]?.mark ?? '') === '' && at + 1 < words.length) {
      state.isBarred = true
      state.preposition = ''
      at++
    } else if (isInPhrase(word) && !word.is('Infinitive', 'Imperative')) {
      const phrase = phraseAt(words, at)
      if (word.mark !== '' && state.form) state.isBarred = false
      takePhrase(phrase)
      reading.rest.push(...phrase.slice(1))
      at += phrase.length
    } else {
      if (word.is('Preposition')) state.preposition = word.plain
      else if (word.is('Verb')) takeVerb(word, at)
      at++
    }
  }
  const isUnread = [
    reading.forms,
    reading.counts,
    reading.about,
    reading.without,
    reading.beyond,
  ].every(({ length }) => length === 0)
  if (
    state.strange &&
    isUnread &&
    !reading.isPauseless &&
    !reading.isRetakeless &&
    !reading.isCaptioned
  ) {
    reading.beyond.push(textOf(words))
  }
  return reading
}
