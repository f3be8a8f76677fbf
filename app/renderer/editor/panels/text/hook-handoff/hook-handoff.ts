import { z } from 'zod/mini'

import { storedJson } from '../../../../foundation/stored-values/index.ts'

const seconds = z.number().check(z.positive())

const handoffSchema = z.object({
  recording: z.nullish(
    z.object({ contentHash: z.string(), url: z.string(), durationSecs: seconds }),
  ),
  text: z.nullish(
    z.object({
      value: z.string(),
      style: z.enum(['box', 'highlight', 'shadow', 'neon']),
      y: z.number(),
      durationSecs: z.nullish(seconds),
    }),
  ),
})

/** An opening for the video, prepared before the editor was entered. */
export type HookHandoff = z.infer<typeof handoffSchema>

/** Takes the entry away, so that a reload does not bring it back. */
export function readHookHandoff(projectId: string): HookHandoff | undefined {
  const stored = storedJson(`editor-hook.handoff:${projectId}`, () => sessionStorage)
  const handoff = handoffSchema.safeParse(stored.read()).data
  stored.clear()
  return handoff
}
