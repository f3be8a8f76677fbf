import { meaningsOf } from '@kavrix/meaning'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { stemOf, tellingStemsIn } from '../../english/words.ts'
import { filmWordsIn } from '../../film-names/film-words.ts'
import { wordsNaming } from '../../film-names/film.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { Present, Reading } from '../../requests/index.ts'
import { FURTHER, namedIn, namesNothing, ownWordsIn, stemsSaidIn } from './question-words.ts'
import { isKind, type Kind, oddsOf, TYPICAL } from './typical-questions.ts'

/** What a question asks, as far as that is known */
export type Asked = {
  kind: Kind
  isSure: boolean
  /** What the video says of it */
  said?: string
}

/** What was spoken of before: a question that names nothing goes on about it. */
export type SpokenOf = { topic: string; isOfFilm: boolean }

/**
 * How much it adds to the odds of a kind that the network reads a question as such a one, that the video
 * says words that no other question has, “What did the pizza cost?”, that it was spoken of before, and
 * that something is to be in there
 */
const WORTH = { subject: 3, act: 1, film: 3, further: 2, there: 8 }

const OF_FILM = new Set<Kind>(['inside', 'shown', 'about', 'stories'])
/** Questions about all of it */
const OF_FILM_WHOLE = new Set<Kind>(['about', 'best', 'stories'])
/** Questions that may name what is said there */
const OF_WORDS = new Set<Kind>(['inside', 'shown', 'best'])
export const isOfFilm = ({ kind }: Pick<Asked, 'kind'>): boolean => OF_FILM.has(kind)
/** Less likely, it may well be another question, and here it mostly is. */
const SURE = 0.5
const LEAST = 0.2

/** Whoever wants their money back is sold nothing, whatever else is read. */
export const wantsMoneyBack = ({ subjects }: Reading): boolean => subjects.includes('refund')

/** What the network alone makes of a question */
export function learntKindOf(question: Reading): Asked | undefined {
  if (wantsMoneyBack(question)) return { kind: 'refund', isSure: true }
  const [subjects, acts]: string[][] = [question.subjects, question.acts]
  const subject = subjects!.find(isKind)
  const kind = subject ?? acts!.find(isKind)
  return kind && { kind, isSure: subject !== undefined && subject !== 'able' }
}

const OF_REST = /\b(?:more|else|other|stor(?:y|ies)|moments?|bits?)\b/i
/** "How long is it?" is asked of clips, once there are any. */
const OF_FILM_ITSELF =
  /\b(?:video|film|movie|recording|footage|original|talk|episode|interview|lecture)\b/i

/** What a question stands beside: what else its message says, and what there is */
type Thread = {
  beside?: string
  before?: SpokenOf
  state?: Present['state']
  about?: string[]
}

/** What a question is about: "and is it paid?" names nothing, and goes on about what was spoken of. */
export const subjectOf = ({ text }: Reading, { beside, before }: Thread): string =>
  before && !namedIn(`${beside} ${text}`) ? `${before.topic} ${text}` : text

/** "Is the goat in it?" */
export const IN_THERE =
  /\b(?:in|inside) (?:it|there|here|them|this|these|those|(?:one|any|some)\b(?= of\b|\W*$))\b/i
/** "Have I paid for it?" */
const OF_ASKER = /\b(?:am|are|did|do|have|was|were) (?:I|we|you)\b/i
const isOfPast = (text: string): boolean =>
  !OF_ASKER.test(text) && wordsWithTagsIn(text).some(({ is }) => is('PastTense', 'Participle'))

/** What was asked about the film: whoever wants more of that goes on with it, "and what else?" */
async function threadOf({ topic }: { topic: string }): Promise<Asked> {
  const asked = { text: topic, subjects: [], acts: [] } as unknown as Reading
  const [{ kind } = { kind: 'inside' as Kind }] = await kindsAsked([asked])
  return { kind: OF_FILM_WHOLE.has(kind) ? 'stories' : 'inside', isSure: true }
}

