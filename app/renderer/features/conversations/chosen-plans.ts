import { useState } from 'react'

import {
  type AgentBrief,
  agentBriefSchema,
  type Conversation,
  openPlanIn,
} from '../../foundation/api/index.ts'
import { storedRecord } from '../../foundation/stored-values/index.ts'

const storedBriefs = storedRecord('kavrix.chosen-briefs')
/** Each with all that is said in its clips */
const MOST_REMEMBERED = 20

/** As this window shows them: another one may choose differently on the same card. */
const briefsHere = new Map<string, AgentBrief | undefined>()

function briefChosenIn(messageId: string): AgentBrief | undefined {
  if (!briefsHere.has(messageId))
    briefsHere.set(messageId, agentBriefSchema.safeParse(storedBriefs.read()[messageId]).data)
  return briefsHere.get(messageId)
}

function remember(messageId: string, brief: AgentBrief): void {
  briefsHere.set(messageId, brief)
  const { [messageId]: _earlier, ...others } = storedBriefs.read()
  const entries = [...Object.entries(others), [messageId, brief]].slice(-MOST_REMEMBERED)
  storedBriefs.write(Object.fromEntries(entries))
}

/** What was chosen before a plan told its moments says nothing of these. */
const isOfPlan = (chosen?: AgentBrief, proposed?: AgentBrief): boolean =>
  Boolean(chosen?.isForeseen) === Boolean(proposed?.isForeseen)

/**
 * The plan of a message as it was chosen on its card, where that isn't what was proposed. It outlasts the
 * screen: nobody who comes back to it may start another plan than they have chosen.
 */
export function useChosenBrief(messageId = '', proposed?: AgentBrief) {
  const [latest, setChosen] = useState(() => briefChosenIn(messageId))
  const chosen = isOfPlan(latest, proposed) ? latest : undefined
  const choose = (brief: AgentBrief): void => {
    setChosen(brief)
    remember(messageId, brief)
  }
  return { chosen, choose }
}

/** The plan that is open in a conversation, if its card has been changed: the next message speaks of that. */
export function planChosenIn({ messages = [] }: Partial<Conversation> = {}) {
  const open = openPlanIn(messages)
  const proposed = open?.parts.find((part) => part.type === 'brief')?.brief
  const brief = open && briefChosenIn(open.messageId)
  return brief && isOfPlan(brief, proposed) ? { messageId: open.messageId, brief } : undefined
}
