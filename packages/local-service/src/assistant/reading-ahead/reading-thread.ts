import { parentPort, workerData } from 'node:worker_threads'

import { type Present, readingsSoFar } from '@kavrix/request-reader'

import { readingOf } from '../../requests/index.ts'

const { text, presents } = workerData as { text: string; presents: Present[] }
for (const present of presents) readingOf(text, present)
parentPort!.postMessage(readingsSoFar())
