import { parentPort, workerData } from 'node:worker_threads'

import { type Present, readingsSoFar } from '@kavrix/request-reader'

import { laterReadingOf, readingOf } from '../../requests/index.ts'

const { text, presents } = workerData as { text: string; presents: Present[] }
for (const present of presents)
  if (present.state === 'none') readingOf(text)
  else laterReadingOf(text, present)
parentPort!.postMessage(readingsSoFar())
