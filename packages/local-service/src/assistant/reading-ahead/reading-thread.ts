import { parentPort, workerData } from 'node:worker_threads'

import { readingsSoFar } from '@kavrix/request-reader'

import { readingOf } from '../../requests/index.ts'
import type { Message } from '../conversation-shelf.ts'
import { latestTextIn, wishOf } from '../wish.ts'

const messages = workerData as Message[]
const { latest } = wishOf(messages)
readingOf(latest ?? latestTextIn(messages))
parentPort!.postMessage(readingsSoFar())
