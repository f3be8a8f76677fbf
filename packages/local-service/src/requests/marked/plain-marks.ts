import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { isMood } from '../words/moods.ts'
import { namesQuestions, wantsAnswers } from './asker.ts'
import { CLIP_FROM } from './film-parts.ts'
import { withBestCounted, withSomeOfKind, withSomethingCounted } from './kinds-ordered.ts'
import { asKinds, withItsTopic, withKindsJoined, withoutKindRefused } from './kinds.ts'
import { withNamesAdded, withoutLabels } from './names-added.ts'
import { withWholeList } from './names-listed.ts'
import { namesQuestionRound, QUESTION_ROUND } from './question-round.ts'

type Mark = MarkedPassage['mark']

/** Marks that count for nothing right behind some words, or between them and others. */
const VOID: { of: Mark[]; text?: RegExp; behind: RegExp; before?: RegExp }[] = [
  // "The postman one" is a story, and no number.
  { of: ['some', 'count', 'further'], text: /^one$/i, behind: /\bthe (?!other )\p{L}+ $/iu },
  // "Only 12 seconds? I need more than that"
  { of: ['length', 'most', 'least'], behind: /^\W*(?:only|just) $/i, before: /^\s*\?/ },
  // "15 seconds is still not enough"
  {
    of: ['length', 'most', 'least'],
    behind: /(?:)$/,
    before:
      /^(?: (?:is|are|was|were)|['’]s)?(?:n['’]t enough|(?: (?:still|just|really|way|far|much|a bit))* (?:not enough|too (?:short|little|brief)))\b/i,
  },
  // "Two interviews this time" are films.
  {
    of: ['some', 'count', 'further'],
    behind: /(?:^|[.!?;\u23ce]\s*)(?:(?:here are|i have|i['’]ve got|got) )?$/i,
    before: /^ (?:interviews|recordings|episodes|podcasts)\b[^,.;:!?]*(?:[.!?\u23ce]|$)/i,
  },
  {
    of: ['wanted'],
    text: /^(?:interviews|recordings|episodes|podcasts)\b/i,
    behind: /(?:^|[.!?;\u23ce]\s*)(?:(?:here are|i have|i['’]ve got|got) )?\p{L}+ $/iu,
  },
  // "Tone: warm and honest"
  { of: ['other'], behind: /(?:^|[.!?;\u23ce])[\s•*-]*$/, before: /^ ?: / },
  // "A trailer about the village, not only about the goats"
  { of: ['unwanted'], behind: /\bnot (?:only|just) (?:about )?$/i },
  // "I need these in 10 minutes", "ready by 18:00", but not "I need it in 2 minutes"
  {
    of: ['length', 'most', 'least', 'from'],
    behind:
      /\b(?:(?:finish\p{L}*|ready|done)(?: \p{L}+)? (?:in|by)|need (?:(?:them|these|those) in|\p{L}+ by)) $/iu,
  },
  // "My 3 minute video" is as long as it is.
  {
    of: ['length', 'most', 'least'],
    behind: /\b(?:my|our|his|her|their|this|these) $/i,
    before:
      /^[ -]?(?:\p{L}+[ -])?(?:long )?(?:video|film|recording|footage|interview|talk|episode)/iu,
  },
]

/** "Start at 5:20", "a clip from the first two minutes": without these words a place would mean something else. */
const OPENING = new RegExp(
  String.raw`\b(?:start|begin)\p{L}*(?: (?:at|from|with))? $|${CLIP_FROM}(?:the )?$`,
  'iu',
)

function plainOf(passage: MarkedPassage, whole: string): MarkedPassage[] {
  const { mark, text, start } = passage
  const before = whole.slice(0, start)
  const next = whole.slice(start + text.length)
  const isVoid = VOID.some(
    (each) =>
      each.of.includes(mark) &&
      (each.text?.test(text) ?? true) &&
      each.behind.test(before) &&
      (each.before?.test(next) ?? true),
  )
  if (isVoid) return []
  // "One about the cat, another about the whale, a third about the bridge"
  if (/^a third$/i.test(text) && /\b(?:another|second)\b/i.test(before))
    return [{ ...passage, text: 'a' }]
  // "Plus a third one about the bridge"
  if (/^(?:an? )?(?:second|third|fourth|fifth) (?:one|clip)$/i.test(text)) {
    const [article = ''] = /\ban? $/i.exec(before) ?? []
    if (article || /^an? /i.test(text))
      return [{ ...passage, text: 'a', start: start - article.length }]
  }
  const [opening = ''] = (mark === 'from' && OPENING.exec(before)) || []
  return [{ ...passage, text: opening + text, start: start - opening.length }]
}

/** "The ones that'll make my band cry": what clips will do to people is nothing that they show. */
const EFFECT =
  /\b(?:ones?|clips?|moments?|stor(?:y|ies)|bits?|parts?|stuff|something) (?:that|which)(?:['’]ll| will| would) [^,.;:!?\u23ce]+/giu

function withoutEffects(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const effects = [...whole.matchAll(EFFECT)]
  const isEffect = ({ mark, text, start }: MarkedPassage): boolean =>
    mark === 'wanted' &&
    !isMood(text) &&
    effects.some(
      ({ index, 0: words }) => start + text.length > index && start < index + words.length,
    )
  return passages.filter((each) => !isEffect(each))
}

/** "The sheep jumping into the" | "water": one thing that is both wanted and to stay out was misread, and is neither. */
function withoutTorn(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const isTorn = (one?: MarkedPassage, next?: MarkedPassage): boolean =>
    one !== undefined &&
    next !== undefined &&
    [one.mark, next.mark].toSorted().join() === 'unwanted,wanted' &&
    /^ ?$/.test(whole.slice(one.start + one.text.length, next.start))
  return passages.filter(
    (each, at) => !isTorn(passages[at - 1], each) && !isTorn(each, passages[at + 1]),
  )
}

/** "A serious one" counts one, and not two. */
const withoutCountedTwice = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  passages.filter(({ mark, text, start }, at) => {
    const last = passages.slice(0, at).findLast((each) => each.mark === mark)
    const between = last && whole.slice(last.start + last.text.length, start)
    return !(
      /^ones?$/i.test(text) &&
      /^an?$/i.test(last?.text ?? '') &&
      /^(?: \p{L}+){1,2} $/u.test(between!)
    )
  })

const NEXT_CLAUSE = /,? and (?=(?:where|when|how|what|why) )/i

/** "Where the wood comes from and where the strings come from" are two things. */
function asClauses(passage: MarkedPassage): MarkedPassage[] {
  const { mark, text, start } = passage
  const [first = '', ...others] = text.split(NEXT_CLAUSE)
  const isOfClauses = /\b(?:where|when|how|what|why) /i.test(first)
  if (mark !== 'wanted' || !isOfClauses || others.length === 0) return [passage]
  return [first, ...others].map((clause) => {
    return { ...passage, text: clause, start: start + text.indexOf(clause) }
  })
}

/** "Politics" at the start of a sentence is no name. */
function inSentence(text: string, before: string): string {
  const isOpening = /(?:^|[.!?:⏎])[\s"“•-]*$/.test(before) && /^\p{Lu}\p{Ll}/u.test(text)
  return isOpening && !wordsWithTagsIn(text)[0]?.is('ProperNoun')
    ? text[0]!.toLowerCase() + text.slice(1)
    : text
}

const isClause = (text: string): boolean => wordsWithTagsIn(text).some((word) => word.is('Verb'))

const OPENING_CLAUSE = /(?:^|(?<=^,? ))(?:when|where) /i
const CLAUSE = /^,? (?:when|where|who|how) [^,.;:!?()⏎“”"]+/i
/** "The night only four people came" tells which night. */
const TIME = /\b(?:night|day|time|morning|evening|afternoon|week|summer|winter|year|moment)$/i
const OF_TIME =
  /^ (?!(?:and|or|but|in|at|of|for|with|please|too|also|one|ones|clip)\b)[^,.;:!?()⏎“”"]+/i
const BESIDE_CLAUSE =
  /,? (?:please|pls|thanks?|too|also|as well|instead|and|but|or|so|because|since|that's|it's)$/i

/** "The end, when he goes back to her" is all of that, also where its clause is marked by itself. */
function withClauses(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const endOf = ({ start, text }: MarkedPassage): number => start + text.length
  return passages.reduce<MarkedPassage[]>((told, passage, at) => {
    const last = told.at(-1)
    const isOwn =
      last?.mark === 'wanted' &&
      passage.mark === 'wanted' &&
      !OPENING_CLAUSE.test(last.text) &&
      /^,? $/.test(whole.slice(endOf(last), passage.start).replace(OPENING_CLAUSE, '')) &&
      OPENING_CLAUSE.test(whole.slice(endOf(last), endOf(passage)).replace(/^,? /, ''))
    // "The honest letter instead of the careful one" tells of both.
    const isBeside =
      last?.mark === 'wanted' &&
      passage.mark === 'wanted' &&
      /^ (?:instead of|rather than) $/i.test(whole.slice(endOf(last), passage.start))
    if (isOwn || isBeside)
      return [...told.slice(0, -1), { ...last, text: whole.slice(last.start, endOf(passage)) }]
    if (passage.mark !== 'wanted') return [...told, passage]
    const behind = whole.slice(endOf(passage), passages[at + 1]?.start)
    const found = CLAUSE.exec(behind) ?? (TIME.test(passage.text) ? OF_TIME.exec(behind) : null)
    const clause = (found?.[0] ?? '').trimEnd().replace(BESIDE_CLAUSE, '')
    return [...told, isClause(clause) ? { ...passage, text: passage.text + clause } : passage]
  }, [])
}

/** "The hiring ones" are about hiring, and "the part where they sing" shows "where they sing". */
function asTopic(passage: MarkedPassage, whole: string): MarkedPassage {
  const { mark, text, start } = passage
  if (mark !== 'wanted' && mark !== 'unwanted') return passage
  const before = whole.slice(0, start)
  const [opening = ''] = /\b(?:where|when) $/i.exec(before) ?? []
  const where = opening && isClause(text) ? opening : ''
  const topic = text.replace(
    /,? (?:ones?|clips?|videos?|by itself|alone|please|pls|thanks?(?: you)?)$/i,
    '',
  )
  return { ...passage, text: inSentence(where + topic, before), start: start - where.length }
}

/** Who wants them about questions wants nothing from a part of the film. */
const BESIDE = /\b(?:about|on) $/i

/** What is asked and answered is a part of the film, and nothing that somebody speaks of. */
function asPlace(passage: MarkedPassage, whole: string): MarkedPassage {
  const { mark, text, start } = passage
  if (BESIDE.test(whole.slice(0, start))) return passage
  if (mark === 'unwanted' && namesQuestions(text)) return { ...passage, mark: 'leftOut' }
  const isPlace = namesQuestionRound(text) || wantsAnswers(text, whole)
  return mark === 'wanted' && isPlace ? { ...passage, mark: 'from' } : passage
}

/** "One for each speaker" is about none, and "one per question" is from the questions. */
function withoutGroup(passage: MarkedPassage, whole: string, all: MarkedPassage[]) {
  const isGroup =
    passage.mark === 'wanted' &&
    // "A clip each of Terry, Amina and Ruth"
    !/^\p{Lu}\p{Ll}/u.test(passage.text) &&
    all.some(({ mark }) => mark === 'each') &&
    /\b(?:per|each|every)(?: of)? $/i.test(whole.slice(0, passage.start))
  if (!isGroup) return [passage]
  const isOfQuestions = /^(?:the )?questions?\b/i.test(passage.text)
  return isOfQuestions ? [{ ...passage, mark: 'from' as const, text: QUESTION_ROUND }] : []
}

export function plainMarksIn(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const plain = withKindsJoined(
    withSomeOfKind(
      withClauses(
        withNamesAdded(
          withoutLabels(
            withWholeList(
              withoutEffects(withoutCountedTwice(withoutTorn(passages, whole), whole), whole),
              whole,
            ),
            whole,
          ),
          whole,
        ),
        whole,
      ),
      whole,
    ),
    whole,
  )
    .flatMap((passage) => withoutGroup(passage, whole, passages))
    .flatMap((passage) => plainOf(asPlace(asTopic(passage, whole), whole), whole))
    .flatMap(asClauses)
    .flatMap((passage) => withoutKindRefused(passage, whole))
    .flatMap(asKinds)
    .flatMap((passage, at, all) => withItsTopic(passage, at, all, whole))
  return withBestCounted(withSomethingCounted(plain, whole), whole)
}
