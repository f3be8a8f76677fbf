import type { OutgoingMessage } from '../../../foundation/api/index.ts'
import { openIndexedRecords, resultOf } from '../../../foundation/indexed-records/index.ts'
import type { AttachmentTrace, ImportedVideo, ImportingLink } from '../../attachments/index.ts'
import type { ResourceTrace } from '../uploads/resource-traces.ts'

/** Once its upload is registered, the conversation may name the file by its media id. */
export type UnsentAttachment = AttachmentTrace & { mediaId?: string }

/** What a person has written and attached, and the service is not known to have. */
export type UnsentMessage = {
  text: string
  /** Unlike a draft, which may have been left standing on purpose. */
  wasSent: boolean
  attachments: UnsentAttachment[]
  imported?: readonly ImportedVideo[]
  links?: readonly ImportingLink[]
  resources?: readonly ResourceTrace[]
  /** A message that is on its way or being answered, or went out in vain. */
  outgoing?: OutgoingMessage
  /** Its chat was left for good. */
  isGivenUp?: boolean
}

/** By composer. */
export type Unsent = Record<string, UnsentMessage>

const recordsByUser = openIndexedRecords('kavrix-unsent-messages', 'by-user')

export async function readUnsent(userId: string): Promise<Unsent> {
  return (await resultOf<Unsent | undefined>((await recordsByUser('readonly')).get(userId))) ?? {}
}

/** Writes only what differs from its last write: attachments change with each step of progress. */
export function createUnsentWriter() {
  let written = ''
  return async (userId: string, unsent: Unsent): Promise<void> => {
    const text = JSON.stringify([userId, unsent])
    if (text === written) return
    written = text
    const records = await recordsByUser('readwrite')
    const writing = resultOf(records.put(unsent, userId))
    // A page that goes away takes every transaction with it that it has not committed itself.
    records.transaction.commit()
    await writing
  }
}
