import { useEffect, useState } from 'react'
import { z } from 'zod'

import { useUser } from '../../../foundation/session/index.ts'
import { storedJson } from '../../../foundation/stored-values/index.ts'
import type { ProposalScript } from '../../capture/script/index.ts'
import { scriptSchema } from '../script/index.ts'

const keptSchema = z.object({
  /** What the next script is to be about. */
  topic: z.string(),
  last: z.object({ idea: z.string(), script: scriptSchema }).nullable().catch(null),
})

type Kept = z.infer<typeof keptSchema>

type Writer = { idea: string; script: ProposalScript | null; isWriting: boolean }

/**
 * What a person has written for a recording outlives the chat and the application: a topic until it
 * has its script, and a script until there is another.
 */
export function useKeptWriting({ idea, script, isWriting }: Writer) {
  const userId = useUser().user!.id
  // The next person at this computer has scripts of their own.
  const [stored] = useState(() => storedJson(`record-writing:${userId}`))
  const [{ topic, last }] = useState(
    (): Kept => keptSchema.safeParse(stored.read()).data ?? { topic: '', last: null },
  )
  const draft = useState(topic)
  const unwritten = isWriting ? idea : draft[0]
  useEffect(() => {
    const kept: Kept = script ? { topic: '', last: { idea, script } } : { topic: unwritten, last }
    stored.write(kept)
  }, [stored, idea, script, unwritten, last])
  return { draft, lastScript: last }
}
