/*
 * Turns a raw live event message into a typed, checked event. The event name picks a schema from
 * one table, the version is filled in from the message id where the body lacks one, and the schema
 * then accepts or rejects the result. The event types are derived from that same table, so a new
 * entry extends the parser and the types together.
 */
import { z } from 'zod'

import { parsedJson } from './lenient.ts'
import { contentKindSchema } from './media.ts'
import { publicationPlatformSchema, publicationStatusSchema } from './publication.ts'
import { projectRenderSchema } from './render.ts'
import { agentRunProgressSchema, waitingForSchema } from './run-progress.ts'
import { transcriptStatusSchema } from './transcript.ts'
import { socialNetworkSchema } from './user.ts'

/**
 * Nullish fields may be null or missing altogether, so a sender can leave them out without failing
 * the event.
 */
const text = z.string().nullish()
const number = z.number().nullish()
const version = z.int()

/** The bodies of the live user events, by type. */
export const userEventBodySchemas = {
  'media.updated': z.object({
    mediaId: z.string(),
    status: z.string(),
    playable: z.boolean(),
    posterUrl: text,
    transcoding: z.object({ status: z.string(), reason: text }).nullish(),
    contentKind: contentKindSchema.nullish(),
    name: text,
    url: text,
    handoffId: text,
    projectIds: z.array(z.string()).nullish(),
    durationMs: number,
    width: number,
    height: number,
    kind: text,
    import: z.object({ importId: text, status: z.string(), percent: number, code: text }).nullish(),
    version,
  }),
  'media.transcript': z.object({
    mediaId: z.string(),
    status: transcriptStatusSchema,
    source: z.enum(['AGENT', 'ASSEMBLYAI']).nullish(),
    language: text,
    url: text,
    expiresAt: text,
    failureReason: text,
    mediaUrl: text,
    playbackUrl: text,
    durationMs: number,
    version,
  }),
  'connection.updated': z.object({
    network: socialNetworkSchema,
    status: z.string(),
    canImport: z.boolean().nullish(),
    canPublish: z.boolean().nullish(),
    version,
  }),
  'publication.updated': z.object({
    publicationId: z.string(),
    status: publicationStatusSchema,
    platform: publicationPlatformSchema,
    reason: text,
    version,
  }),
  'run.updated': z.object({
    runId: z.string(),
    status: z.string(),
    reason: text,
    projectIds: z.array(z.string()).nullish(),
    progress: agentRunProgressSchema,
    waitingFor: waitingForSchema,
    editStyle: z.object({ family: z.string(), inspiration: text }).nullish(),
    version,
  }),
  'conversation.updated': z.object({
    conversationId: z.string(),
    lastSeq: z.int(),
    activeRunId: z.string().nullable(),
    collectionIds: z.array(z.string()).nullish(),
    version,
  }),
  'collection.updated': z.object({
    collectionId: z.string(),
    status: z.string(),
    activeRunId: text,
    version,
  }),
  'project.updated': z.object({
    projectId: z.string(),
    headRevision: z.int(),
    status: z.enum(['READY', 'PROCESSING', 'FAILED']).optional(),
    version,
  }),
  'render.updated': projectRenderSchema.extend({ version }),
  'credits.changed': z.object({ balance: z.int(), held: z.int(), version }),
}

export type UserEventType = keyof typeof userEventBodySchemas

export type UserEventBody<Type extends UserEventType> = z.infer<(typeof userEventBodySchemas)[Type]>

/**
 * The mapped type builds one type and data pair per key, and the index access joins the pairs into
 * a union, so testing the type narrows the data.
 */
export type UserEvent = {
  [Type in UserEventType]: { type: Type; data: UserEventBody<Type> }
}[UserEventType]

/**
 * Keeps a name the table does not hold apart from a known name whose body broke its schema, so a
 * caller can treat the two differently.
 */
export type ParsedUserEvent =
  | { kind: 'event'; event: UserEvent }
  | { kind: 'unknown-type'; type: string }
  | { kind: 'invalid'; type: UserEventType; error: unknown }

export function parseUserEvent(message: {
  id?: string
  event: string
  data: string
}): ParsedUserEvent {
  const type = message.event
  // Must come before the lookup below: it narrows the name to a key of the table, and an unknown
  // name returns without its data being read.
  if (!isUserEventType(type)) return { kind: 'unknown-type', type }
  const parsed = userEventBodySchemas[type].safeParse(
    userEventVersionFromId(parsedJson(message.data), message.id),
  )
  if (!parsed.success) return { kind: 'invalid', type, error: parsed.error }
  // The compiler cannot tie a union-typed key to its matching body, hence the cast. It holds
  // because the schema was looked up with this same type.
  return { kind: 'event', event: { type, data: parsed.data } as UserEvent }
}

function isUserEventType(type: string): type is UserEventType {
  // An own-property test, so inherited names such as "toString" do not pass as event types.
  return Object.hasOwn(userEventBodySchemas, type)
}

/** Events sent without a version carry it as their id. */
function userEventVersionFromId(body: unknown, id: string | undefined): unknown {
  const isRecord = typeof body === 'object' && body !== null && !Array.isArray(body)
  // With id "42", the body { status: "x" } becomes { status: "x", version: 42 }. A body that has a
  // version key keeps it, even when its value is null, and a missing or non-numeric id leaves the
  // body as it came, for the schema to judge.
  if (!isRecord || 'version' in body || !/^-?\d+$/.test(id ?? '')) return body
  return { ...body, version: Number(id) }
}
