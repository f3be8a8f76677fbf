import { useEffect, useState } from 'react'
import { z } from 'zod'

import { useUser } from '../../../foundation/session/index.ts'
import { storedJson } from '../../../foundation/stored-values/index.ts'
import type { ProposalScript } from '../../capture/script/index.ts'
import { scriptSchema } from '../script/index.ts'

const keptSchema = z.object({
  /** What the next script is to be about. */
  topic: z.string(),
  /** With the change that was being asked for. */
  last: z
    .object({ idea: z.string(), script: scriptSchema, change: z.string() })
    .nullable()
    .catch(null),
})

type Kept = z.infer<typeof keptSchema>

type Writer = { idea: string; script: ProposalScript | null; isWriting: boolean }

const NOTHING: Kept = { topic: '', last: null }

/**
 * What a person has written for a recording outlives the chat and the application: a request until
 * it is answered, and a script until there is another.
 */
export function useKeptWriting({ idea, script, isWriting }: Writer, lastRequest = '') {
  const userId = useUser().user!.id
  // The next person at this computer has scripts of their own.
  const [stored] = useState(() => storedJson(`record-writing:${userId}`))
  const [earlier] = useState((): Kept => keptSchema.safeParse(stored.read()).data ?? NOTHING)
  const { topic, last } = earlier
  const draft = useState(script && last ? last.change : topic)
  const unanswered = isWriting ? lastRequest : draft[0]
  useEffect(() => {
    const kept: Kept = script
      ? { topic: '', last: { idea, script, change: unanswered } }
      : { topic: unanswered, last }
    stored.write(kept)
  }, [stored, idea, script, unanswered, last])
  return { draft, lastScript: last }
}
