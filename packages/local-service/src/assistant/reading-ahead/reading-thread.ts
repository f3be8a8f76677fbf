import { parentPort, workerData } from 'node:worker_threads'

import { type Present, readingsSoFar } from '@kavrix/request-reader'

import { readingOf } from '../../requests/index.ts'

const { text, present } = workerData as { text: string; present: Present }
readingOf(text, present)
parentPort!.postMessage(readingsSoFar())
