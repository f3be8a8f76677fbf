import { randomUUID } from 'node:crypto'

import type { UserEvents } from '../events/user-events.ts'
import { json } from '../server/answer.ts'
import { pageOf } from '../server/paging.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'

type CreditEntry = {
  id: string
  userId: string
  type: 'GRANT' | 'CHARGE'
  at: string
  credits: number
  source: string | null
  expiresAt: string | null
  operationType: string | null
  operationId: string | null
  collectionId: string | null
}

type Hold = { userId: string; credits: number }

export type Charge = Pick<CreditEntry, 'credits' | 'operationId' | 'collectionId'>

export type Credits = {
  /** What a new account starts with. */
  welcome: (userId: string) => void
  balanceOf: (userId: string) => number
  /** Sets credits aside for a running job; charging or releasing it ends the hold. */
  hold: (userId: string, jobId: string, credits: number) => void
  release: (jobId: string) => void
  charge: (userId: string, jobId: string, charge: Charge) => void
  routes: UserRoute[]
}

const WELCOME_CREDITS = 600
const MONTHLY_CREDITS = 300
const DAY_MS = 24 * 3_600_000

export function createCredits(store: RecordStore, events: UserEvents, now: () => number): Credits {
  const entries = store.table<CreditEntry>('creditEntries')
  const holds = store.table<Hold>('creditHolds')
  const timeAfter = (days: number): string => new Date(now() + days * DAY_MS).toISOString()

  const entriesOf = (userId: string): CreditEntry[] =>
    entries.all().filter((entry) => entry.userId === userId)

  const heldOf = (userId: string): number =>
    sum(holds.all().filter((hold) => hold.userId === userId))

  const balanceOf = (userId: string): number => {
    const sumOf = (kind: CreditEntry['type']): number =>
      sum(entriesOf(userId).filter(({ type }) => type === kind))
    return sumOf('GRANT') - sumOf('CHARGE') - heldOf(userId)
  }

  const add = (entry: Pick<CreditEntry, 'userId' | 'type' | 'credits'> & Partial<CreditEntry>) => {
    const id = randomUUID()
    const nothing = { source: null, expiresAt: null, operationType: null, operationId: null }
    entries.put(id, { id, at: timeAfter(0), collectionId: null, ...nothing, ...entry })
  }

  events.describe('credits.changed', (userId) => ({
    balance: balanceOf(userId),
    held: heldOf(userId),
  }))
  const tell = (userId: string): void => events.publish(userId, 'credits.changed', userId)

  const release = (jobId: string): void => {
    const hold = holds.get(jobId)
    holds.remove(jobId)
    if (hold) tell(hold.userId)
  }

  const answerOf = (userId: string) => {
    const grant = entriesOf(userId).find(({ type }) => type === 'GRANT')
    const balance = balanceOf(userId)
    const expiresAt = grant?.expiresAt ?? timeAfter(30)
    const lot = { id: grant?.id, source: grant?.source ?? 'GIFT', granted: grant?.credits }
    return {
      balance,
      held: heldOf(userId),
      granted: grant?.credits ?? null,
      expiresAt,
      lots: balance > 0 ? [{ ...lot, credits: balance, validFrom: grant?.at, expiresAt }] : [],
      nextRefill: { at: expiresAt, credits: MONTHLY_CREDITS },
    }
  }

  return {
    balanceOf,
    release,
    welcome: (userId) =>
      add({
        userId,
        type: 'GRANT',
        credits: WELCOME_CREDITS,
        source: 'GIFT',
        expiresAt: timeAfter(30),
      }),
    hold: (userId, jobId, credits) => {
      holds.put(jobId, { userId, credits })
      tell(userId)
    },
    charge: (userId, jobId, charge) => {
      add({ userId, type: 'CHARGE', operationType: 'AGENT_RUN', ...charge })
      release(jobId)
    },
    routes: [
      userRoute('GET', 'credits', ({ userId }) => json(answerOf(userId))),
      userRoute('GET', 'credits/history', ({ userId, query }) => {
        const keyOf = ({ at, id }: CreditEntry) => `${at}~${id}`
        const { rows, nextCursor } = pageOf(entriesOf(userId), query, { keyOf })
        return json({ items: rows.map(({ userId: _owner, ...entry }) => entry), nextCursor })
      }),
    ],
  }
}

const sum = (rows: { credits: number }[]): number =>
  rows.reduce((total, { credits }) => total + credits, 0)
