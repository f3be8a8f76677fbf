/*
 * Asks for the type of client and then the type of content, saves each answer as it is given, and
 * hands both to onFinish. The answers shown merge what an earlier visit stored, which arrives
 * after mounting, with what was pressed in this one. The first save runs in the background while
 * the next step opens; the second is awaited. A failed save is logged but does not hold the person
 * up, since onFinish gets the answers as well.
 */
import { Building2Icon, UserIcon } from 'lucide-react'
import { createElement, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { trackEvent } from '../../foundation/analytics/index.ts'
import {
  type AccountIntent,
  type CreatorType,
  domainLogger,
  useDomain,
} from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { CREATOR_TYPE_ICONS, creatorTypeKeyOf } from '../settings-kit/index.ts'
import { OnboardingCard, OnboardingChoice } from './onboarding-card.tsx'

/**
 * Indexed by step, and used both as a translation key and as the name in the tracking event. The
 * order must match the branches in the render below.
 */
const ONBOARDING_STEP_NAMES = ['type_of_client', 'content_type'] as const
const ONBOARDING_CONTENT_TYPES = ['PODCASTER', 'STREAMER', 'YOUTUBER', 'SHORTS_REELS'] as const
/**
 * The intent is what gets saved; the name only picks the texts, so WORK reads its title under
 * business.
 */
const CLIENT_TYPES = [
  { intent: 'PERSONAL', name: 'personal', Drawing: UserIcon },
  { intent: 'WORK', name: 'business', Drawing: Building2Icon },
] as const

export type OnboardingAnswers = { accountIntent?: AccountIntent; contentType?: CreatorType }

export function WelcomeOnboarding({
  onFinish,
}: {
  onFinish: (answers: OnboardingAnswers) => Promise<void>
}) {
  const { t } = useTranslation('onboarding')
  const { domain } = useDomain()
  const { updateUser } = useUser()
  const [step, setStep] = useState(0)
  const [isSaving, setSaving] = useState(false)
  const [pressed, setPressed] = useState<OnboardingAnswers>({})
  // Pressed answers come last, so a stored one that loads late cannot undo a choice: stored
  // PERSONAL and pressed WORK give WORK. A question not yet pressed falls back to its stored
  // answer.
  const answers = { ...useStoredAnswers(), ...pressed }
  // goTo reports the steps it moves to, but the first one appears without it and is reported here.
  useEffect(() => trackStep(0), [])

  const goTo = (next: number) => {
    setStep(next)
    trackStep(next)
  }
  // Moves on without waiting for the save. The rejection is caught on the promise itself, since no
  // caller awaits it and it would otherwise go unhandled.
  const chooseIntent = (accountIntent: AccountIntent) => {
    setPressed({ ...pressed, accountIntent })
    domain
      .getUserContext()
      .updatePreferences({ accountIntent })
      .catch((error: unknown) => domainLogger.error('Failed to update account intent', error))
    goTo(1)
  }
  // The choices stay disabled until onFinish has settled, so a second press cannot start another
  // finish meanwhile.
  const chooseContentType = async (contentType: CreatorType) => {
    setPressed({ ...pressed, contentType })
    setSaving(true)
    try {
      await domain.getUserContext().updatePreferences({ contentType })
      // Fetched only after the save, so that the session's user can include the new preference. If
      // either call fails, the flow still goes on to onFinish.
      updateUser(await domain.getUserContext().fetchMe())
    } catch (error) {
      domainLogger.error('Failed to update content type', error)
    }
    // The answers here belong to the render before this press, as setPressed does not change them
    // in a running function. The new type is therefore added by hand.
    await onFinish({ ...answers, contentType })
    setSaving(false)
  }

  // The assertion relies on step being 0 or 1: it starts at 0, and the card and chooseIntent pass
  // on no other index.
  const name = ONBOARDING_STEP_NAMES[step]!
  return (
    <OnboardingCard
      step={step}
      onGoTo={goTo}
      title={t(`${name}.title`)}
      description={t(`${name}.description`)}
    >
      {step === 0 ? (
        <ClientTypeStep chosen={answers.accountIntent} onNext={chooseIntent} />
      ) : (
        <ContentTypeStep
          chosen={answers.contentType}
          isSaving={isSaving}
          onNext={(type) => void chooseContentType(type)}
        />
      )}
    </OnboardingCard>
  )
}

type StepProps<Answer> = { chosen: Answer | undefined; onNext: (answer: Answer) => void }

function ClientTypeStep({ chosen, onNext }: StepProps<AccountIntent>) {
  const { t } = useTranslation('onboarding', { keyPrefix: 'type_of_client.options' })
  return (
    <div className="grid w-full flex-1 gap-3 lg:grid-cols-2">
      {CLIENT_TYPES.map(({ intent, name, Drawing }) => (
        <OnboardingChoice
          key={intent}
          aria-pressed={intent === chosen}
          onClick={() => onNext(intent)}
        >
          <Drawing aria-hidden />
          <span className="text-body-1">{t(`${name}.title`)}</span>
          <span className="-mt-1.5 text-caption font-normal text-on-surface-muted">
            {t(`${name}.description`)}
          </span>
        </OnboardingChoice>
      ))}
    </div>
  )
}

function ContentTypeStep({
  chosen,
  isSaving,
  onNext,
}: StepProps<CreatorType> & { isSaving: boolean }) {
  const { t } = useTranslation('onboarding', { keyPrefix: 'content_type.options' })
  return (
    <div className="grid w-full flex-1 grid-cols-2 gap-3">
      {ONBOARDING_CONTENT_TYPES.map((type) => (
        <OnboardingChoice
          key={type}
          aria-pressed={type === chosen}
          disabled={isSaving}
          onClick={() => onNext(type)}
        >
          {createElement(CREATOR_TYPE_ICONS[type], { 'aria-hidden': true })}
          {t(creatorTypeKeyOf(type))}
        </OnboardingChoice>
      ))}
    </div>
  )
}

/** What an earlier visit has answered; nothing when that cannot be read. */
function useStoredAnswers(): OnboardingAnswers {
  const { domain } = useDomain()
  // Empty on the first render, because the request starts in the effect, so a stored choice shows
  // as pressed only once the answer is in.
  const [stored, setStored] = useState<OnboardingAnswers>({})
  useEffect(() => {
    domain
      .getUserContext()
      .fetchMe()
      .then(({ preferences }) => {
        // Preferences may be absent, hence the empty object. A null intent becomes undefined,
        // which is how the answers express that a question is still open.
        const { accountIntent, contentType } = preferences ?? {}
        setStored({ accountIntent: accountIntent ?? undefined, contentType })
      })
      .catch(() => {})
  }, [domain])
  return stored
}

function trackStep(step: number): void {
  trackEvent({
    eventName: 'onboarding_viewed',
    payload: { onboarding_step: ONBOARDING_STEP_NAMES[step]! },
  })
}
