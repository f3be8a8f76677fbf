import type { OutgoingMessage } from '../../../foundation/api/index.ts'
import {
  attachmentTraceOf,
  HOME_COMPOSER,
  type SharedAttachments,
} from '../../attachments/index.ts'
import { textOfMessage } from '../turns/outgoing-message.ts'
import type { AssistantUploads } from '../uploads/assistant-uploads.tsx'
import { unpostedItemsOf } from '../uploads/upload-batches.ts'
import type { Unsent, UnsentAttachment, UnsentMessage } from './unsent-record.ts'

export const joined = (...texts: string[]): string => texts.filter(Boolean).join('\n')

type Sources = {
  shared: SharedAttachments
  uploads: Pick<AssistantUploads, 'batches' | 'items' | 'queuedMessages' | 'resourceTraces'>
  /** By conversation. */
  outgoing: ReadonlyMap<string, OutgoingMessage>
}

/** Newest first, and each in one place: those that wait, then those that upload. */
function attachmentsByComposer({ shared, uploads }: Sources): Map<string, UnsentAttachment[]> {
  const waiting = shared.local.attachments.map((attachment) => ({
    composer: attachment.owner ?? HOME_COMPOSER,
    attachment: attachmentTraceOf(attachment),
  }))
  const uploading = uploads.batches.flatMap((batch) =>
    unpostedItemsOf(batch, uploads.items).flatMap(({ id, mediaId }) => {
      const trace = batch.traces.get(id)
      const attachment = trace && { ...trace, ...(mediaId && { mediaId }) }
      return attachment ? { composer: batch.conversationId, attachment } : []
    }),
  )
  const recorded = [...shared.takes.all()].flatMap(([composer, takes]) =>
    takes.map((attachment) => ({ composer, attachment })),
  )
  const byComposer = Map.groupBy(
    [...waiting, ...[...uploading, ...recorded].toReversed()],
    (one) => one.composer,
  )
  return new Map(
    [...byComposer].map(([composer, all]) => [composer, all.map(({ attachment }) => attachment)]),
  )
}

/** All that would be lost if the page ended now. */
export function unsentNow(sources: Sources): Unsent {
  const { shared, uploads, outgoing } = sources
  const { texts, importedVideos, importingLinks } = shared
  const attachments = attachmentsByComposer(sources)
  const composers = new Set([
    ...attachments.keys(),
    ...texts.all().keys(),
    ...importedVideos.all().keys(),
    ...importingLinks.all().keys(),
    ...uploads.queuedMessages.keys(),
    ...uploads.resourceTraces.keys(),
    ...outgoing.keys(),
  ])
  const unsentIn = (composer: string): UnsentMessage => {
    const queued = uploads.queuedMessages.get(composer)
    const sent = outgoing.get(composer)
    return {
      text: joined(queued ? textOfMessage(queued) : '', texts.of(composer)),
      wasSent: queued !== undefined || sent !== undefined,
      attachments: attachments.get(composer) ?? [],
      imported: importedVideos.of(composer),
      links: importingLinks.of(composer),
      resources: uploads.resourceTraces.get(composer) ?? [],
      ...(sent && { outgoing: sent }),
      ...(shared.givenUp.of(composer) && { isGivenUp: true }),
    }
  }
  return Object.fromEntries([...composers].map((composer) => [composer, unsentIn(composer)]))
}
