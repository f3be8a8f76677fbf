/*
 * Starts a conversation from text, files and imported videos. One mutation creates the
 * conversation, tracks the start, hands over the media and the text, and then opens the chat, or
 * offers a toast that opens it if the person has left the screen. Creating it also seeds the
 * cache, and a shared mutation key makes a running start visible elsewhere.
 */
import { useIsMutating, useMutation, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { showToast } from '../../../design-system/index.ts'
import { icpOf } from '../../../foundation/analytics/index.ts'
import { type Conversation, useDomain } from '../../../foundation/api/index.ts'
import { appPath, useAppLocale } from '../../../foundation/locale/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import { useIsMounted } from '../../../shell/use-is-mounted.ts'
import type { ImportedVideo, TracedUpload } from '../../attachments/index.ts'
import type { UploadItem } from '../../uploads/index.ts'
import { usePostImportedVideos } from '../media-messages.ts'
import { assistantQueryKeys } from '../query-keys.ts'
import { textMessageOf } from '../turns/outgoing-message.ts'
import { useAssistantUploads } from '../uploads/assistant-uploads.tsx'
import { trackCreationStarted } from './creation-tracking.ts'
import { SUGGESTION_PRODUCTS, suggestionOf, useSuggestionRequests } from './suggestions.ts'

export type StartRequest = {
  text: string
  items: readonly (UploadItem & TracedUpload)[]
  imported?: readonly ImportedVideo[]
  /** What the caller sends itself once the conversation exists; here it is only counted. */
  heldText?: string
  heldMediaCount?: number
}

type StartCallbacks = { onStarted: (conversationId: string) => void; onFailed?: () => void }

function useCreateConversation() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: () => domain.getAssistantContext().create(),
    onSuccess(created) {
      // The seed has empty messages, media and projects, so that the entry exists before the chat
      // is opened. An entry that is cached already is kept.
      const seed = { ...created, messages: [], media: {}, projects: {} }
      cache.setQueryData<Conversation>(
        assistantQueryKeys.conversation(created.conversationId),
        (known) => known ?? seed,
      )
      // A list fetch that is already under way runs on instead of being cancelled and started
      // again.
      void cache.invalidateQueries(
        { queryKey: assistantQueryKeys.conversations() },
        { cancelRefetch: false },
      )
    },
  })
}

function useTrackCreationStarted(): (request: StartRequest) => void {
  const requests = useSuggestionRequests()
  const { user } = useUser()
  return ({ text, items, imported = [], heldText, heldMediaCount = 0 }) => {
    // A heldText, even an empty one, takes the place of text when the suggestion is looked for.
    const suggestion = suggestionOf(heldText ?? text, requests)
    // Not awaited, so probing the files does not hold up the start.
    void trackCreationStarted({
      files: items.map(({ file }) => file),
      mediaCount: items.length + imported.length + heldMediaCount,
      product: suggestion ? SUGGESTION_PRODUCTS[suggestion] : undefined,
      icp: icpOf(user?.preferences?.contentType),
    })
  }
}

const STARTS = ['start-conversation']

/** Of all that a start posts, the assistant answers one message: the text, else the files, else the imports. */
export function useStartConversation({ onStarted, onFailed }: StartCallbacks) {
  const { t } = useTranslation('assistant')
  const navigate = useNavigate()
  const locale = useAppLocale()
  const create = useCreateConversation()
  const postImported = usePostImportedVideos()
  const track = useTrackCreationStarted()
  const { addBatch, queueMessage } = useAssistantUploads()
  const isHere = useIsMounted()

  async function begin(request: StartRequest): Promise<void> {
    const { text, items, imported = [] } = request
    // If this fails, nothing has been tracked or posted yet, and onError tells the person.
    const { conversationId } = await create.mutateAsync()
    track(request)
    // True if there is neither text nor a file. Then the imports ask for the answer themselves,
    // and are posted only after the chat has been opened.
    const shouldReply = !text && items.length === 0
    // When text or files follow, the imports go first without asking for an answer, and the rest
    // waits for them.
    if (!shouldReply) await postImported(conversationId, imported, { shouldReply })
    // With a text and two files the batch asks for no answer, because the queued text message
    // does; with two files alone the batch asks.
    addBatch(conversationId, items, { shouldReply: !text })
    if (text) queueMessage(conversationId, textMessageOf(text))
    onStarted(conversationId)
    const open = () => void navigate(appPath('assistantConversation', { conversationId }, locale))
    // The ref is read after the awaits, so it tells whether the component is mounted now, not when
    // the start was asked for.
    if (isHere.current) open()
    else tellOfStart(open)
    // The answer may take long, and shows its own failure.
    if (shouldReply) void postImported(conversationId, imported, { shouldReply })
  }

  /** Who has left stays where they are, but nothing else leads to a chat without an edit. */
  function tellOfStart(open: () => void): void {
    const notice = {
      status: 'success',
      title: t('started.title'),
      description: t('started.description'),
      action: { label: t('started.open'), onClick: open },
    } as const
    showToast(notice, { duration: Infinity })
  }

  const { mutate: start } = useMutation({
    mutationKey: STARTS,
    mutationFn: begin,
    onError() {
      showToast({ status: 'danger', title: t('list.create_failed') })
      onFailed?.()
    },
  })
  return {
    start,
    /** Also when another screen, or an earlier one, has asked for it. */
    isStarting: useIsMutating({ mutationKey: STARTS }) > 0,
  }
}
