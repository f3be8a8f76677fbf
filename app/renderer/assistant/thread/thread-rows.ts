import {
  isTurnAnswered,
  turnQuestionOf,
  type TurnState,
  unpostedItemsOf,
  type UploadBatch,
} from '../../features/conversations/index.ts'
import type { UploadItem } from '../../features/uploads/index.ts'
import type { AssistantMessage, OutgoingMessage } from '../../foundation/api/index.ts'
import { isStartOverMessageId, startOverMessageId } from '../run-state/index.ts'

/** A row that the page shows first and the stored message that replaces it have one key. */
export type ThreadRow = { key: string } & (
  | { kind: 'message'; message: AssistantMessage }
  | { kind: 'pending-media'; batch: UploadBatch; items: UploadItem[] }
  | { kind: 'queued-question' | 'turn-question'; message: OutgoingMessage }
  | { kind: 'turn-answer'; turn: TurnState }
)

export const runIdsOf = ({ parts }: AssistantMessage): string[] =>
  parts.flatMap((part) => (part.type === 'run' ? part.runId : []))

export const isStartOverRow = ({ key }: ThreadRow): boolean =>
  isStartOverMessageId(key.replace(/^answer:/, ''))

function messageKeyOf(message: AssistantMessage, previous: AssistantMessage | undefined): string {
  if (message.role === 'USER') return `question:${message.clientMessageId ?? message.messageId}`
  if (previous && runIdsOf(message).length > 0) return `run-after:${previous.messageId}`
  return `answer:${(previous?.role === 'USER' && previous.clientMessageId) || message.messageId}`
}

/** A request to start over was not written by the person, and is left out. */
export function storedRowsOf(messages: readonly AssistantMessage[]): ThreadRow[] {
  let runId: string | undefined
  return messages.flatMap((message, index): ThreadRow[] => {
    runId = runIdsOf(message).at(-1) ?? runId
    const isHidden =
      message.role === 'USER' &&
      runId !== undefined &&
      message.clientMessageId === startOverMessageId(runId)
    return isHidden
      ? []
      : [{ kind: 'message', key: messageKeyOf(message, messages[index - 1]), message }]
  })
}

export type ThreadSources = {
  messages: readonly AssistantMessage[]
  batches: readonly UploadBatch[]
  items: readonly UploadItem[]
  queued: OutgoingMessage | undefined
  turn: TurnState | null
}

/** What the page knows before the service does; these rows follow the stored ones. */
export function unstoredRowsOf({
  messages,
  batches,
  items,
  queued,
  turn,
}: ThreadSources): ThreadRow[] {
  const isInThread = (id: string) =>
    turn?.message.clientMessageId === id ||
    messages.some(({ clientMessageId }) => clientMessageId === id)
  const rows = batches.flatMap((batch): ThreadRow[] => {
    const left = unpostedItemsOf(batch, items).filter(
      ({ mediaId }) =>
        mediaId === null || batch.status === 'failed' || !isInThread(batch.clientMessageId),
    )
    return left.length > 0
      ? [{ kind: 'pending-media', key: `batch:${batch.id}`, batch, items: left }]
      : []
  })
  if (queued && !isInThread(queued.clientMessageId))
    rows.push({
      kind: 'queued-question',
      key: `question:${queued.clientMessageId}`,
      message: queued,
    })
  return turn && !isTurnAnswered(messages, turn) ? [...rows, ...turnRowsOf(messages, turn)] : rows
}

function turnRowsOf(messages: readonly AssistantMessage[], turn: TurnState): ThreadRow[] {
  const { message } = turn
  const isStored = turnQuestionOf(messages, turn) !== undefined
  const shown: TurnState =
    isStored && turn.failure === 'network'
      ? { ...turn, status: 'interrupted', failure: null }
      : turn
  const answer: ThreadRow = {
    kind: 'turn-answer',
    key: `answer:${message.clientMessageId}`,
    turn: shown,
  }
  return isStored || isStartOverRow(answer)
    ? [answer]
    : [{ kind: 'turn-question', key: `question:${message.clientMessageId}`, message }, answer]
}
