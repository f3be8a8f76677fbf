/*
 * Reads the signed-in user, changes preferences and deletes the account. The user comes in two
 * forms: the view as the service sends it, and the User that userOf makes of it. Deleting also
 * empties this page's storage and cookies, in that order after the service has agreed.
 */
import { type PreferenceChanges, type User, userOf, type UserView } from '@kavrix/service-records'

import { dataOf } from '../answer.ts'
import type { ApiTransport } from '../api-transport.ts'
import type { CookieStore } from '../cookie-store.ts'
import { domainLogger } from '../domain-logger.ts'

/**
 * Two minutes, set for this one request.
 */
const ACCOUNT_RESET_TIMEOUT_MS = 120_000

export function createUserContext({ http }: Pick<ApiTransport, 'http'>, cookie: CookieStore) {
  const context = {
    fetchMe: async (): Promise<User> => userOf(await context.fetchMeView()),

    fetchMeView: () => http.get<UserView>('users/me').then(dataOf),

    async updatePreferences(preferences: PreferenceChanges): Promise<void> {
      await http.patch('users/me/preferences', preferences)
    },

    /** Deletes the account; what this page keeps is cleared only once the service has done so. */
    async resetAccount(): Promise<void> {
      try {
        // Must stay first: if the service refuses, the throw skips the clearing and the page keeps
        // its data.
        await http.delete('users/me', { timeoutMs: ACCOUNT_RESET_TIMEOUT_MS })
        localStorage.clear()
        sessionStorage.clear()
        // Removes the cookies the store lists, under the root path.
        for (const name of cookie.getAll().keys()) cookie.remove(name, { path: '/' })
      } catch (failure) {
        const reason = failure instanceof Error ? failure.message : String(failure)
        // Clearing runs inside the same try, so a failure there is reported in these words too,
        // although the account is already gone by then.
        throw new Error(`Failed to reset account: ${reason}`, { cause: failure })
      }
      domainLogger.debug('Account reset completed successfully')
    },
  }
  return context
}
