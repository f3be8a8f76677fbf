import { Redo2Icon, Undo2Icon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'
import {
  textMessageOf,
  useConversationComposer,
  useConversationSender,
} from '../../../features/conversations/index.ts'
import type { Conversation } from '../../../foundation/api/index.ts'

const ICONS = { back: Undo2Icon, forward: Redo2Icon }

type PlanStepsProps = { thread: Conversation; messageId?: string | null; isDisabled: boolean }

/** Leads from a plan that a message has changed to the one before, and forward again. */
export function PlanSteps({ thread, messageId, isDisabled }: PlanStepsProps) {
  const { t } = useTranslation('assistant')
  const { send } = useConversationSender()
  const { focusComposer } = useConversationComposer()
  const message = thread.messages?.find((each) => each.messageId === messageId)
  const options = message?.parts.flatMap((part) => (part.type === 'choices' ? part.options : []))
  return options?.map(({ step, reply }) => {
    if (!step || step === 'choose') return null
    const Icon = ICONS[step]
    return (
      <Button
        key={step}
        variant="ghost"
        intent="basic"
        size="sm"
        disabled={isDisabled}
        onClick={() => {
          // The card gives way to the next one, and would take the keyboard's place on the page with it.
          focusComposer()
          void send(textMessageOf(reply))
        }}
      >
        <Icon aria-hidden />
        {t(`brief.steps.${step}`)}
      </Button>
    )
  })
}
