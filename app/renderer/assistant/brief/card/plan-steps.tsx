import { Redo2Icon, Undo2Icon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../../design-system/index.ts'
import {
  textMessageOf,
  useConversationComposer,
  useConversationSender,
} from '../../../features/conversations/index.ts'
import type { Conversation } from '../../../foundation/api/index.ts'

const ICONS = { back: Undo2Icon, forward: Redo2Icon }

type PlanStepsProps = { thread: Conversation; messageId?: string | null; isDisabled: boolean }

/** What the message of a plan offers beside it, and how that is said */
function useOffers({ messages }: Conversation, messageId?: string | null) {
  const { send } = useConversationSender()
  const { focusComposer } = useConversationComposer()
  const message = messages?.find((each) => each.messageId === messageId)
  return {
    options: message?.parts.flatMap((part) => (part.type === 'choices' ? part.options : [])) ?? [],
    say: (reply: string): void => {
      // The card gives way to the next one, and would take the keyboard's place on the page with it.
      focusComposer()
      void send(textMessageOf(reply))
    },
  }
}

/** Leads from a plan that a message has changed to the one before, and forward again. */
export function PlanSteps({ thread, messageId, isDisabled }: PlanStepsProps) {
  const { t } = useTranslation('assistant')
  const { options, say } = useOffers(thread, messageId)
  return options.map(({ step, reply }) => {
    if (!step || step === 'choose') return null
    const Icon = ICONS[step]
    return (
      <Button
        key={step}
        variant="ghost"
        intent="basic"
        size="sm"
        disabled={isDisabled}
        onClick={() => say(reply)}
      >
        <Icon aria-hidden />
        {t(`brief.steps.${step}`)}
      </Button>
    )
  })
}

/** Answers what was asked beside a plan, or undoes what was done at once, until somebody says something else. */
export function PlanAnswers({
  thread,
  messageId,
  isDisabled,
  hasRule,
}: PlanStepsProps & { hasRule: boolean }) {
  const { options, say } = useOffers(thread, messageId)
  const isLatest = thread.messages?.at(-1)?.messageId === messageId
  const answers = isLatest ? options.filter(({ step }) => !step) : []
  if (answers.length === 0) return null
  return (
    <div className={cn('flex flex-wrap gap-2 px-5 py-3', hasRule && 'border-t border-outline')}>
      {answers.map(({ label, detail, reply }) => (
        <Button
          key={reply}
          variant="tinted"
          intent="basic"
          size="sm"
          className="max-w-full"
          disabled={isDisabled}
          onClick={() => say(reply)}
        >
          <span className="truncate">{label}</span>
          {detail && <span className="font-normal text-on-surface-muted">{detail}</span>}
        </Button>
      ))}
    </div>
  )
}
