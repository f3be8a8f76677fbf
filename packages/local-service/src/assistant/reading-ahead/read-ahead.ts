import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'
import { keepReadings, type Readings } from '@kavrix/request-reader'

import type { Message } from '../conversation-shelf.ts'

/** Reading as many takes the networks about a fifth of a second. */
const MANY_LETTERS = 300

const known = new Set<string>()

const longTextsIn = (messages: Message[]): string[] =>
  messages.flatMap(({ role, parts }) =>
    role === 'USER'
      ? parts.flatMap((part) =>
          part.type === 'text' && part.text.length > MANY_LETTERS ? part.text : [],
        )
      : [],
  )

/** Has long messages read in a thread of their own: nobody else is to wait for them. */
export async function readAhead(messages: Message[]): Promise<void> {
  const unread = longTextsIn(messages).filter((text) => !known.has(text))
  if (unread.length === 0) return
  for (const text of unread) known.add(text)
  const thread = new Worker(new URL('./reading-thread.ts', import.meta.url), {
    workerData: messages,
    execArgv: [],
  })
  // What it fails to read is read by whoever answers.
  keepReadings(await threadAnswer<Readings>(thread).catch(() => new Map()))
}
