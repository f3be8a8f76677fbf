import type { Word } from '../../english/grammar.ts'
import { abilityOf } from '../words/abilities.ts'
import { FORMS, isOpenForm, textOf } from '../words/phrases.ts'
import type { AskedTopic } from '../words/topics.ts'
import { readClause } from './clause-reading.ts'
import { type ClauseReading, nothingIn } from './clause-record.ts'
import type { Clause } from './clauses.ts'
import { countOf } from './counting.ts'
import { exclusionAt } from './exclusions.ts'
import { isBarring } from './pieces.ts'

/** Of another language only the words are known that it shares with English. */
export function foreignWishOf(words: Word[]): ClauseReading {
  const abilities = words.map(({ plain }) => abilityOf(plain))
  const number = words.find(
    ({ plain }, at) => /^\d+$/.test(plain) && abilities.slice(at + 1, at + 4).includes('clip'),
  )
  return {
    ...nothingIn(false),
    forms: abilities.flatMap((each) => (each && FORMS.has(each) ? each : [])),
    counts: number
      ? [{ count: Number(number.plain), at: number, form: 'clip', isOwn: false, isMore: false }]
      : [],
    rest: words,
  }
}

function readingsOf(clauses: Clause[]): ClauseReading[] {
  // "Two clips: the price and the oven", "one for each: …", but not "I want this colour: …"
  const isOfClips = clauses.some(
    ({ words }) =>
      words.some(({ plain }) => isOpenForm(abilityOf(plain))) ||
      /^(?:just |only )?(?:one|1) (?:for|about|on|per) (?:each|every)\b/i.test(textOf(words)),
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
    // "3 clips about goats. If there are none, take the dog"
    const isCondition = clauses[at - 1]?.words[0]!.plain === 'if'
    if (isCondition && clauses.slice(0, at - 1).some(({ mood }) => mood === 'wish')) return []
    return clause.mood === 'wish' ? readClause({ ...clause, isList: isListAt(clause, at) }) : []
  })
}

const listsIn = (wishes: ClauseReading[]): ClauseReading[] =>
  wishes.filter(({ isList, about }) => isList && about.length > 0)

/** "About my products: lamps, chairs and tables" is about these. */
export function aboutIn(wishes: ClauseReading[]): (AskedTopic & { count?: number })[] {
  const lists = listsIn(wishes)
  const about = (lists.length > 0 ? lists : wishes).flatMap((wish) => wish.about)
  return about.length > 0 ? about : wishes.flatMap(({ named }) => named)
}

export const sharedIn = (wishes: ClauseReading[]): number =>
  aboutIn(wishes).reduce((sum, { count = 0 }) => sum + count, 0)

const isCounted = (word: Word | undefined): boolean =>
  word?.is('Noun') === true && !word.is('Pronoun') && word.mark === ''

export function countIn(wishes: ClauseReading[], words: Word[]): number | undefined {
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
  // "A clip per topic": nobody knows how many that are, unless they were named before.
  if (isEach && !isListed && count === 1) {
    const { length } = aboutIn(wishes)
    return length > 1 ? length : undefined
  }
  const listed = isListed ? aboutIn(wishes).length : 0
  return Math.max(listed, count ?? 0) || undefined
}

const namesClips = ({ words }: Clause): boolean =>
  words.some(({ plain }) => abilityOf(plain) === 'clip')

/** Who has asked for something else wants the part that is to be cut out of it. */
function withoutCutParts(wishes: ClauseReading[], isBesideOther: boolean): ClauseReading[] {
  const cutIn = ({ about, named }: ClauseReading): AskedTopic[] =>
    about.length > 0 ? about : named
  const isCut = (wish: ClauseReading): boolean => wish.isCutting && cutIn(wish).length > 0
  const isOther = (wish: ClauseReading): boolean =>
    !isCut(wish) && (wish.forms.length > 0 || wish.about.length > 0 || wish.isWhole)
  if (!isBesideOther && !wishes.some(isOther)) return wishes
  return wishes.map((wish) =>
    isCut(wish)
      ? {
          ...wish,
          forms: [],
          counts: [],
          about: [],
          named: [],
          without: [...wish.without, ...cutIn(wish)],
        }
      : wish,
  )
}

/** What the clauses of a message ask for. */
export const wishesIn = (clauses: Clause[]): ClauseReading[] =>
  withoutCutParts(
    readingsOf(clauses),
    clauses.some((clause) => clause.mood === 'telling' && namesClips(clause)),
  )