/** What each question wants to know, by what it means and what the network reads. */
export async function kindsAsked(
  questions: Reading[],
  videos: HeardVideo[] = [],
  { beside, before, state, about = [] }: Thread = {},
): Promise<Asked[]> {
  const said = stemsSaidIn(videos)
  const planned = new Set(tellingStemsIn(about.join(' ')))
  const films = videos.map(({ source }) => source)
  const names = films.length > 1 ? films.flatMap((film) => wordsNaming(film, films)) : []
  // "What's left in the wedding film?" names one of several, and nothing in it.
  const withoutNames = (text: string): string =>
    OF_FILM_ITSELF.test(text)
      ? text.replaceAll(/[\p{L}\p{N}]+ ?/gu, (word) =>
          names.includes(stemOf(word.trim())) ? '' : word,
        )
      : text
  const meanings = await meaningsOf(questions.map(({ text }) => withoutNames(text)))
  const isSaid = (text = ''): boolean =>
    ownWordsIn(withoutNames(text)).some((word) => said.has(stemOf(word)))
  const isGoingOn = ({ text }: Reading): boolean => FURTHER.test(text) && namesNothing(text)
  const thread = before?.isOfFilm && questions.some(isGoingOn) ? await threadOf(before) : undefined
  return questions.map((question, place) => {
    const { text, subjects, acts } = question
    if (thread && isGoingOn(question)) return thread
    // "And the cow stays, right?" asks what becomes of a clip, and not where a film tells of cows.
    if (state !== 'none' && question.passages?.some(({ mark }) => mark === 'kept'))
      return { kind: 'becomes', isSure: true }
    // "Which of them are from the interview?" asks about clips, and nothing that is said there.
    const isOfFilmAlone = filmWordsIn(text).length > 0 && namesNothing(text) && !OF_REST.test(text)
    // "It was a hostel. Is there anything?"
    const isFurther = before?.isOfFilm || (!namedIn(text) && isSaid(beside))
    const ofFilm = (isSaid(text) ? WORTH.film : 0) + (isFurther ? WORTH.further : 0)
    // "Are there captions in it?" names nothing that is only said in films.
    const isNamed =
      namedIn(text) !== undefined || tellingStemsIn(text).some((stem) => planned.has(stem))
    const isInThere = IN_THERE.test(text) && isNamed
    const isOfFilmItself = OF_FILM_ITSELF.test(text)
    const ranked = TYPICAL.filter(([kind]) => kind !== 'film' || isOfFilmItself).map(
      ([kind, { of }]) => {
        const isRead = (name: string): boolean => name === kind || of.includes(name)
        const odds =
          oddsOf(kind, meanings[place]!) +
          (subjects.some(isRead) ? WORTH.subject : 0) +
          (acts.some(isRead) ? WORTH.act : 0) +
          (OF_WORDS.has(kind) ? ofFilm : 0) +
          (isInThere && kind !== 'about' && OF_FILM.has(kind) ? WORTH.there : 0)
        return { kind, share: Math.exp(odds) }
      },
    )
    const all = ranked.reduce((sum, { share }) => sum + share, 0)
    const { kind, share } = ranked.reduce((best, each) => (each.share > best.share ? each : best))
    // "And is it paid?": before anything is made, only the film has a past.
    const isOfPastAlone = state === 'none' && (isFurther || isSaid(text)) && isOfPast(text)
    if (state === 'made' && isOfFilmAlone && OF_FILM.has(kind))
      return { kind: 'there', isSure: true }
    if (isOfPastAlone && !OF_WORDS.has(kind)) return { kind: 'inside', isSure: true }
    const likelihood = share / all
    if (likelihood >= LEAST) return { kind, isSure: likelihood >= SURE }
    return learntKindOf(question) ?? { kind: 'unknown', isSure: false }
  })
}
