import { meaningsOf } from '@kavrix/meaning'

import typical from '../../content/questions.json' with { type: 'json' }
import type { Reading } from '../requests/index.ts'

/** What a question wants to know, by the name of its answer */
export type Kind = keyof typeof typical
export type Asked = {
  kind: Kind
  isSure: boolean
  /** What the video says of it */
  said?: string
}

type Told = Pick<Reading, 'subjects' | 'acts'>
type Typical = { of: string[]; asked: string[] }
const TYPICAL = Object.entries<Typical>(typical) as [Kind, Typical][]

const isKind = (name: string): name is Kind => Object.hasOwn(typical, name)

/** What the network tells of a question is worth so much of its likeness to a typical one. */
const WORTH = { subject: 0.15, neighbour: 0.1, act: 0.05 }
/** Less alike, it may be another question. */
const SURE = 0.7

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

function worthOf({ subjects, acts }: Told, kind: Kind, of: string[]): number {
  const told: string[] = subjects
  const isNear = told.some((subject) => of.includes(subject))
  const ofSubject = told.includes(kind) ? WORTH.subject : isNear ? WORTH.neighbour : 0
  return ofSubject + (acts.some((act) => act === kind || of.includes(act)) ? WORTH.act : 0)
}

const alike = (one: Float32Array, other: Float32Array): number =>
  one.reduce((sum, value, at) => sum + value * other[at]!, 0)

const TYPICAL_TEXTS = TYPICAL.flatMap(([, { asked }]) => asked)
let known: Float32Array[] | undefined

/** Reads what can be read before anybody asks: that takes longer than any question. */
export const readTypical = async (signal?: AbortSignal): Promise<Float32Array[]> =>
  (known ??= await meaningsOf(TYPICAL_TEXTS, signal))

/** What each question wants to know: what the typical question asks that comes closest to it. */
export async function kindsAsked(questions: Reading[]): Promise<Asked[]> {
  const typicalOnes = await readTypical()
  const own = await meaningsOf(questions.map(({ text }) => text))
  return questions.map(({ subjects, acts }, place) => {
    const likenesses = typicalOnes.map((each) => alike(each, own[place]!))
    const ranked = TYPICAL.map(([kind, { of, asked }]) => {
      const likeness = Math.max(...likenesses.splice(0, asked.length))
      return { kind, likeness: likeness + worthOf({ subjects, acts }, kind, of) }
    })
    const { kind, likeness } = ranked.reduce((best, each) =>
      each.likeness > best.likeness ? each : best,
    )
    return { kind, isSure: likeness >= SURE }
  })
}
