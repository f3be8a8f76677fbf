import type { UserEvents } from '../events/user-events.ts'
import { json } from '../server/answer.ts'
import { pageOf } from '../server/paging.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type Charge, createCreditLedger, type CreditEntry, PLAN_CREDITS } from './credit-ledger.ts'

type Hold = { userId: string; credits: number }

export type Credits = {
  /** What a new account starts with. */
  welcome: (userId: string) => void
  balanceOf: (userId: string) => number
  /** All that has been charged so far, or only for these runs. */
  spentBy: (userId: string, runIds?: string[]) => number
  /** Sets credits aside for a running job, if there are so many; charging or releasing it ends the hold. */
  hold: (userId: string, jobId: string, credits: number) => void
  release: (jobId: string) => void
  /** Takes what a job has come to, never more than was set aside for it; the rest of that is free again. */
  charge: (userId: string, jobId: string, charge: Charge) => void
  /** Reaches a balance by one adjustment, or by a number of charges that fill the history. */
  setBalance: (userId: string, balance: number, charges: number) => void
  routes: UserRoute[]
}

const WELCOME_GIFT = { credits: 100, days: 5 }

export function createCredits(store: RecordStore, events: UserEvents, now: () => number): Credits {
  const ledger = createCreditLedger(store, now)
  const holds = store.table<Hold>('creditHolds')

  const heldOf = (userId: string): number =>
    sum(holds.all().filter((hold) => hold.userId === userId))

  const balanceOf = (userId: string): number =>
    ledger.batchesOf(userId).reduce((total, { left }) => total + left, 0) - heldOf(userId)

  /** What others have not set aside. */
  const leftFor = (userId: string, jobId: string): number =>
    Math.max(0, balanceOf(userId) + (holds.get(jobId)?.credits ?? 0))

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
    const batches = ledger.batchesOf(userId)
    const { expiresAt } = ledger.planOf(userId)
    return {
      balance: balanceOf(userId),
      held: heldOf(userId),
      granted: sum(batches.map(({ grant }) => grant)),
      expiresAt,
      lots: batches.map(({ grant, left }) => ({
        id: grant.id,
        source: grant.source,
        credits: left,
        granted: grant.credits,
        validFrom: grant.at,
        expiresAt: grant.expiresAt,
      })),
      nextRefill: { at: expiresAt, credits: PLAN_CREDITS },
    }
  }

  return {
    balanceOf,
    spentBy: (userId, runIds) =>
      sum(
        ledger
          .entriesOf(userId)
          .filter(({ type }) => type === 'CHARGE')
          .filter(({ operationId }) => !runIds || runIds.includes(operationId ?? '')),
      ),
    release,
    welcome: (userId) => {
      ledger.planOf(userId)
      ledger.grant(userId, 'GIFT', WELCOME_GIFT.credits, WELCOME_GIFT.days)
    },
    setBalance: (userId, balance, charges) => {
      let excess = balanceOf(userId) - balance
      if (excess < 0) ledger.grant(userId, 'ADJUSTMENT', -excess)
      for (let left = charges; left > 0 && excess > 0; left -= 1) {
        const credits = Math.ceil(excess / left)
        ledger.charge(userId, { credits, operationId: null, collectionId: null })
        excess -= credits
      }
      tell(userId)
    },
    hold: (userId, jobId, credits) => {
      holds.put(jobId, { userId, credits: Math.min(credits, leftFor(userId, jobId)) })
      tell(userId)
    },
    charge: (userId, jobId, charge) => {
      const held = holds.get(jobId)?.credits ?? 0
      const credits = Math.min(charge.credits, held, leftFor(userId, jobId))
      // Nobody wants to read in their history that something was free.
      if (credits > 0) ledger.charge(userId, { ...charge, credits })
      release(jobId)
    },
    routes: [
      userRoute('GET', 'credits', ({ userId }) => json(answerOf(userId))),
      userRoute('GET', 'credits/history', ({ userId, query }) => {
        const keyOf = ({ at, id }: CreditEntry) => `${at}~${id}`
        const { rows, nextCursor } = pageOf(ledger.entriesOf(userId), query, { keyOf })
        return json({ items: rows.map(({ userId: _owner, ...entry }) => entry), nextCursor })
      }),
    ],
  }
}

const sum = (rows: { credits: number }[]): number =>
  rows.reduce((total, { credits }) => total + credits, 0)
