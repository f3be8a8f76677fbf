import { parentPort } from 'node:worker_threads'

import { openEncoder } from './encoder.ts'

const encode = await openEncoder()
parentPort!.on('message', (texts: string[]) => parentPort!.postMessage(encode(texts)))
