/*
 * Draws the frame around an onboarding step: back button, wordmark, progress dots, heading and the
 * step's own content. The card keeps no step of its own; the back button and the dots both report
 * the wanted index through onGoTo, and the owner passes the new step back in. The choice button
 * takes its look from aria-pressed and disabled, so callers set those attributes instead of
 * classes.
 */
import { ArrowLeftIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../design-system/index.ts'
import { PRODUCT_NAME } from '../../foundation/configuration/index.ts'

/**
 * Sets the number of dots. It must match the steps the owner can show, because nothing here
 * derives it from them.
 */
const STEP_COUNT = 2
/** The files end in empty room, which would push the name off the middle. */
const WORDMARK = 'h-6 w-24.5 object-cover object-left'

export type OnboardingCardProps = {
  /** From 0. */
  step: number
  /**
   * Gets the index to show, not a direction: at step 1 the back button passes 0.
   */
  onGoTo: (step: number) => void
  title: string
  description: string
  children: ReactNode
}

export function OnboardingCard({
  step,
  onGoTo,
  title,
  description,
  children,
}: OnboardingCardProps) {
  const { t } = useTranslation('common')
  // The back button exists only from step 1 on, so it cannot ask for a negative index. The header
  // is a live region because the page stays the same between steps: a screen reader is told of the
  // new title and description when they change.
  return (
    <section className="relative flex min-h-116.25 w-full max-w-144.25 flex-col items-center gap-5 rounded-panel border border-outline bg-surface p-6 text-center shadow-large sm:p-8 lg:min-h-104">
      {step > 0 && (
        <IconButton
          variant="tinted"
          intent="basic"
          size="sm"
          aria-label={t('navigation.back')}
          className="absolute top-6 left-6"
          onClick={() => onGoTo(step - 1)}
        >
          <ArrowLeftIcon />
        </IconButton>
      )}
      <img
        src="/brand/wordmark-on-light.svg"
        alt={PRODUCT_NAME}
        className={cn(WORDMARK, 'dark:hidden')}
      />
      <img src="/brand/wordmark-on-dark.svg" alt="" className={cn(WORDMARK, 'hidden dark:block')} />
      <OnboardingStepDots total={STEP_COUNT} current={step} onDotClick={onGoTo} />
      <header aria-live="polite">
        <h1 className="text-headline-1 font-semibold text-balance">{title}</h1>
        <p className="mt-1.5 text-body-2 text-balance text-on-surface-muted">{description}</p>
      </header>
      {children}
    </section>
  )
}

/**
 * The other props are spread last, so a caller can set aria-pressed, disabled or onClick. The
 * class name is taken out and merged first, or it would replace the whole styling. A pressed
 * choice is exempt from the fading of disabled ones, so it still stands out while its answer is
 * being saved.
 */
export function OnboardingChoice({ className, ...rest }: ComponentProps<'button'>) {
  return (
    <button
      type="button"
      className={cn(
        'focus-ring group flex flex-col items-center justify-center gap-2 rounded-extra-large border border-outline p-3 text-body-2 font-semibold transition-colors',
        'enabled:hover:border-outline-high enabled:hover:bg-wash/3 aria-pressed:border-main! aria-pressed:bg-main-container! aria-pressed:text-on-main-container',
        'disabled:not-aria-pressed:opacity-60 [&_svg]:size-6 [&_svg]:text-main-variant',
        className,
      )}
      {...rest}
    />
  )
}

/**
 * Dots after the current one are disabled, so they lead back but not ahead: at step 0 of 2 the
 * second cannot be clicked. The current dot stays enabled and reports its own index. Labels count
 * from 1, so index 0 is announced with number 1 and total 2.
 */
function OnboardingStepDots({
  total,
  current,
  onDotClick,
}: {
  total: number
  current: number
  onDotClick: (step: number) => void
}) {
  const { t } = useTranslation('onboarding')
  return (
    <div className="flex">
      {Array.from({ length: total }, (_, step) => (
        <button
          key={step}
          type="button"
          aria-label={t('step', { number: step + 1, total })}
          aria-current={step === current ? 'step' : undefined}
          disabled={step > current}
          onClick={() => onDotClick(step)}
          className="focus-ring rounded-full p-1 enabled:hover:opacity-70"
        >
          <span
            className={cn(
              'block h-1.5 rounded-full transition-[width,background-color] duration-200',
              step === current ? 'w-6 bg-main' : 'w-1.5 bg-main/30',
            )}
          />
        </button>
      ))}
    </div>
  )
}
