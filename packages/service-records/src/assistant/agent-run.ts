import { z } from 'zod/mini'

import { agentBriefSchema } from './brief.ts'
import { agentRunProgressSchema, waitingForSchema } from './run-progress.ts'

export const agentRunSchema = z.object({
  runId: z.string(),
  status: z.enum([
    'WAITING_MEDIA',
    'QUEUED',
    'RUNNING',
    'SUCCEEDED',
    'FAILED',
    'CANCELLED',
    'REFUSED',
  ]),
  reason: z.nullable(z.string()),
  /** Why the run delivered less or was refused. */
  reasons: z.array(z.string()),
  kind: z.string(),
  origin: z.object({ kind: z.string(), id: z.string() }),
  brief: agentBriefSchema,
  projectIds: z.array(z.string()),
  progress: agentRunProgressSchema,
  waitingFor: waitingForSchema,
  editStyle: z.nullable(z.object({ family: z.string(), inspiration: z.nullish(z.string()) })),
  /** The run that replaced this one. */
  overriddenBy: z.nullable(z.string()),
  /** The refused checks that the user may override. */
  overridableChecks: z.array(z.string()),
  resources: z.array(
    z.object({
      mediaId: z.string(),
      used: z.boolean(),
      /** The output that shows it, counted from 0. */
      piece: z.nullish(z.number()),
      /** Seconds. */
      at: z.nullish(z.array(z.number())),
      why: z.nullish(z.string()),
    }),
  ),
  createdAt: z.nullable(z.string()),
  startedAt: z.nullable(z.string()),
  finishedAt: z.nullable(z.string()),
  updatedAt: z.nullable(z.string()),
  version: z.int(),
})
export type AgentRun = z.infer<typeof agentRunSchema>
