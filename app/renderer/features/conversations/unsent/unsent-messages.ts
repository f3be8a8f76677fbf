import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'

import {
  isConversationNotFound,
  type OutgoingMessage,
  useDomain,
} from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import { useInterruptedWorkToast } from '../../../shell/interrupted-work/index.ts'
import {
  attachmentTraceOf,
  HOME_COMPOSER,
  isAttachmentTraceable,
  type SharedAttachments,
  useSharedAttachments,
} from '../../attachments/index.ts'
import { textOfMessage } from '../turns/outgoing-message.ts'
import { useAssistantUploads } from '../uploads/assistant-uploads.tsx'
import { createUnsentWriter, readUnsent, type Unsent } from './unsent-record.ts'

const report = (error: unknown) =>
  reportError({ error, level: 'warning', tags: { assistant: 'unsent-messages' } })

const joined = (...texts: string[]): string => texts.filter(Boolean).join('\n')

function unsentOf(
  { local, texts, importedVideos }: SharedAttachments,
  queued: ReadonlyMap<string, OutgoingMessage>,
): Unsent {
  const attachments = Map.groupBy(
    local.attachments.filter(isAttachmentTraceable),
    ({ owner }) => owner ?? HOME_COMPOSER,
  )
  const composers = new Set([
    ...attachments.keys(),
    ...texts.composers(),
    ...importedVideos.composers(),
    ...queued.keys(),
  ])
  const unsentIn = (composer: string) => {
    const message = queued.get(composer)
    return {
      text: joined(texts.of(composer), message ? textOfMessage(message) : ''),
      attachments: (attachments.get(composer) ?? []).map(attachmentTraceOf),
      imported: importedVideos.of(composer),
    }
  }
  return Object.fromEntries([...composers].map((composer) => [composer, unsentIn(composer)]))
}

/** Gives the unsent messages of an earlier page back to their composers. */
function useGiveBack() {
  const { domain } = useDomain()
  const { pathname } = useLocation()
  const { local, texts, importedVideos } = useSharedAttachments()!
  const tell = useInterruptedWorkToast()

  /** A chat in which nothing was said yet was only begun for this message. */
  const composerFor = async (composer: string): Promise<string> => {
    if (composer === HOME_COMPOSER || pathname.includes(composer)) return composer
    const isUnstarted = await domain
      .getAssistantContext()
      .get(composer)
      .then(({ messages }) => !messages?.length, isConversationNotFound)
    return isUnstarted ? HOME_COMPOSER : composer
  }

  return async (unsent: Unsent, isCurrent: () => boolean): Promise<void> => {
    for (const [earlierComposer, { text, attachments, imported = [] }] of Object.entries(unsent)) {
      const composer = await composerFor(earlierComposer)
      if (!isCurrent()) return
      texts.set(composer, joined(text, texts.of(composer)))
      importedVideos.set(composer, [...imported, ...importedVideos.of(composer)])
      await local.restore(attachments, composer === HOME_COMPOSER ? undefined : composer)
      if (composer !== HOME_COMPOSER && !pathname.includes(composer)) tell('message', composer)
    }
  }
}

/**
 * Keeps on disk what was written and attached until the service has it. After a crash or a reload
 * it stands in its composer again; nothing goes out before the person sends it.
 */
export function UnsentMessages() {
  const userId = useUser().user?.id
  const shared = useSharedAttachments()!
  const { queuedMessages } = useAssistantUploads()
  const [write] = useState(createUnsentWriter)
  const [restoredFor, setRestoredFor] = useState<string>()
  const giveBack = useEffectEvent(useGiveBack())

  useEffect(() => {
    if (userId === undefined) return
    let isCurrent = true
    const restore = async () => {
      await giveBack(await readUnsent(userId), () => isCurrent)
      if (isCurrent) setRestoredFor(userId)
    }
    restore().catch(report)
    return () => void (isCurrent = false)
  }, [userId])

  const save = useEffectEvent(() => {
    if (userId !== undefined && userId === restoredFor)
      write(userId, unsentOf(shared, queuedMessages)).catch(report)
  })
  useEffect(() => save())
  useEffect(() => shared.texts.subscribe(() => save()), [shared.texts])
  useEffect(() => shared.importedVideos.subscribe(() => save()), [shared.importedVideos])
  return null
}
