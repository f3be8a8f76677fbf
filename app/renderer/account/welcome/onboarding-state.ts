import type { UserPreferences } from '../../foundation/api/index.ts'

export function isOnboardingComplete(preferences: UserPreferences | null | undefined): boolean {
  return preferences?.onboardingCompleted === true
}
