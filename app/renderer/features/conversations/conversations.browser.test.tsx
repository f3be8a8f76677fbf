/*
 * Tests sending, uploads, imported videos and resources of a conversation together, in a browser
 * and with the real hooks and providers. mountConversation draws a small screen over an API made
 * of the operations a test passes in, and hands back a live view of the hooks along with the query
 * client. Tests then act through the hooks, change the cached conversation where the server would
 * have, and poll for the outcome. The last test needs no screen and works on a cache alone.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query'
import { StrictMode, useEffect } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import {
  type AgentRun,
  ApiError,
  type AssistantContext,
  type Domain,
  type MediaContext,
  type MediaRecord,
  type OutgoingMessage,
} from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { HOME_COMPOSER, useSharedAttachments } from '../attachments/index.ts'
import {
  assistantQueryKeys,
  AssistantUploadsProvider,
  ConversationProvider,
  recordRunReplacement,
  textMessageOf,
  updateConversation,
  useConversationQuery,
  useConversationResources,
  useConversationSender,
  useConversationUploads,
  useHandOverImportedVideos,
  useQueuedMessageSender,
  useResend,
} from './index.ts'

/**
 * Brings together every hook the tests act through. useQueuedMessageSender gives nothing back: it
 * has to be mounted for queued texts to go out at all.
 */
function useScreen() {
  const { data } = useConversationQuery('c')
  useQueuedMessageSender(data)
  return {
    thread: data,
    sender: useConversationSender(),
    resend: useResend('c'),
    uploads: useConversationUploads(),
    resources: useConversationResources(),
    shared: useSharedAttachments()!,
    handOver: useHandOverImportedVideos(),
  }
}

async function mountConversation(
  operations: Partial<AssistantContext>,
  media: Partial<MediaContext> = {},
) {
  const resources = [{ mediaId: 'logo', note: null }]
  // Operations of a test take the place of these defaults. The default get also answers each
  // refetch, always with the same resources and no messages.
  const assistant = {
    get: async () => ({ conversationId: 'c', messages: [], resources, activeRunId: null }),
    listResources: async () => resources,
    ...operations,
  }
  const domain = {
    getAssistantContext: () => assistant,
    getMediaContext: () => media,
  } as unknown as Domain
  // One object for the whole test, filled anew after each render. Read it as screen.thread at the
  // moment of checking: a property taken out earlier keeps its old value.
  const screen = {} as ReturnType<typeof useScreen>
  function Screen() {
    const state = useScreen()
    // Has no dependency list on purpose of being run after every render, which keeps the view
    // current.
    useEffect(() => void Object.assign(screen, state))
    return state.thread && <p>Loaded</p>
  }
  // Strict mode runs effects twice on mounting in development, so an effect that sends without
  // guarding against this would be caught sending double.
  const { client } = mountScreen(
    <StrictMode>
      <AssistantUploadsProvider>
        <ConversationProvider conversationId="c">
          <Screen />
        </ConversationProvider>
      </AssistantUploadsProvider>
    </StrictMode>,
    domain,
  )
  await expect.element(page.getByText('Loaded')).toBeVisible()
  // The text can be visible before the effect has copied the state, so both are awaited.
  await expect.poll(() => screen.thread).toBeDefined()
  return { screen, client }
}

test('a queued text waits for the answer and the run before it, and is then sent once', async () => {
  const sent: OutgoingMessage[] = []
  // Keeps the first message on its way until the test lets it be answered.
  const firstAnswer = Promise.withResolvers<void>()
  const { screen, client } = await mountConversation({
    async sendMessage(_id, message) {
      sent.push(message)
      await firstAnswer.promise
      return {
        kind: 'saved',
        message: {
          messageId: message.clientMessageId,
          seq: sent.length,
          role: 'USER',
          parts: [],
          createdAt: '',
        },
      }
    },
  })
  // Starts or ends a run in the cached conversation, with no server involved.
  const setRun = (activeRunId: string | null) =>
    updateConversation(client, 'c', (thread) => ({ ...thread, activeRunId }))
  const [first, queued] = [textMessageOf('First'), textMessageOf('Queued')]

  // The second text is refused with false, as the first one is still unanswered.
  expect([screen.sender.send(first), screen.sender.send(textMessageOf('Twice'))]).toEqual([
    true,
    false,
  ])
  screen.uploads.queueMessage('c', queued)
  await expect.poll(() => screen.uploads.queuedMessages.size).toBe(1)
  // The run begins before the answer arrives. The other way round, there would be a moment with
  // nothing to hold the queued text back.
  setRun('run')
  firstAnswer.resolve()
  await expect.poll(() => screen.thread?.messages).toHaveLength(1)
  await expect.poll(() => screen.sender.isSending).toBe(false)
  // Sending is over by now, so the run alone keeps the queued text waiting.
  expect(sent).toEqual([first])

  // With the run gone the text goes out, and it also leaves the queue, so a later redraw can't
  // send it again.
  setRun(null)
  await expect.poll(() => screen.thread?.messages).toHaveLength(2)
  expect(sent).toEqual([first, queued])
  expect(screen.uploads.queuedMessages.size).toBe(0)
})

