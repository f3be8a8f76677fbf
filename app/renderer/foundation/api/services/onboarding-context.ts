import type { PreferenceChanges } from '@kavrix/service-records'

import type { ApiTransport } from '../api-transport.ts'

export function createOnboardingContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    async setCompletedOnboardingGeneric(answers: PreferenceChanges = {}): Promise<void> {
      await http.patch('users/me/preferences', { ...answers, onboardingCompleted: true })
    },

    async clearOnboardingGeneric(): Promise<void> {
      await http.patch('users/me/preferences', { onboardingCompleted: false })
    },
  }
}
