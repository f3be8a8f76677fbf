import type { User, UserPreferences } from '../../foundation/api/index.ts'

/** Those whose finishing the service missed: its next answer must not send them back either. */
const welcomedUserIds = new Set<User['id']>()

export function countAsWelcomed(user: User): void {
  welcomedUserIds.add(user.id)
}

export function isMissingOnboarding(user: User): boolean {
  return !isOnboardingComplete(user.preferences) && !welcomedUserIds.has(user.id)
}

function isOnboardingComplete(preferences: UserPreferences | null | undefined): boolean {
  return preferences?.onboardingCompleted === true
}
