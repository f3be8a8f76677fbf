import { parentPort } from 'node:worker_threads'

import { openEncoder } from './encoder.ts'

const encode = await openEncoder()
parentPort!.on('message', async (texts: string[]) => parentPort!.postMessage(await encode(texts)))
