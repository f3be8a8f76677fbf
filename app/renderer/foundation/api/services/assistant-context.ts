/*
 * Builds the client calls for assistant conversations, their messages and resources, the saved
 * brand and the skills. Sending a message is the unusual path: the content type of the answer
 * decides between a saved message, read as JSON, and a turn whose events are handed to the caller
 * as they stream in. The other calls go through the http client and unwrap, check or drop the
 * answer. The operations are wrapped as one set, with a mapper that builds an AssistantError from
 * which callers can read the reason and limit of a refusal.
 */
import type { AgentBrief, EditStyleChoice } from '@kavrix/service-records'
import type {
  Conversation,
  ConversationAnswer,
  ConversationResource,
  StartedRun,
} from '@kavrix/service-records'
import { type BrandRecord, brandRecordSchema, listOfMatching } from '@kavrix/service-records'
import {
  type AssistantMessage,
  assistantMessageSchema,
  type OutgoingMessage,
  parseTurnEvent,
  type TurnEvent,
} from '@kavrix/service-records'

import { checkedBy, dataOf } from '../answer.ts'
import { ApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { domainLogger } from '../domain-logger.ts'
import type { HttpAnswer } from '../http-client.ts'
import { runEventStream } from '../streams/event-stream-run.ts'
import { path } from './path.ts'
import {
  answerOnRefusal,
  AreaRefusal,
  isNotFound,
  refusalMapper,
  withFailures,
} from './refusals.ts'

/**
 * Shared by the list of codes below and by isConversationNotFound, so the two cannot drift apart.
 */
const NOT_FOUND_CODE = 'ConversationNotFoundException'

const ASSISTANT_ERROR_CODES = [
  'ConversationBusy',
  'TurnInProgressException',
  NOT_FOUND_CODE,
  'MessageNotFoundException',
  'InvalidMessageException',
  'MessageWithoutBriefException',
  'InvalidConversationCursorException',
  'InvalidBriefException',
  'InvalidAgentBriefException',
  'AgentRunMediaNotFoundException',
  'AgentRunMediaNotUsableException',
  'AgentRunBaseProjectNotFoundException',
  'InvalidResource',
  'TooManyResources',
  'ResourceNotFound',
]

/**
 * The reasons refusalOf lets through. A reason that is not listed here reaches its callers as
 * null, so a new one has to be added before it can be told apart.
 */
const ASSISTANT_REFUSAL_REASONS = [
  'client_message_id',
  'part_count',
  'too_many_refs',
  'text_length',
  'ref_id',
  'ref_kind',
  'part_kind',
  'media_ids',
  'file_name_ids',
  'file_name',
  'too_many_media',
  'media_not_found',
  'missing_text',
  'missing_media_ids',
  'missing_resource_media_id',
] as const
export type AssistantRefusalReason = (typeof ASSISTANT_REFUSAL_REASONS)[number]

export class AssistantError extends AreaRefusal {
  override readonly name = 'AssistantError'
  readonly field?: string
  readonly reason?: string
  readonly limit?: number

  /**
   * Reads reason and limit from the first error's details, and an empty error list leaves both
   * undefined. Their types are tested because the details are loose data: a limit of 500 is kept,
   * while "500" as a string is dropped.
   */
  constructor(error: ApiError) {
    super('Assistant', error)
    const { reason, limit } = error.errors[0]?.details ?? {}
    this.field = error.field
    this.reason = typeof reason === 'string' ? reason : undefined
    this.limit = typeof limit === 'number' ? limit : undefined
  }
}

/**
 * Narrows the free-form reason to the known union and turns undefined into null. The two parts are
 * independent: reason "text_length" with limit 500 comes back unchanged, while an unlisted reason
 * with limit 500 gives a null reason and still keeps the 500.
 */
export function refusalOf({ reason, limit }: AssistantError): {
  reason: AssistantRefusalReason | null
  limit: number | null
} {
  // Returning the element found in the list, not the input, gives the literal type without a cast.
  const known = ASSISTANT_REFUSAL_REASONS.find((candidate) => candidate === reason)
  return { reason: known ?? null, limit: limit ?? null }
}

/**
 * Accepts both the mapped error and a plain ApiError. For an AssistantError the code alone
 * decides, so a refusal about a missing message, "MessageNotFoundException", answers false
 * although something was not found.
 */
export function isConversationNotFound(error: unknown): boolean {
  if (error instanceof AssistantError) return error.code === NOT_FOUND_CODE
  return error instanceof ApiError && isNotFound(error)
}

export type SendMessageOptions = {
  locale: string
  signal: AbortSignal
  onEvent: (event: TurnEvent) => void
}

/** Saved at once, or answered in a turn whose events have all been handed on. */
export type SendMessageResult = { kind: 'saved'; message: AssistantMessage } | { kind: 'streamed' }

export type AssistantContext = ReturnType<typeof createAssistantContext>

export function createAssistantContext({ http, openStream }: ApiTransport) {
  async function sendMessage(
    conversationId: string,
    message: OutgoingMessage,
    { locale, signal, onEvent }: SendMessageOptions,
  ): Promise<SendMessageResult> {
    const target = path`assistant/conversations/${conversationId}/messages`
    // The accept header offers both forms, and the server's choice is read from the answer below.
    const answer = await openStream(target, {
      method: 'POST',
      body: { ...message, locale },
      headers: { accept: 'text/event-stream, application/json' },
      signal,
    })
    // A substring test, because the header may carry parameters, as in "application/json;
    // charset=utf-8". The choice has to be made from the headers, before anything reads the body,
    // since a body can be consumed just once.
    if (answer.headers.get('content-type')?.includes('application/json')) {
      const { headers, status } = answer
      // Rebuilds the answer shape that checkedBy takes, because openStream hands back a raw
      // response whose JSON has not been read yet.
      const saved = { data: await answer.json(), headers, status, endpoint: `POST ${target}` }
      return { kind: 'saved', message: checkedBy(assistantMessageSchema)(saved) }
    }
    await runEventStream({
      // Hands over the answer that is already open, so the message is not posted a second time.
      // Reconnecting is off for the same reason: opening again would return this same response
      // with its body already used.
      open: () => Promise.resolve(answer),
      signal,
      shouldReconnect: false,
      onEvent: ({ event, data }) => {
        const turnEvent = parseTurnEvent(event, data)
        // An event that does not fit its contract is logged and skipped, so one bad event does not
        // end the turn.
        if (turnEvent) onEvent(turnEvent)
        else domainLogger.error(`Turn event ${event} does not match its contract`, data)
      },
    })
    // Reached once the stream run has resolved, so the caller's onEvent calls come before this
    // result. A failure of the run rejects instead.
    return { kind: 'streamed' }
  }

  const operations = {
    create: () => http.post<ConversationAnswer>('assistant/conversations').then(conversationOf),

    get: (conversationId: string) =>
      http
        .get<ConversationAnswer>(path`assistant/conversations/${conversationId}`)
        .then(conversationOf),

    sendMessage,

    listResources: (conversationId: string) =>
      http
        .get<{ resources: ConversationResource[] }>(
          path`assistant/conversations/${conversationId}/resources`,
        )
        .then(({ data }) => data.resources),

    addResource: (conversationId: string, resource: { mediaId: string; note?: string }) =>
      http
        .post<ConversationResource>(
          path`assistant/conversations/${conversationId}/resources`,
          resource,
        )
        .then(dataOf),

    updateResourceNote: (conversationId: string, mediaId: string, note: string | null) =>
      http
        .patch<ConversationResource>(
          path`assistant/conversations/${conversationId}/resources/${mediaId}`,
          { note },
        )
        .then(dataOf),

    // Resolves with nothing: the answer is awaited for its failure and its data is dropped.
    async removeResource(conversationId: string, mediaId: string): Promise<void> {
      await http.delete(path`assistant/conversations/${conversationId}/resources/${mediaId}`)
    },

    /** Starts the job of a message's brief, as it stands or as the user edited it. */
    start: (conversationId: string, messageId: string, brief?: AgentBrief) =>
      http
        .post<StartedRun>(
          path`assistant/conversations/${conversationId}/messages/${messageId}/start`,
          brief && { brief },
        )
        .then(dataOf),

    async saveEditStyle(
      conversationId: string,
      messageId: string,
      family: EditStyleChoice,
    ): Promise<void> {
      await http.put(
        path`assistant/conversations/${conversationId}/messages/${messageId}/edit-style`,
        { family },
      )
    },

    /** Null while nothing is saved. */
    getBrand: (): Promise<BrandRecord | null> =>
      http.get('assistant/style').then(brandOf).catch(answerOnRefusal(isNotFound, null)),

    // Unlike getBrand, this does not turn a not-found refusal into null. Null here means that the
    // answer carried no data.
    saveBrand: (style: BrandRecord): Promise<BrandRecord | null> =>
      http.put('assistant/style', style).then(brandOf),

    listSkills: () =>
      http.get<{ skills: string[] }>('assistant/skills').then(({ data }) => data.skills),
  }
  return withFailures(
    operations,
    refusalMapper(ASSISTANT_ERROR_CODES, (error) => new AssistantError(error)),
  )
}

/**
 * Tests for data before the schema runs, so an answer without a brand gives null and not a parse
 * error.
 */
const brandOf = (answer: HttpAnswer<unknown>): BrandRecord | null =>
  answer.data ? checkedBy(brandRecordSchema)(answer) : null

/**
 * Messages that are absent stay absent, and present ones are parsed with the message schema. For
 * the collection id, the first entry of collections wins, then the answer's own collectionId, then
 * null: an empty collections list with collectionId "c1" gives "c1".
 */
function conversationOf({ data }: HttpAnswer<ConversationAnswer>): Conversation {
  return {
    ...data,
    messages: data.messages && listOfMatching(assistantMessageSchema).parse(data.messages),
    collectionId: data.collections?.[0]?.collectionId ?? data.collectionId ?? null,
  }
}
