/*
 * Hosts the onboarding questions and settles what follows the last one: completion is sent to the
 * service, the session's user is refreshed and the person goes home. If the service fails, a local
 * record and locally patched preferences stand in for its answer, so the person leaves this page
 * either way.
 */
import { useNavigate } from 'react-router'

import { HorizonGlow } from '../../design-system/index.ts'
import { domainLogger, useDomain } from '../../foundation/api/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { countAsWelcomed } from './onboarding-state.ts'
import { type OnboardingAnswers, WelcomeOnboarding } from './welcome-onboarding.tsx'

export function WelcomePage() {
  const { domain } = useDomain()
  const { user, updateUser } = useUser()
  const { home } = useAppPaths()
  const navigate = useNavigate()

  const finish = async (answers: OnboardingAnswers) => {
    try {
      // The user is fetched after completion is recorded, and both come before the navigation, so
      // home sees the updated user.
      await domain.getOnboardingContext().setCompletedOnboardingGeneric(answers)
      updateUser(await domain.getUserContext().fetchMe())
    } catch (error) {
      domainLogger.error('Failed to mark onboarding as completed', error)
      // Home would send them straight back. The questions may come again at the next start.
      if (user) countAsWelcomed(user)
      // Earlier preferences are spread first and so survive, except for the fields set here. A
      // missing intent becomes null, while a missing content type stays undefined.
      const { accountIntent = null, contentType } = answers
      updateUser({
        preferences: {
          ...user?.preferences,
          accountIntent,
          contentType,
          onboardingCompleted: true,
        },
      })
    }
    // Replacing the history entry keeps the back button from returning to the finished questions.
    await navigate(home, { replace: true })
  }

  return (
    <main className="relative grid min-h-dvh flex-1 place-items-center p-4">
      <HorizonGlow hasBase />
      <div className="relative flex w-full max-w-5xl justify-center transition-[opacity,translate] duration-500 ease-[cubic-bezier(0.34,1.3,0.64,1)] motion-reduce:transition-none starting:translate-y-3 starting:opacity-0">
        <WelcomeOnboarding onFinish={finish} />
      </div>
    </main>
  )
}
