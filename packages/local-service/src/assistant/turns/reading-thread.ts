import { parentPort } from 'node:worker_threads'

import { readingsSoFar } from '@kavrix/request-reader'

import { messageLineOf, readingOf } from '../../requests/index.ts'
import type { LongMessage } from './read-ahead.ts'

parentPort!.on('message', ({ text, presents }: LongMessage) => {
  const before = new Set(readingsSoFar().keys())
  for (const present of presents) readingOf(messageLineOf(text), present)
  parentPort!.postMessage(new Map([...readingsSoFar()].filter(([key]) => !before.has(key))))
})
