import { parentPort, workerData } from 'node:worker_threads'

import { openEncoder } from './encoder.ts'
import { EVERYDAY_WORDS } from './everyday-words.ts'
import type { Meanings, Texts } from './index.ts'
import { meaningOf } from './likeness.ts'

const texts = workerData as Texts
const encode = await openEncoder()
const everyday = texts.sentences.length > 0 ? await encode(EVERYDAY_WORDS) : []
const directions = await encode(texts.sentences)
parentPort!.postMessage({
  phrases: await encode(texts.phrases),
  sentences: directions.map((direction) => meaningOf(direction, everyday)),
} satisfies Meanings)
