import { parentPort, workerData } from 'node:worker_threads'

import { openEncoder } from './encoder.ts'

const encode = await openEncoder()
parentPort!.postMessage(await encode(workerData as string[]))
