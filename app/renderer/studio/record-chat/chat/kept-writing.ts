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
    .object({
      idea: z.string(),
      script: scriptSchema,
      /** Its earlier versions, which may hold lines of their owner. */
      earlier: z.array(scriptSchema).catch([]),
      change: z.string(),
    })
    .nullable()
    .catch(null),
})

type Kept = z.infer<typeof keptSchema>

type Writer = {
  idea: string
  script: ProposalScript | null
  versions: ProposalScript[]
  isWriting: boolean
}

const NOTHING: Kept = { topic: '', last: null }

/**
 * What a person has written for a recording outlives the chat and the application: a request until
 * it is answered, and a script until there is another.
 */
export function useKeptWriting({ idea, script, versions, isWriting }: Writer, lastRequest = '') {
  const userId = useUser().user!.id
  // The next person at this computer has scripts of their own.
  const [stored] = useState(() => storedJson(`record-writing:${userId}`))
  const [found] = useState((): Kept => keptSchema.safeParse(stored.read()).data ?? NOTHING)
  const { topic, last } = found
  const draft = useState(script && last ? last.change : topic)
  const unanswered = isWriting ? lastRequest : draft[0]
  useEffect(() => {
    const [request, change] = script ? ['', unanswered] : [unanswered, '']
    const newest = versions.at(-1)
    const own = newest && { idea, script: newest, earlier: versions.slice(0, -1), change }
    const kept: Kept = { topic: request, last: own ?? last }
    stored.write(kept)
  }, [stored, idea, script, versions, unanswered, last])
  return { draft, lastScript: last }
}
