import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'
import {
  textMessageOf,
  useConversationComposer,
  useConversationSender,
} from '../../../features/conversations/index.ts'
import type { ChoiceOption } from './choice-rules.ts'

/** What else somebody may have meant whose message has led to the plan above */
export function OtherWays({ options }: { options: readonly ChoiceOption[] }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'choices' })
  const captionId = useId()
  const { send } = useConversationSender()
  const { focusComposer } = useConversationComposer()

  function choose(reply: string): void {
    // The buttons go away, and would take the keyboard's place on the page with them.
    focusComposer()
    void send(textMessageOf(reply))
  }

  return (
    <div
      role="group"
      aria-labelledby={captionId}
      className="flex flex-wrap items-center gap-2 pl-8"
    >
      <span id={captionId} className="text-body-2 text-on-surface-muted">
        {t('other_ways')}
      </span>
      {options.map(({ label, reply }) => (
        <Button
          key={reply}
          variant="tinted"
          intent="basic"
          size="sm"
          className="h-auto min-h-8 py-1 text-left whitespace-normal"
          onClick={() => choose(reply)}
        >
          {label}
        </Button>
      ))}
    </div>
  )
}
