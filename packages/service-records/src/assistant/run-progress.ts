import { catch as orElse, z } from 'zod/mini'

import { listOfMatching, orNull } from '../lenient.ts'

export const RUN_STAGES = ['PREPARE', 'FIND', 'EDIT', 'DELIVER'] as const
const runStageSchema = z.enum(RUN_STAGES)
export type RunStage = z.infer<typeof runStageSchema>

const timeSchema = orNull(z.string())

/** How far a run is; null when the service says it in a form this page doesn't know. */
export const agentRunProgressSchema = orNull(
  z.object({
    stage: orNull(runStageSchema),
    goal: orNull(z.string()),
    found: orNull(z.number()),
    parallel: orNull(z.boolean()),
    stages: orElse(
      listOfMatching(
        z.object({ stage: runStageSchema, startedAt: timeSchema, endedAt: timeSchema }),
      ),
      [],
    ),
    outputs: orElse(
      listOfMatching(
        z.object({
          index: z.number(),
          status: z.enum(['PENDING', 'EDITING', 'DONE', 'FAILED']),
          title: orNull(z.string()),
          detail: orNull(z.string()),
          startedAt: timeSchema,
          endedAt: timeSchema,
        }),
      ),
      [],
    ),
    reportedAt: timeSchema,
    expectedEndAt: timeSchema,
  }),
)
export type AgentRunProgress = NonNullable<z.infer<typeof agentRunProgressSchema>>

export const waitingForSchema = orNull(z.enum(['UPLOAD', 'IMPORT', 'TRANSCODING', 'PREPARATION']))
export type RunWaitingFor = z.infer<typeof waitingForSchema>
