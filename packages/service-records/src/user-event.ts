/*
 * Turns a raw live message into a typed event, or says why it can't. The table of schemas drives
 * everything: its keys are the known types, its values check the bodies, and the TypeScript types
 * are derived from it. A message first has its type looked up, then its JSON read, its version
 * filled in from the id where needed, and its body checked. Keys that a schema doesn't list are
 * dropped from the result.
 */
import { z } from 'zod/mini'

import { socialNetworkSchema } from './accounts/user.ts'
import { agentRunProgressSchema, waitingForSchema } from './assistant/run-progress.ts'
import { parsedJson } from './lenient.ts'
import { contentKindSchema } from './media/media.ts'
import { transcriptStatusSchema } from './media/transcript.ts'
import { projectRenderSchema } from './projects/render.ts'
import { publicationPlatformSchema, publicationStatusSchema } from './socials/publication.ts'

/**
 * Null and missing both pass and are kept apart, so readers of these fields have to expect either.
 */
const text = z.nullish(z.string())
const number = z.nullish(z.number())
/**
 * Required in every body below, and only whole numbers in the safe integer range pass.
 */
const version = z.int()

/** The bodies of the live user events, by type. */
export const userEventBodySchemas = {
  'media.updated': z.object({
    mediaId: z.string(),
    status: z.string(),
    playable: z.boolean(),
    posterUrl: text,
    transcoding: z.nullish(z.object({ status: z.string(), reason: text })),
    contentKind: z.nullish(contentKindSchema),
    name: text,
    url: text,
    handoffId: text,
    projectIds: z.nullish(z.array(z.string())),
    durationMs: number,
    width: number,
    height: number,
    kind: text,
    import: z.nullish(
      z.object({ importId: text, status: z.string(), percent: number, code: text }),
    ),
    version,
  }),
  'media.transcript': z.object({
    mediaId: z.string(),
    status: transcriptStatusSchema,
    source: z.nullish(z.enum(['AGENT', 'ASSEMBLYAI'])),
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
    canImport: z.nullish(z.boolean()),
    canPublish: z.nullish(z.boolean()),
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
    projectIds: z.nullish(z.array(z.string())),
    progress: agentRunProgressSchema,
    waitingFor: waitingForSchema,
    editStyle: z.nullish(z.object({ family: z.string(), inspiration: text })),
    version,
  }),
  'conversation.updated': z.object({
    conversationId: z.string(),
    lastSeq: z.int(),
    activeRunId: z.nullable(z.string()),
    collectionIds: z.nullish(z.array(z.string())),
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
    status: z.optional(z.enum(['READY', 'PROCESSING', 'FAILED'])),
    version,
  }),
  'render.updated': z.extend(projectRenderSchema, { version }),
  'credits.changed': z.object({ balance: z.int(), held: z.int(), version }),
}

/**
 * A new entry in the table extends this union, the event types and the parser together.
 */
export type UserEventType = keyof typeof userEventBodySchemas

export type UserEventBody<Type extends UserEventType> = z.infer<(typeof userEventBodySchemas)[Type]>

/**
 * Mapping over the types and then indexing gives a union of pairs, so that checking `type` also
 * narrows `data`. A single object with two unions would allow the body of one type beside the name
 * of another.
 */
export type UserEvent = {
  [Type in UserEventType]: { type: Type; data: UserEventBody<Type> }
}[UserEventType]

export type ParsedUserEvent =
  | { kind: 'event'; event: UserEvent }
  | { kind: 'unknown-type'; type: string }
  | { kind: 'invalid'; type: UserEventType; error: unknown }

/**
 * A body that doesn't fit is returned as `invalid` with the schema's error, not thrown, so callers
 * have to look at `kind`.
 */
export function parseUserEvent(message: {
  id?: string
  event: string
  data: string
}): ParsedUserEvent {
  const type = message.event
  // Has to come before the lookup below, which would find no schema for an unknown type.
  if (!isUserEventType(type)) return { kind: 'unknown-type', type }
  // The version is filled in before the check, because the schemas require it; afterwards, an
  // event that carries it only as its id would already have failed.
  const parsed = userEventBodySchemas[type].safeParse(
    userEventVersionFromId(parsedJson(message.data), message.id),
  )
  if (!parsed.success) return { kind: 'invalid', type, error: parsed.error }
  // The compiler can't tell that `type` and `data` belong to the same pair, hence the cast.
  return { kind: 'event', event: { type, data: parsed.data } as UserEvent }
}

function isUserEventType(type: string): type is UserEventType {
  // Looks at own keys only, so inherited names such as `toString` stay unknown.
  return Object.hasOwn(userEventBodySchemas, type)
}

/** Events sent without a version carry it as their id. */
function userEventVersionFromId(body: unknown, id: string | undefined): unknown {
  // `typeof` says "object" for null and arrays too. These go on unchanged and fail in the schema.
  const isRecord = typeof body === 'object' && body !== null && !Array.isArray(body)
  // A `version` key that is present counts even when its value is bad, so the id never hides a
  // broken version. A missing id, or one like "x17", adds nothing.
  if (!isRecord || 'version' in body || !/^-?\d+$/.test(id ?? '')) return body
  // "17" becomes 17. An id too long for a safe integer still gets here, and is then turned down by
  // the schema.
  return { ...body, version: Number(id) }
}
