import { randomUUID } from 'node:crypto'

import type { SocialNetwork } from '@kavrix/service-records'

import type { Fields } from '../server/fields.ts'
import type { RecordStore } from '../store/record-store.ts'

export type NetworkLink = {
  network: SocialNetwork
  name: string
  displayName: string
  isActive: boolean
  /** Less or more than the usual consent: no publishing, or Instagram's Stories too. */
  access?: 'import' | 'business'
}

export type Account = {
  userId: string
  email: string
  username: string
  preferences: Fields | null
  createdAt: string
  links: NetworkLink[]
}

export type Accounts = {
  get: (userId: string) => Account | undefined
  all: () => Account[]
  /** The account of this address, made anew when there is none. */
  enter: (email: string, username: string) => Promise<Account>
  change: (userId: string, changes: Partial<Account>) => Account
  remove: (userId: string) => void
}

export function createAccounts(
  store: RecordStore,
  { now, onCreated }: { now: () => number; onCreated: (account: Account) => Promise<void> },
): Accounts {
  const accounts = store.table<Account>('accounts')
  return {
    ...accounts,
    enter: async (givenEmail, username) => {
      const email = givenEmail.trim().toLowerCase()
      const known = accounts.all().find((account) => account.email === email)
      if (known) return known
      const userId = randomUUID()
      const account = accounts.put(userId, {
        userId,
        email,
        username: username.trim() || nameOf(email),
        preferences: null,
        createdAt: new Date(now()).toISOString(),
        links: [],
      })
      await onCreated(account)
      return account
    },
  }
}

function nameOf(email: string): string {
  const [name = ''] = email.split('@')
  return name.charAt(0).toUpperCase() + name.slice(1)
}
