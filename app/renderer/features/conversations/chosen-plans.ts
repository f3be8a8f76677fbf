import { useState } from 'react'

import { type AgentBrief, agentBriefSchema, type Conversation } from '../../foundation/api/index.ts'
import { storedRecord } from '../../foundation/stored-values/index.ts'

const storedBriefs = storedRecord('kavrix.chosen-briefs')
const MOST_REMEMBERED = 50

const briefChosenIn = (messageId: string): AgentBrief | undefined =>
  agentBriefSchema.safeParse(storedBriefs.read()[messageId]).data

function remember(messageId: string, brief: AgentBrief): void {
  const { [messageId]: _earlier, ...others } = storedBriefs.read()
  const entries = [...Object.entries(others), [messageId, brief]].slice(-MOST_REMEMBERED)
  storedBriefs.write(Object.fromEntries(entries))
}

/**
 * The plan of a message as it was chosen on its card, where that isn't what was proposed. It outlasts the
 * screen: nobody who comes back to it may start another plan than they have chosen.
 */
export function useChosenBrief(messageId = '') {
  const [chosen, setChosen] = useState(() => briefChosenIn(messageId))
  const choose = (brief: AgentBrief): void => {
    setChosen(brief)
    remember(messageId, brief)
  }
  return { chosen, choose }
}

/** The plan that is open in a conversation, if its card has been changed: the next message speaks of that. */
export function planChosenIn({ messages = [] }: Partial<Conversation> = {}) {
  const latest = messages.findLast(({ parts }) =>
    parts.some(({ type }) => type === 'brief' || type === 'run'),
  )
  const brief = latest?.parts.some(({ type }) => type === 'brief')
    ? briefChosenIn(latest.messageId)
    : undefined
  return brief && { messageId: latest!.messageId, brief }
}
