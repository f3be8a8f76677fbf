/*
 * Draws the composer of one conversation and decides what a send does with the typed words and the
 * waiting files. The staged files come in as a prop and are passed on to the chips, the drop
 * handler and the attach menu, so each of them works on the same set. The words themselves live in
 * the draft hook, whose result is spread into the composer.
 */
import { parseAsBoolean, useQueryState } from 'nuqs'
import { useTranslation } from 'react-i18next'

import { useSharedAttachments } from '../../features/attachments/index.ts'
import { ChatComposer, COMPOSER_MORPH_ID } from '../../features/chat-kit/index.ts'
import {
  useConversationComposer,
  useConversationQuery,
  useIsTurnActive,
} from '../../features/conversations/index.ts'
import { RESOURCE_ACCEPT } from '../../features/uploads/index.ts'
import { AttachMenu, importSourcesOf } from '../../features/video-import/index.ts'
import type { AssistantMessage } from '../../foundation/api/index.ts'
import { CancelRunButton } from './cancel-run-button.tsx'
import { StagedFileChips } from './composer-strips.tsx'
import { useConversationDraft } from './use-conversation-draft.ts'
import type { StagedUploads } from './use-staged-uploads.ts'

type ThreadComposerProps = {
  conversationId: string
  canAnswer: boolean
  staged: StagedUploads
}

/**
 * Only the last message counts: once anything follows the choices, the ordinary placeholder
 * returns. A thread that has not loaded falls back to an empty list and gives false.
 */
function awaitsChoice(messages: readonly AssistantMessage[] = []): boolean {
  const last = messages.at(-1)
  return last?.role === 'ASSISTANT' && last.parts.some(({ type }) => type === 'choices')
}

export function ThreadComposer({ conversationId, canAnswer, staged }: ThreadComposerProps) {
  const { t } = useTranslation()
  const { data: thread } = useConversationQuery(conversationId)
  const { composerRef } = useConversationComposer()
  // This blocks sending while a turn is active. Dropping and attaching look at canAnswer alone, so
  // files can still be staged in the meantime.
  const isDisabled = useIsTurnActive(conversationId) || !canAnswer
  const draft = useConversationDraft(conversationId)
  const runId = thread?.activeRunId

  // The result tells the composer whether the words were taken. Blanks alone are refused, but
  // files without any words are enough, and then the text passed on is empty.
  function send(written: string): boolean {
    const text = written.trim()
    if (isDisabled || !(text || staged.hasFiles)) return false
    staged.sendWith(text)
    return true
  }

  return (
    <ChatComposer
      ref={composerRef}
      morphId={COMPOSER_MORPH_ID}
      label={t('workspace:project.chat')}
      placeholder={t(
        awaitsChoice(thread?.messages)
          ? 'workspace:project.chat_placeholder_choices'
          : 'workspace:project.chat_placeholder',
      )}
      isDisabled={isDisabled}
      onSend={send}
      {...draft}
      stop={runId && <CancelRunButton runId={runId} />}
      hasAttachments={staged.hasFiles}
      attachments={<StagedFileChips conversationId={conversationId} staged={staged} />}
      onFilesDropped={canAnswer ? staged.stage : undefined}
      attach={
        <ThreadAttachMenu
          staged={staged}
          isDisabled={!canAnswer}
          busyNotice={runId && t('assistant:composer.attach_while_editing')}
        />
      }
    />
  )
}

type ThreadAttachMenuProps = Pick<ThreadComposerProps, 'staged'> & {
  isDisabled: boolean
  busyNotice?: string | null
}

function ThreadAttachMenu({ staged, ...menu }: ThreadAttachMenuProps) {
  // Destructuring throws if there are no shared attachments, so this menu must stand where they
  // are provided.
  const { local } = useSharedAttachments()!
  const { fileInputRef } = useConversationComposer()
  const [, setRecording] = useQueryState('record', parseAsBoolean)
  const { linkImport, stage } = staged
  return (
    <AttachMenu
      {...menu}
      accept={RESOURCE_ACCEPT}
      fileInputRef={fileInputRef}
      onFilesPicked={stage}
      onImported={linkImport.onImported}
      onRecord={() => void setRecording(true)}
      localSources={local.isAvailable ? importSourcesOf(linkImport, local) : undefined}
    />
  )
}
