import { meaningsOf } from '@kavrix/meaning'

import { isSmallWord, stemOf, wordsIn } from '../english/words.ts'
import { type HeardVideo, wordsIn as spokenIn } from '../media/heard-video.ts'
import type { Reading } from '../requests/index.ts'
import { isKind, type Kind, meaningsOfTypical, TYPICAL } from './typical-questions.ts'

export type Asked = {
  kind: Kind
  isSure: boolean
  /** What the video says of it */
  said?: string
}

/**
 * So much of its likeness to a typical question is worth what the network tells of one, and that the
 * video says words that no typical one has: “What did the pizza cost?”
 */
const WORTH = { subject: 0.1, act: 0.05, film: 0.2 }
/** Less alike, it may be another question, and here it mostly is. */
const SURE = 0.7
const LEAST = 0.55
const SHARPNESS = 16

const MONEY_BACK = /\brefund|\b(?:money|credits?) back\b/i

/** Whoever wants their money back is sold nothing, whatever else is read; but not "a clip about the refund". */
export const wantsMoneyBack = ({ text, subjects, passages }: Reading): boolean =>
  subjects.includes('refund') ||
  (MONEY_BACK.test(text) &&
    !passages.some((each) => /wanted/.test(each.mark) && MONEY_BACK.test(each.text)))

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

const alike = (one: Float32Array, other: Float32Array): number =>
  one.reduce((sum, value, at) => sum + value * other[at]!, 0)

/** Several typical questions that are nearly as alike tell more than one. */
const togetherOf = (likenesses: number[]): number =>
  Math.log(likenesses.reduce((sum, each) => sum + Math.exp(SHARPNESS * each), 0)) / SHARPNESS

/** What each question wants to know: what the typical question asks that comes closest to it. */
export async function kindsAsked(
  questions: Reading[],
  videos: HeardVideo[] = [],
): Promise<Asked[]> {
  const typicalOnes = await meaningsOfTypical()
  const own = await meaningsOf(questions.map(({ text }) => text))
  const said = stemsSaidIn(videos)
  return questions.map(({ text, subjects, acts }, place) => {
    const isOfFilm = ownWordsIn(text).some((word) => said.has(stemOf(word)))
    const likenesses = typicalOnes.map((each) => alike(each, own[place]!))
    const ranked = TYPICAL.map(([kind, { of, asked }]) => {
      const isTold = (name: string): boolean => name === kind || of.includes(name)
      const worth =
        (subjects.some(isTold) ? WORTH.subject : 0) +
        (acts.some(isTold) ? WORTH.act : 0) +
        (isOfFilm && kind === 'inside' ? WORTH.film : 0)
      return { kind, likeness: togetherOf(likenesses.splice(0, asked.length)) + worth }
    })
    const { kind, likeness } = ranked.reduce((best, each) =>
      each.likeness > best.likeness ? each : best,
    )
    return { kind: likeness < LEAST ? 'unknown' : kind, isSure: likeness >= SURE }
  })
}
