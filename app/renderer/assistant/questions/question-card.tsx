/*
 * Shows one question at a time in a card that eases its height to fit and slides from one question
 * to the next. QuestionCard keys its page by questionKey, so a new key makes the old page leave
 * before the new one mounts, while the same key only updates the page in place. Each page reports
 * its mount back to the card, which uses that moment to pick up lost keyboard focus.
 * QuestionReveal wraps a card that may be absent, and QuestionFooter keeps no state: its props
 * decide which buttons show.
 */
import { ArrowLeftIcon } from 'lucide-react'
import { AnimatePresence, motion, useIsPresent, useReducedMotion } from 'motion/react'
import { type ReactNode, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn, IconButton } from '../../design-system/index.ts'
import { Fold, STRONG_EASE, THREAD_CARD } from '../cards/index.ts'

/**
 * Falsy children leave out the padded wrapper too, so no bottom gap stays behind for a question
 * that is gone.
 */
export function QuestionReveal({ children }: { children: ReactNode }) {
  return (
    <Fold seconds={0.22} ease={STRONG_EASE}>
      {children && <div className="pb-2">{children}</div>}
    </Fold>
  )
}

function AutoHeight({ children }: { children: ReactNode }) {
  const isStill = useReducedMotion()
  // 'auto' holds until the first measurement, so the card opens at its natural height.
  const [height, setHeight] = useState<number | 'auto'>('auto')
  // React runs the returned function when the element goes. The empty dependency list keeps this
  // ref the same function; a new one on every render would tear down and rebuild the observer.
  const measure = useCallback((content: HTMLDivElement) => {
    // The inner div is measured, not the animated one, whose height is the result of this very
    // value.
    const observer = new ResizeObserver(() => setHeight(content.offsetHeight))
    observer.observe(content)
    return () => observer.disconnect()
  }, [])
  return (
    <motion.div
      initial={false}
      animate={{ height }}
      transition={{ duration: isStill ? 0 : 0.22, ease: STRONG_EASE }}
      className="overflow-clip"
    >
      <div ref={measure}>{children}</div>
    </motion.div>
  )
}

type QuestionCardProps = {
  questionKey: string
  title: string
  eyebrow?: string
  footer?: ReactNode
  children: ReactNode
}

export function QuestionCard(props: QuestionCardProps) {
  const card = useRef<HTMLElement>(null)
  // Stays false until the first page has mounted, so a card that has just opened takes no focus.
  const hasAsked = useRef(false)
  /** A question that leaves takes the pressed button along, and with it the keyboard's place. */
  function keepFocus(): void {
    // Focus on body means that the focused element has left the page. Someone typing elsewhere has
    // another active element and is not interrupted.
    if (hasAsked.current && document.activeElement === document.body)
      card.current?.focus({ preventScroll: true })
    hasAsked.current = true
  }
  return (
    <section
      ref={card}
      tabIndex={-1}
      aria-label={props.title}
      data-testid="chat-question"
      data-question={props.questionKey}
      className={cn(THREAD_CARD, '@container shadow-small outline-none')}
    >
      <AutoHeight>
        <AnimatePresence mode="wait" initial={false}>
          <QuestionPage key={props.questionKey} {...props} onAsked={keepFocus} />
        </AnimatePresence>
      </AutoHeight>
    </section>
  )
}

/**
 * A page on its way out is inert, so its buttons cannot be pressed again during the exit.
 */
function QuestionPage({
  title,
  eyebrow,
  footer,
  children,
  onAsked,
}: QuestionCardProps & { onAsked: () => void }) {
  const shift = useReducedMotion() ? 0 : 12
  // onAsked is a new function on every render of the card. The effect event lets the effect run
  // once per mount and still call the current one.
  const tellAsked = useEffectEvent(onAsked)
  useEffect(() => tellAsked(), [])
  return (
    <motion.div
      inert={!useIsPresent()}
      initial={{ opacity: 0, x: shift }}
      animate={{ opacity: 1, x: 0 }}
      exit={{ opacity: 0, x: -shift }}
      transition={{ duration: 0.18, ease: 'easeOut' }}
      className="py-3"
    >
      <header className="px-4 pb-1.5">
        {eyebrow && <p className="text-caption text-on-surface-muted">{eyebrow}</p>}
        <h2 className="text-body-1 font-semibold">{title}</h2>
      </header>
      <div className="max-h-[min(24rem,40dvh)] overflow-y-auto px-4 py-1">{children}</div>
      {footer}
    </motion.div>
  )
}

type QuestionFooterProps = {
  skipLabel: string | null
  isFirst: boolean
  isLast: boolean
  canGoOn: boolean
  isBusy: boolean
  onBack: () => void
  onNext: () => void
}

/**
 * Skip and next both call onNext, so the caller has to tell an empty answer from a given one by
 * its own state. canGoOn holds back only the main button, which leaves skip usable without an
 * answer; isBusy disables skip.
 */
export function QuestionFooter({
  skipLabel,
  isFirst,
  isLast,
  canGoOn,
  isBusy,
  onBack,
  onNext,
}: QuestionFooterProps) {
  const { t } = useTranslation('assistant')
  return (
    <footer className="flex justify-end gap-2 px-4 pt-2">
      {!isFirst && (
        <IconButton
          size="sm"
          variant="ghost"
          aria-label={t('brand_questions.back')}
          className="mr-auto"
          onClick={onBack}
        >
          <ArrowLeftIcon />
        </IconButton>
      )}
      {skipLabel && (
        <Button size="sm" variant="ghost" intent="neutral" disabled={isBusy} onClick={onNext}>
          {skipLabel}
        </Button>
      )}
      <Button
        size="sm"
        variant="tinted"
        className="px-4"
        disabled={!canGoOn}
        isLoading={isBusy}
        onClick={onNext}
      >
        {t(isLast ? 'brief_questions.done' : 'brand_questions.next')}
      </Button>
    </footer>
  )
}
