import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'
import { keepReadings, type Readings } from '@kavrix/request-reader'

import type { Present } from '../../requests/index.ts'

/** Longer ones would hold up whoever else asks the service for something. */
const MANY_LETTERS = 200

/** Has a long message read in a thread of its own: nobody else is to wait for it. */
export async function readAhead(
  written: string,
  saidOf: () => { text: string; presents: Present[] },
): Promise<void> {
  if (written.length <= MANY_LETTERS) return
  const thread = new Worker(new URL('./reading-thread.ts', import.meta.url), {
    workerData: saidOf(),
    execArgv: [],
  })
  // What it fails to read is read by whoever answers.
  const readings = await threadAnswer<Readings>(thread).catch(() => undefined)
  if (readings) keepReadings(readings)
}
