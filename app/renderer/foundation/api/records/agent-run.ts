/*
 * Describes an agent run as the service answers it, joining the run's own state to the brief and
 * progress schemas kept in neighbouring modules. The type is inferred from the schema, so the two
 * can't drift apart.
 */
import { z } from 'zod'

import { agentBriefSchema } from './brief.ts'
import { agentRunProgressSchema, waitingForSchema } from './run-progress.ts'

/**
 * Nullable fields must still be present: null passes, a missing key fails. A status outside the
 * list fails the whole record.
 */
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
  reason: z.string().nullable(),
  /** Why the run delivered less or was refused. */
  reasons: z.array(z.string()),
  kind: z.string(),
  origin: z.object({ kind: z.string(), id: z.string() }),
  brief: agentBriefSchema,
  projectIds: z.array(z.string()),
  progress: agentRunProgressSchema,
  waitingFor: waitingForSchema,
  editStyle: z.object({ family: z.string(), inspiration: z.string().nullish() }).nullable(),
  /** The run that replaced this one. */
  overriddenBy: z.string().nullable(),
  /** The refused checks that the user may override. */
  overridableChecks: z.array(z.string()),
  resources: z.array(
    z.object({ mediaId: z.string(), used: z.unknown().optional(), at: z.unknown().optional() }),
  ),
  createdAt: z.string().nullable(),
  startedAt: z.string().nullable(),
  finishedAt: z.string().nullable(),
  updatedAt: z.string().nullable(),
  version: z.int(),
})
export type AgentRun = z.infer<typeof agentRunSchema>
