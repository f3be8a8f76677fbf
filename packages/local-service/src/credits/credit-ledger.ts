import { randomUUID } from 'node:crypto'

import type { RecordStore } from '../store/record-store.ts'

export type CreditEntry = {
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

export type Charge = Pick<CreditEntry, 'credits' | 'operationId' | 'collectionId'>

/** A grant with what the charges have left of it. */
export type Batch = { grant: CreditEntry; left: number }

export const PLAN_CREDITS = 500
const PLAN_DAYS = 30
const DAY_MS = 24 * 3_600_000

/** Grants and charges; everything else about a person's credits follows from them. */
export function createCreditLedger(store: RecordStore, now: () => number) {
  const entries = store.table<CreditEntry>('creditEntries')
  const timeAfter = (days: number): string => new Date(now() + days * DAY_MS).toISOString()
  const entriesOf = (userId: string) => entries.all().filter((entry) => entry.userId === userId)

  const add = (entry: Pick<CreditEntry, 'userId' | 'type' | 'credits'> & Partial<CreditEntry>) => {
    const id = randomUUID()
    const nothing = { source: null, expiresAt: null, operationType: null, operationId: null }
    return entries.put(id, { id, at: timeAfter(0), collectionId: null, ...nothing, ...entry })
  }
  const grant = (userId: string, source: string, credits: number, days = PLAN_DAYS) =>
    add({ userId, type: 'GRANT', source, credits, expiresAt: timeAfter(days) })

  /** The running plan's grant; once that has ended, the refill comes with the next question. */
  const planOf = (userId: string): CreditEntry =>
    entriesOf(userId).find(
      ({ source, expiresAt }) => source === 'SUBSCRIPTION' && expiresAt! > timeAfter(0),
    ) ?? grant(userId, 'SUBSCRIPTION', PLAN_CREDITS)

  return {
    entriesOf,
    grant,
    planOf,
    charge: (userId: string, charge: Charge) =>
      add({ userId, type: 'CHARGE', operationType: 'AGENT_RUN', ...charge }),
    /** Those that still count, the first to expire first. */
    batchesOf: (userId: string): Batch[] => {
      planOf(userId)
      return batchesAfter(entriesOf(userId)).filter(({ grant }) => grant.expiresAt! > timeAfter(0))
    },
  }
}

function batchesAfter(entries: readonly CreditEntry[]): Batch[] {
  const batches: Batch[] = []
  for (const entry of entries) {
    if (entry.type === 'GRANT') {
      batches.push({ grant: entry, left: entry.credits })
      batches.sort((a, b) => a.grant.expiresAt!.localeCompare(b.grant.expiresAt!))
      continue
    }
    let owed = entry.credits
    for (const batch of batches.filter(({ grant }) => grant.expiresAt! > entry.at)) {
      const taken = Math.min(owed, batch.left)
      batch.left -= taken
      owed -= taken
    }
  }
  return batches
}
