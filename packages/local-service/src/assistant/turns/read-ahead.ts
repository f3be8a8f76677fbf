import { createThreads } from '@kavrix/processes'
import { keepReadings, type Readings } from '@kavrix/request-reader'

import type { Present } from '../../requests/index.ts'

/** Longer ones would hold up whoever else asks the service for something. */
const MANY_LETTERS = 200

/** Who writes so much at once does so again. */
const IDLE_MS = 600_000

/** What a long message says beside each of these */
export type LongMessage = { text: string; presents: Present[] }

const ask = createThreads(new URL('./reading-thread.ts', import.meta.url), IDLE_MS)

/** Has a long message read in a thread of its own: nobody else is to wait for it. */
export async function readAhead(text: string, presentsOf: () => Present[]): Promise<void> {
  if (text.length <= MANY_LETTERS) return
  const message: LongMessage = { text, presents: presentsOf() }
  // What it fails to read is read by whoever answers.
  const readings = await ask<Readings>(message).catch(() => undefined)
  if (readings) keepReadings(readings)
}
