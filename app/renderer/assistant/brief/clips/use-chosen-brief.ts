import { useState } from 'react'

import { type AgentBrief, agentBriefSchema } from '../../../foundation/api/index.ts'
import { storedRecord } from '../../../foundation/stored-values/index.ts'

const storedBriefs = storedRecord('kavrix.chosen-briefs')
const MOST_REMEMBERED = 50

function remember(messageId: string, brief: AgentBrief): void {
  const { [messageId]: _earlier, ...others } = storedBriefs.read()
  const entries = [...Object.entries(others), [messageId, brief]].slice(-MOST_REMEMBERED)
  storedBriefs.write(Object.fromEntries(entries))
}

/**
 * The plan of a message with other finished clips than were proposed. It outlasts the screen: nobody
 * who comes back to it may start another plan than they have chosen.
 */
export function useChosenBrief(messageId = '') {
  const [chosen, setChosen] = useState(
    () => agentBriefSchema.safeParse(storedBriefs.read()[messageId]).data,
  )
  const choose = (brief: AgentBrief): void => {
    setChosen(brief)
    remember(messageId, brief)
  }
  return { chosen, choose }
}