test('words that went out in vain with their video follow it when they are sent again', async () => {
  let isOffline = true
  const lost = new ApiError({ status: 0, code: 'network' })
  const sent: OutgoingMessage[] = []
  // Answers for a single file that the server already has, so no bytes need to be transferred.
  const createUploads = vi.fn(async () => {
    if (isOffline) throw lost
    return [{ alreadyUploaded: true, media: { mediaId: 'boat', playable: true } }]
  })
  const { screen } = await mountConversation(
    {
      async sendMessage(_id, message) {
        if (isOffline) throw lost
        sent.push(message)
        return { kind: 'streamed' }
      },
    },
    { createUploads } as unknown as MediaContext,
  )
  screen.uploads.attach([new File(['boat'], 'boat.mp4'), new File(['notes'], 'notes.txt')])
  const failed = () => screen.uploads.items.filter(({ state }) => state.status === 'failed')
  // Both files have failed before the words are sent, so the words have a video to take along
  // later.
  await expect.poll(failed).toHaveLength(2)
  const words = textMessageOf('Clips, please')
  screen.sender.send(words)
  await expect.poll(() => screen.sender.isSending).toBe(false)

  isOffline = false
  screen.resend(words)
  await expect.poll(() => sent).toHaveLength(2)
  // The order matters: the video comes first, so that the conversation has it when the words ask
  // for clips. The words keep their clientMessageId, as the whole message is compared.
  expect(sent[0]!.parts).toEqual([
    { type: 'media', mediaIds: ['boat'], fileNames: { boat: 'boat.mp4' } },
  ])
  expect(sent[1]).toEqual(words)
  // The boat went through; notes.txt stays behind as failed and doesn't hold up the words.
  expect(failed()).toHaveLength(1)
})

test('a video that is added again to finish its upload is no new message', async () => {
  const sendMessage = vi.fn(async () => ({ kind: 'streamed' as const }))
  const createUploads = async () => [
    { alreadyUploaded: true, media: { mediaId: 'boat', playable: true } },
  ]
  const { screen, client } = await mountConversation({ sendMessage }, {
    createUploads,
  } as unknown as MediaContext)
  // The conversation already lists this video as waiting for its upload, under the mediaId that
  // createUploads returns.
  updateConversation(client, 'c', (thread) => ({
    ...thread,
    media: { boat: { mediaId: 'boat', status: 'PENDING_UPLOAD' } as MediaRecord },
  }))
  screen.uploads.attach([new File(['boat'], 'boat.mp4')])
  // The batch is settled as posted even though no message was sent for it.
  await expect.poll(() => screen.uploads.batches.map(({ status }) => status)).toEqual(['posted'])
  expect(sendMessage).not.toHaveBeenCalled()
})

test('an imported video that does not reach its chat waits on Home until it is sent again, and the words about it go back', async () => {
  const lost = new ApiError({ status: 0, code: 'network' })
  // Three refusals use up the first attempt and both retries of usePostMediaMessage, so the
  // failure reaches the user. The fourth call succeeds.
  const sendMessage = vi
    .fn(async () => ({ kind: 'streamed' as const }))
    .mockRejectedValueOnce(lost)
    .mockRejectedValueOnce(lost)
    .mockRejectedValueOnce(lost)
  const { screen } = await mountConversation({ sendMessage })
  const video = { mediaId: 'stream', name: 'Stream' }
  const { importedVideos, texts } = screen.shared
  // Words held for this conversation, which must return to its composer when the video fails to
  // arrive.
  screen.shared.holdText('c', 'Cut this video short')
  screen.handOver('c', [video], { shouldReply: false })
  await expect.element(page.getByText("Your video wasn't added to the chat")).toBeVisible()
  expect(importedVideos.of(HOME_COMPOSER)).toEqual([video])
  expect(texts.of('c')).toBe('Cut this video short')
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect.poll(() => importedVideos.all().size).toBe(0)
  // Three failed attempts and the one behind "Try again" make four.
  expect(sendMessage).toHaveBeenCalledTimes(4)
})

test('a resource is added despite a lost answer, leaves at once, and returns when its removal is refused', async () => {
  // Left open, so that the resource can be seen to disappear before the server has answered.
  const removal = Promise.withResolvers<void>()
  const addResource = vi
    .fn(async () => ({ mediaId: 'logo', note: 'Top left' }))
    .mockRejectedValueOnce(new ApiError({ status: 0, code: 'network' }))
  const { screen } = await mountConversation({ addResource, removeResource: () => removal.promise })
  const logo = { conversationId: 'c', mediaId: 'logo' }

  // The conversation starts with this resource and no note. The retried addition replaces that
  // entry, so the list still has one.
  await screen.resources.add.mutateAsync({ ...logo, note: 'Top left' })
  await expect.poll(() => screen.thread?.resources).toEqual([{ mediaId: 'logo', note: 'Top left' }])
  screen.resources.remove.mutate(logo)
  await expect.poll(() => screen.thread?.resources).toEqual([])
  removal.reject(new ApiError({ status: 500, code: 'x' }))
  // Only the length is compared: the refetch brings back the default resource, whose note is null
  // and not "Top left".
  await expect.poll(() => screen.thread?.resources).toHaveLength(1)
})

test('a run that replaces a refused one shows its end even when that came before the answer', async () => {
  const cache = new QueryClient()
  // The answer about the new run says QUEUED, while the server by now says FAILED.
  recordRunReplacement(cache, 'refused', { runId: 'new', status: 'QUEUED' } as AgentRun)
  // With an infinite staleTime, cached data is fetched again on subscribing only if it was
  // invalidated. Seeing FAILED therefore proves that the QUEUED of the answer does not stay as the
  // last word.
  const card = new QueryObserver(cache, {
    queryKey: assistantQueryKeys.run('new'),
    queryFn: () => ({ status: 'FAILED' }),
    staleTime: Infinity,
  })
  onTestFinished(card.subscribe(() => {}))
  await expect.poll(() => card.getCurrentResult().data?.status).toBe('FAILED')
})
