import { createHash } from 'node:crypto'

import { encoderVersion } from '@kavrix/meaning'

import learnt from '../../../content/learnt-questions.json' with { type: 'json' }
import typical from '../../../content/questions.json' with { type: 'json' }

/** What a question wants to know, by the name of its answer */
export type Kind = keyof typeof typical
/** As what the reader reads such questions beside its own name, and how people ask them */
type Typical = { of: string[]; asked: string[] }

/** How far each number of a question's meaning speaks for a kind, in steps, and how far any question does */
export type Learnt = {
  from: string
  step: number
  kinds: Record<string, { usual: number; steps: string }>
}

export const TYPICAL = Object.entries<Typical>(typical) as [Kind, Typical][]
export const isKind = (name: string): name is Kind => Object.hasOwn(typical, name)

/** What was learnt from other questions, or with another encoder, is worth less. */
export const learntFrom = (): string =>
  createHash('sha1')
    .update(JSON.stringify([encoderVersion(), typical]))
    .digest('hex')
    .slice(0, 8)

export const LEARNT: Learnt = learnt

const WEIGHTS = new Map(
  Object.entries(LEARNT.kinds).map(([kind, { usual, steps }]) => [
    kind,
    { usual, steps: new Int8Array(Buffer.from(steps, 'base64')) },
  ]),
)

/** The logarithm of the odds that a question of such a meaning is of a kind */
export function oddsOf(kind: Kind, meaning: Float32Array): number {
  const { usual, steps } = WEIGHTS.get(kind) ?? { usual: -Infinity, steps: [] }
  return usual + LEARNT.step * meaning.reduce((sum, value, at) => sum + value * (steps[at] ?? 0), 0)
}
