import { meaningsOf } from '@kavrix/meaning'

import { isSmallWord, stemOf, wordsIn } from '../../english/words.ts'
import { type HeardVideo, wordsIn as spokenIn } from '../../media/heard-video.ts'
import type { Reading } from '../../requests/index.ts'
import { isKind, type Kind, oddsOf, TYPICAL } from './typical-questions.ts'

export type Asked = {
  kind: Kind
  isSure: boolean
  /** What the video says of it */
  said?: string
}

/**
 * How much it adds to the odds of a kind that the network reads a question as such a one, and that
 * the video says words that no other question has: “What did the pizza cost?”
 */
const WORTH = { subject: 3, act: 1, film: 3 }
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

const STEMS = TYPICAL.flatMap(([, { asked }]) =>
  asked.flatMap((each) => [...new Set(wordsIn(each).map(stemOf))]),
)
/** What several typical questions say tells of none what it is about. */
const COMMON = new Set(STEMS.filter((stem, at) => STEMS.indexOf(stem) < at))

/** The words by which a question is unlike all others */
export const ownWordsIn = (question: string): string[] =>
  wordsIn(question).filter((word) => {
    const stem = stemOf(word)
    return !isSmallWord(word.toLowerCase()) && !isSmallWord(stem) && !COMMON.has(stem)
  })

export const stemsSaidIn = (videos: HeardVideo[]): Set<string> =>
  new Set(
    videos.flatMap((video) => spokenIn(video).flatMap(({ text }) => wordsIn(text).map(stemOf))),
  )

/** What each question wants to know, by what it means and what the network reads. */
export async function kindsAsked(
  questions: Reading[],
  videos: HeardVideo[] = [],
): Promise<Asked[]> {
  const meanings = await meaningsOf(questions.map(({ text }) => text))
  const said = stemsSaidIn(videos)
  return questions.map((question, place) => {
    const { text, subjects, acts } = question
    const isOfFilm = ownWordsIn(text).some((word) => said.has(stemOf(word)))
    const ranked = TYPICAL.map(([kind, { of }]) => {
      const isTold = (name: string): boolean => name === kind || of.includes(name)
      const odds =
        oddsOf(kind, meanings[place]!) +
        (subjects.some(isTold) ? WORTH.subject : 0) +
        (acts.some(isTold) ? WORTH.act : 0) +
        (isOfFilm && (kind === 'inside' || kind === 'shown') ? WORTH.film : 0)
      return { kind, share: Math.exp(odds) }
    })
    const all = ranked.reduce((sum, { share }) => sum + share, 0)
    const { kind, share } = ranked.reduce((best, each) => (each.share > best.share ? each : best))
    const likelihood = share / all
    if (likelihood >= LEAST) return { kind, isSure: likelihood >= SURE }
    return learntKindOf(question) ?? { kind: 'unknown', isSure: false }
  })
}
