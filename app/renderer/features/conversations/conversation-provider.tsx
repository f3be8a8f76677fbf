/*
 * Gives the screen of one conversation its uploads, its sender and the handles of its composer,
 * each through a context of its own. ConversationProvider builds the three values for its
 * conversationId, and the exported hooks read them anywhere below it. The uploads come from a
 * store for all conversations, which is narrowed here to the one on screen.
 */
import {
  type Context,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useMemo,
  useRef,
} from 'react'

import type { FileWithHandle } from '../uploads/index.ts'
import {
  type ConversationSender,
  useSendAssistantMessage,
} from './turns/use-send-assistant-message.ts'
import { type AssistantUploads, useAssistantUploads } from './uploads/assistant-uploads.tsx'

type Files = readonly (File | FileWithHandle)[]

/** Its batches and resource uploads are those of one conversation. */
export type ConversationUploads = AssistantUploads & {
  /**
   * Queues the files as a batch of this conversation that asks for a reply.
   */
  attach: (files: Files) => void
  /**
   * Queues the files as resources of the conversation, apart from its batches.
   */
  attachResources: (files: Files) => void
}

type ConversationComposer = {
  composerRef: RefObject<HTMLTextAreaElement | null>
  fileInputRef: RefObject<HTMLInputElement | null>
  /** Goes on with interrupted uploads. */
  resumeButtonRef: RefObject<HTMLButtonElement | null>
  focusComposer: () => void
}

// Apart, so that upload progress redraws only those who show it.
const UploadsContext = createContext<ConversationUploads | null>(null)
const SenderContext = createContext<ConversationSender | null>(null)
const ComposerContext = createContext<ConversationComposer | null>(null)

function useProvided<Value>(context: Context<Value | null>): Value {
  const value = useContext(context)
  // The contexts default to null, so a missing provider fails here at once and not later at some
  // property of the value.
  if (!value) throw new Error('The conversation screen needs a ConversationProvider above it')
  return value
}

export const useConversationUploads = () => useProvided(UploadsContext)
export const useConversationSender = () => useProvided(SenderContext)
export const useConversationComposer = () => useProvided(ComposerContext)

export function ConversationProvider({
  conversationId,
  children,
}: {
  conversationId: string
  children: ReactNode
}) {
  const uploads = useConversationUploadScope(conversationId)
  const sender = useSendAssistantMessage(conversationId)
  const composerRef = useRef<HTMLTextAreaElement>(null)
  const fileInputRef = useRef<HTMLInputElement>(null)
  const resumeButtonRef = useRef<HTMLButtonElement>(null)
  // Can stay the same object for good: the refs never change, and focusComposer looks up the
  // element only when it is called. Redrawing the provider thus doesn't redraw those who use the
  // composer alone.
  const composer = useMemo(
    () => ({
      composerRef,
      fileInputRef,
      resumeButtonRef,
      focusComposer: () => composerRef.current?.focus(),
    }),
    [],
  )
  return (
    <UploadsContext value={uploads}>
      <SenderContext value={sender}>
        <ComposerContext value={composer}>{children}</ComposerContext>
      </SenderContext>
    </UploadsContext>
  )
}

/**
 * Narrows batches and resourceUploads only. Everything else, such as items and queuedMessages, is
 * passed on as the shared store gives it, so whoever reads those must not take them for this
 * conversation's own.
 */
function useConversationUploadScope(conversationId: string): ConversationUploads {
  const all = useAssistantUploads()
  // Filtering makes new arrays each time; without the memo every redraw of the provider would
  // redraw all who read the uploads.
  return useMemo(() => {
    const isOwn = (record: { conversationId: string }) => record.conversationId === conversationId
    return {
      ...all,
      batches: all.batches.filter(isOwn),
      resourceUploads: all.resourceUploads.filter(isOwn),
      attach: (files) => all.addBatch(conversationId, all.enqueue(files), { shouldReply: true }),
      attachResources: (files) => all.addResourceUploads(conversationId, all.enqueue(files)),
    }
  }, [all, conversationId])
}
