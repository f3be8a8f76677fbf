import { useQueryClient } from '@tanstack/react-query'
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
import { strandedMessages } from '../turns/turn-state.ts'
import { useAssistantUploads } from '../uploads/assistant-uploads.tsx'
import { createUnsentWriter, readUnsent, type Unsent, type UnsentMessage } from './unsent-record.ts'

const report = (error: unknown) =>
  reportError({ error, level: 'warning', tags: { assistant: 'unsent-messages' } })

const joined = (...texts: string[]): string => texts.filter(Boolean).join('\n')

function unsentOf(
  { local, texts, importedVideos }: SharedAttachments,
  ...sent: readonly ReadonlyMap<string, OutgoingMessage>[]
): Unsent {
  const attachments = Map.groupBy(
    local.attachments.filter(isAttachmentTraceable),
    ({ owner }) => owner ?? HOME_COMPOSER,
  )
  const composers = new Set([
    ...attachments.keys(),
    ...texts.composers(),
    ...importedVideos.composers(),
    ...sent.flatMap((messages) => [...messages.keys()]),
  ])
  const unsentIn = (composer: string) => {
    const messages = sent.flatMap((all) => all.get(composer) ?? [])
    return {
      text: joined(...messages.map(textOfMessage), texts.of(composer)),
      wasSent: messages.length > 0,
      attachments: (attachments.get(composer) ?? []).map(attachmentTraceOf),
      imported: importedVideos.of(composer),
    }
  }
  return Object.fromEntries([...composers].map((composer) => [composer, unsentIn(composer)]))
}

type Held = { userId: string; unsent: Unsent }

const withoutComposer = ({ userId, unsent }: Held, composer: string): Held => ({
  userId,
  unsent: Object.fromEntries(Object.entries(unsent).filter(([other]) => other !== composer)),
})

/** Gives an unsent message of an earlier page back to its composer. */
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

  return async (
    earlierComposer: string,
    { text, wasSent, attachments, imported = [] }: UnsentMessage,
    isCurrent: () => boolean,
  ): Promise<void> => {
    const composer = await composerFor(earlierComposer)
    if (!isCurrent()) return
    texts.set(composer, joined(text, texts.of(composer)))
    importedVideos.set(composer, [...imported, ...importedVideos.of(composer)])
    await local.restore(attachments, composer === HOME_COMPOSER ? undefined : composer)
    const isInSight = composer === HOME_COMPOSER || pathname.includes(composer)
    if (!isInSight && (wasSent || attachments.length > 0)) tell('message', composer)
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
  const cache = useQueryClient()
  const [write] = useState(createUnsentWriter)
  /** What has not been given back yet: the service may take long to say where it belongs. */
  const [held, setHeld] = useState<Held>()
  const giveBack = useEffectEvent(useGiveBack())

  useEffect(() => {
    if (userId === undefined) return
    let isCurrent = true
    const restore = async () => {
      const unsent = await readUnsent(userId)
      if (!isCurrent) return
      setHeld({ userId, unsent })
      for (const [composer, message] of Object.entries(unsent)) {
        giveBack(composer, message, () => isCurrent)
          .then(() => isCurrent && setHeld((all) => all && withoutComposer(all, composer)))
          .catch(report)
      }
    }
    restore().catch(report)
    return () => void (isCurrent = false)
  }, [userId])

  const save = useEffectEvent(() => {
    if (userId !== undefined && userId === held?.userId)
      write(userId, {
        ...unsentOf(shared, strandedMessages(cache), queuedMessages),
        ...held.unsent,
      }).catch(report)
  })
  useEffect(() => save())
  useEffect(() => shared.texts.subscribe(() => save()), [shared.texts])
  useEffect(
    () => cache.getQueryCache().subscribe(({ type }) => type === 'updated' && save()),
    [cache],
  )
  useEffect(() => shared.importedVideos.subscribe(() => save()), [shared.importedVideos])
  return null
}
