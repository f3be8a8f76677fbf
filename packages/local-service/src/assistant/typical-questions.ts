import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'

import { encoderVersion, meaningsOf } from '@kavrix/meaning'

import typical from '../../content/questions.json' with { type: 'json' }

/** What a question wants to know, by the name of its answer */
export type Kind = keyof typeof typical
/** As what the reader reads such questions beside its own name, and how people ask them */
type Typical = { of: string[]; asked: string[] }

export const TYPICAL = Object.entries<Typical>(typical) as [Kind, Typical][]
export const isKind = (name: string): name is Kind => Object.hasOwn(typical, name)

const TEXTS = TYPICAL.flatMap(([, { asked }]) => asked)
const FILE = new URL('../../content/question-meanings.bin', import.meta.url)
/** No number of a meaning is larger than a tenth. */
const STEPS = 1_270

/** Of another encoder, or of other questions, they would mean nothing. */
const digest = (): Buffer =>
  createHash('sha1')
    .update(JSON.stringify([encoderVersion(), TEXTS]))
    .digest()

/** Reading them takes some seconds, and longer than anybody waits where the computer is busy. */
export function storedTypical(): Float32Array[] | undefined {
  const [file, current] = [readFileSync(FILE), digest()]
  if (!file.subarray(0, current.length).equals(current)) return undefined
  const numbers = Float32Array.from(
    new Int8Array(file.subarray(current.length)),
    (each) => each / STEPS,
  )
  const size = numbers.length / TEXTS.length
  return TEXTS.map((_, at) => numbers.subarray(at * size, (at + 1) * size))
}

export async function storeTypical(): Promise<void> {
  const meanings = await meaningsOf(TEXTS)
  const numbers = meanings.flatMap((each) => Array.from(each, (value) => Math.round(value * STEPS)))
  writeFileSync(FILE, Buffer.concat([digest(), Buffer.from(Int8Array.from(numbers).buffer)]))
}

let known: Float32Array[] | undefined

export const meaningsOfTypical = async (): Promise<Float32Array[]> =>
  (known ??= storedTypical() ?? (await meaningsOf(TEXTS)))
