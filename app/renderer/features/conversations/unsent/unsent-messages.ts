import { useQueryClient } from '@tanstack/react-query'
import {
  useEffect,
  useEffectEvent,
  useReducer,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'

import { reportError } from '../../../foundation/error-reporting/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import { useSharedAttachments } from '../../attachments/index.ts'
import { unfinishedMessages } from '../turns/turn-state.ts'
import { useAssistantUploads } from '../uploads/assistant-uploads.tsx'
import { useNewTakesAtHome } from '../uploads/takes-at-home.ts'
import { unsentNow } from './unsent-now.ts'
import { createUnsentWriter, readUnsent, type Unsent } from './unsent-record.ts'
import { useGiveBack } from './use-give-back.ts'

const report = (error: unknown) =>
  reportError({ error, level: 'warning', tags: { assistant: 'unsent-messages' } })

/**
 * Keeps on disk what was written and attached until the service has it. After a crash or a reload
 * it stands in its composer again; nothing goes out before the person sends it.
 */
export function UnsentMessages() {
  const userId = useUser().user?.id
  const shared = useSharedAttachments()!
  const uploads = useAssistantUploads()
  const cache = useQueryClient()
  useNewTakesAtHome()
  const [write] = useState(createUnsentWriter)
  /** What has not been given back yet: the service may take long to say where it belongs. */
  const held = useRef<{ userId: string; unsent: Unsent }>(null)
  const giveBack = useEffectEvent(useGiveBack())
  const [, drawAgain] = useReducer((count: number) => count + 1, 0)

  // It runs after a drawing: React draws all that changed in one go at once, so what moves from one
  // place to the next is never written as being in neither.
  const save = useEffectEvent(() => {
    if (userId === undefined || userId !== held.current?.userId) return
    const now = unsentNow({ shared, uploads, outgoing: unfinishedMessages(cache) })
    write(userId, { ...now, ...held.current.unsent }).catch(report)
  })

  useEffect(() => {
    if (userId === undefined) return
    let isCurrent = true
    const restore = async () => {
      const unsent = await readUnsent(userId)
      if (!isCurrent) return
      held.current = { userId, unsent: { ...unsent } }
      const release = (composer: string) => isCurrent && delete held.current?.unsent[composer]
      for (const [composer, message] of Object.entries(unsent))
        giveBack(composer, message, () => release(composer)).then(drawAgain, report)
      drawAgain()
    }
    restore().catch(report)
    return () => void (isCurrent = false)
  }, [userId])

  useSyncExternalStore(shared.texts.subscribe, shared.texts.all)
  useSyncExternalStore(shared.importedVideos.subscribe, shared.importedVideos.all)
  useSyncExternalStore(shared.importingLinks.subscribe, shared.importingLinks.all)
  useSyncExternalStore(shared.takes.subscribe, shared.takes.all)
  useSyncExternalStore(shared.givenUp.subscribe, shared.givenUp.all)
  useEffect(() => save())
  useEffect(
    () => cache.getQueryCache().subscribe(({ type }) => type === 'updated' && save()),
    [cache],
  )
  return null
}
