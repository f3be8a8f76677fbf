import { parentPort, workerData } from 'node:worker_threads'

import { type Present, readingsSoFar } from '@kavrix/request-reader'

import { readingOf, messageLineOf } from '../../requests/index.ts'

const { text, presents } = workerData as { text: string; presents: Present[] }
for (const present of presents) readingOf(messageLineOf(text), present)
parentPort!.postMessage(readingsSoFar())
