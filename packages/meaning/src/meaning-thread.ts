import { parentPort, workerData } from 'node:worker_threads'

import { openEncoder } from './encoder.ts'
import { EVERYDAY_WORDS } from './everyday-words.ts'
import { meaningOf } from './likeness.ts'

const texts = workerData as string[]
const encode = await openEncoder()
const [directions, everyday] = [await encode(texts), await encode(EVERYDAY_WORDS)]
parentPort!.postMessage(directions.map((direction) => meaningOf(direction, everyday)))
