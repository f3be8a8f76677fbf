import { type ReactNode, useState } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { showToast } from '../../design-system/index.ts'
import { type ChatProject, updateConversation } from '../../features/conversations/index.ts'
import {
  createUnsentWriter,
  readUnsent,
} from '../../features/conversations/unsent/unsent-record.ts'
import { openPendingUploadStore } from '../../features/uploads/queue/pending-upload-store.ts'
import { ApiError, AssistantError, type Conversation } from '../../foundation/api/index.ts'
import type { DesktopApp } from '../../foundation/desktop-app/index.ts'
import { mountConversation } from '../testing/mount-conversation.tsx'
import { ConversationPage } from './conversation-page.tsx'
import { ProjectChat } from './project-chat.tsx'

/** The pointer may still rest where the sidebar was; until then its button shows no peek. */
const QUIET_AFTER_FOLDING_MS = 600

// The folded sidebar itself lies beside the page.
const shownPage = page.getByRole('main')
const peek = shownPage.getByRole('complementary')
const expandButton = shownPage.getByRole('button', { name: 'Expand sidebar' })

beforeEach(async () => {
  localStorage.clear()
  await createUnsentWriter()('koala', {})
  await page.viewport(1200, 800)
})

test.each([
  ['conversation', '', 'Trip'],
  ['record chat', '?record=true', 'New recording'],
])('a folded sidebar looks in on the %s and leads on from there', async (_, search, title) => {
  const { router } = mountConversation(<ConversationPage />, { search })
  const heading = page.getByRole('heading', { level: 1, name: title })
  await expect.element(heading).toBeVisible()
  ;(document.activeElement as HTMLElement | null)?.blur()
  await userEvent.keyboard('[[')
  await expect.element(expandButton).toBeVisible()
  const foldedAt = performance.now()
  await expect.poll(() => performance.now() - foldedAt).toBeGreaterThan(QUIET_AFTER_FOLDING_MS)

  await expandButton.hover()
  await expect.element(peek).toBeVisible()
  await heading.hover()
  await expect.element(peek).not.toBeInTheDocument()

  await expandButton.hover()
  await peek.getByRole('link', { name: 'Boat' }).click()
  await expect.poll(() => router.state.location.pathname).toBe('/collection/Boat')
})

test('the recorder leads back to its chat, which nothing leaves for good without a question', async () => {
  const parts = [{ type: 'text' as const, text: 'Hello' }]
  const messages = [{ messageId: 'q', seq: 1, role: 'USER' as const, parts }]
  const fields = { messages } as Partial<Conversation>
  const { router } = mountConversation(<ConversationPage />, { search: '?record=true', fields })
  const back = page.getByRole('button', { name: 'Back to the chat' })
  await expect.element(back).toBeVisible()
  await page.getByRole('link', { name: 'Boat' }).click()
  await page
    .getByRole('dialog', { name: 'Leave this chat?' })
    .getByRole('button', { name: 'Stay in the chat' })
    .click()
  await back.click()
  await expect.element(page.getByText('Hello')).toBeVisible()
  expect(router.state.location.pathname).toBe('/assistant/c')
})

test('a recording waits on Home until an edit holds it, and a chat that was given up is forgotten', async () => {
  const parts = [{ type: 'media' as const, mediaIds: ['t'] }]
  const messages = [{ messageId: 'q', seq: 1, role: 'USER' as const, parts }]
  const recorded = { fileName: 'take-1.webm', contentType: 'video/webm;codecs=vp9,opus' }
  const own = { fileName: 'take-2.mp4', contentType: 'video/mp4' }
  const media = {
    t: { mediaId: 't', status: 'READY', ...recorded },
    f: { mediaId: 'f', status: 'READY', ...own },
  }
  function Leavable() {
    const [isHere, setHere] = useState(true)
    return (
      <>
        {isHere && <ConversationPage />}
        <button onClick={() => setHere(!isHere)}>{isHere ? 'Leave' : 'Return'}</button>
      </>
    )
  }
  const { client } = mountConversation(<Leavable />, {
    fields: { messages, media } as unknown as Partial<Conversation>,
  })
  const atHome = async () => (await readUnsent('koala')).home?.imported
  await expect.poll(atHome).toEqual([{ mediaId: 't', name: 'take-1.webm' }])
  await page.getByRole('textbox', { name: 'Chat' }).fill('Shorter')
  await page.getByRole('link', { name: 'Boat' }).click()
  await expect.element(page.getByText(/you'll find it on Home/)).toBeVisible()
  await page.getByRole('button', { name: 'Stay in the chat' }).click()

  await page.getByRole('button', { name: 'Leave', exact: true }).click()
  await expect
    .poll(async () => (await readUnsent('koala')).c)
    .toMatchObject({ text: 'Shorter', isGivenUp: true })
  await page.getByRole('button', { name: 'Return' }).click()
  await expect.poll(async () => (await readUnsent('koala')).c?.isGivenUp).toBeUndefined()
  updateConversation(client, 'c', (thread) => ({ ...thread, activeRunId: 'run' }))
  await expect.poll(atHome).toBeUndefined()
})

test('words that did not go out outlast the next message, and a reload', async () => {
  const sent: string[] = []
  mountConversation(<ConversationPage />, {
    async sendMessage(_id, { parts }) {
      sent.push(...parts.map((part) => (part.type === 'text' ? part.text : '')))
      if (sent.length === 1) throw new ApiError({ status: 0, code: 'network' })
      return new Promise(() => {})
    },
  })
  const box = page.getByRole('textbox', { name: 'Chat' })
  await box.fill('Cut the first minute')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  await expect.element(box).toHaveValue('')
  await expect
    .poll(async () => (await readUnsent('koala')).c?.outgoing?.parts)
    .toEqual([{ type: 'text', text: 'Cut the first minute' }])

  await box.fill('Are you there?')
  await userEvent.keyboard('{Enter}')
  await expect.element(box).toHaveValue('Cut the first minute')
  expect(sent).toEqual(['Cut the first minute', 'Are you there?'])

  await box.fill('Cut the first two minutes')
  await expect
    .poll(async () => (await readUnsent('koala')).c?.text)
    .toBe('Cut the first two minutes')
  const reloaded = mountConversation(<ConversationPage />).container
  await expect
    .poll(() => reloaded.querySelector('textarea')?.value)
    .toBe('Cut the first two minutes')
  await expect.poll(() => reloaded.textContent).toContain('Are you there?')
})

test('a video that words link to comes before them, or they come back; an example goes with them', async () => {
  const sent: unknown[] = []
  const download = vi.fn((_request: { url: string }) => new Promise(() => {}))
  const youtube = { download, onProgress: () => () => {}, cancel: async () => {} }
  const imported = Promise.withResolvers<{ mediaId: string }>()
  mountConversation(<ConversationPage />, {
    desktopApp: { isDesktopApp: true, youtube } as unknown as DesktopApp,
    socials: { importFromUrl: () => imported.promise as Promise<never> },
    async sendMessage(_id, { parts, clientMessageId: messageId }) {
      sent.push(...parts.map((part) => (part.type === 'text' ? part.text : part.type)))
      const message = { messageId, clientMessageId: messageId, seq: 1, role: 'USER', parts }
      return { kind: 'saved', message } as never
    },
  })
  const box = page.getByRole('textbox', { name: 'Chat' })
  const write = async (text: string) => {
    await box.fill(text)
    await userEvent.keyboard('{Enter}')
  }
  await write('3 clips from https://youtu.be/abcDEF123_-')
  await expect.poll(() => download).toHaveBeenCalledOnce()
  await expect.element(box).toHaveValue('')
  await page.getByRole('button', { name: 'Remove the video' }).click()
  await expect.element(box).toHaveValue('3 clips from this video')

  await write('Cut https://www.twitch.tv/videos/1 short')
  await expect.element(box).toHaveValue('')
  imported.resolve({ mediaId: 'stream' })
  await expect.poll(() => sent).toEqual(['media', 'Cut this video short'])

  const example = 'Make it like https://youtu.be/abcDEF123_-'
  await write(example)
  await expect.poll(() => sent.at(-1)).toBe(example)
  expect(download).toHaveBeenCalledOnce()
})

test('a lasting toast leaves the button that sends free in a small window', async () => {
  await page.viewport(1024, 680)
  mountConversation(<ConversationPage />)
  const button = page.getByRole('button', { name: 'Send' })
  await expect.element(button).toBeVisible()
  showToast({ title: 'Your message wasn’t sent', action: { label: 'Open', onClick() {} } })
  const toast = page.getByRole('listitem').filter({ hasText: 'wasn’t sent' })
  await expect.element(toast).toBeVisible()
  await expect
    .poll(() => {
      const { bottom } = toast.element().getBoundingClientRect()
      return button.element().getBoundingClientRect().top - bottom
    })
    .toBeGreaterThan(0)
})

function Workspace({ chat }: { chat: ReactNode }) {
  const [layout, setLayout] = useState('wide')
  return (
    <>
      {layout !== 'none' && <div key={layout}>{chat}</div>}
      {['wide', 'narrow', 'none'].map((next) => (
        <button key={next} onClick={() => setLayout(next)}>
          {`Show ${next}`}
        </button>
      ))}
    </>
  )
}
const show = (layout: string) => page.getByRole('button', { name: `Show ${layout}` }).click()

test('a linked video comes into its chat, even if that is left while the project is saved', async () => {
  const saving = Promise.withResolvers<ChatProject>()
  const project: ChatProject = { projectId: 'p', kind: 'clip', title: 'Trip', revision: 1 }
  const download = vi.fn(() => new Promise(() => {}))
  const youtube = { download, onProgress: () => () => {}, cancel: async () => {} }
  const desktopApp = { isDesktopApp: true, youtube } as unknown as DesktopApp
  const chat = (
    <ProjectChat conversationId="c" project={project} beforeSending={() => saving.promise} />
  )
  mountConversation(<Workspace chat={chat} />, { desktopApp })
  await page.getByRole('textbox', { name: 'Chat' }).fill('Cut https://youtu.be/abcDEF123_-')
  await userEvent.keyboard('{Enter}')
  await show('none')
  saving.resolve(project)
  await expect.poll(() => download).toHaveBeenCalledOnce()
  await show('wide')
  await expect.element(page.getByRole('button', { name: 'Remove the video' })).toBeVisible()
})

test('words that were refused stand once in their chat, wherever and whenever it is shown', async () => {
  const sendMessage = async () => {
    throw new AssistantError(new ApiError({ status: 422, code: 'InvalidMessage' }))
  }
  const chat = <ProjectChat conversationId="c" project={null} />
  mountConversation(<Workspace chat={chat} />, { sendMessage })
  const box = page.getByRole('textbox', { name: 'Chat' })
  await box.fill('With music')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toBeVisible()
  await expect.element(box).toHaveValue('With music')
  await show('narrow')
  await expect.element(box).toHaveValue('With music')
  await show('none')
  await expect.element(box).not.toBeInTheDocument()
  await show('wide')
  await expect.element(box).toHaveValue('With music')
})

/** A conversation that waits for the start of its brief, with the video in the given state. */
function threadWithBrief(status: string, level = 'basic'): Partial<Conversation> {
  const brief = {
    goal: 'CLIPS',
    request: 'Clips',
    format: { aspect: '9:16' },
    outputs: 1,
    language: 'en',
    platforms: [],
    media: ['boat'],
    tier: 'standard',
    level,
  }
  const message = {
    messageId: 'm',
    seq: 1,
    role: 'ASSISTANT',
    parts: [{ type: 'brief', brief }],
    createdAt: '',
  }
  return {
    messages: [message],
    media: { boat: { mediaId: 'boat', status } },
  } as unknown as Conversation
}

test('the keyboard goes on in the box when a start takes its button away', async () => {
  const { start } = mountConversation(<ConversationPage />, { fields: threadWithBrief('READY') })
  const button = page.getByRole('button', { name: 'Start', exact: true })
  await expect.element(button).toBeEnabled()
  ;(button.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(button).not.toBeInTheDocument()
  await expect.element(page.getByRole('textbox', { name: 'Chat' })).toHaveFocus()
  expect(start).toHaveBeenCalledOnce()
})

test('"Start" leads to the upload that was cut off, and never waits for it', async () => {
  const record = { sessionUri: '', size: 1, name: 'boat.mp4', lastModified: 0, handle: null }
  await openPendingUploadStore().save({
    ...record,
    contentHash: 'boat',
    mediaId: 'boat',
    createdAt: Date.now(),
  })
  const fields = threadWithBrief('PENDING_UPLOAD')
  const { start } = mountConversation(<ConversationPage />, { fields })
  await expect.element(page.getByText("Some videos didn't finish importing.")).toBeVisible()
  const opened = vi.spyOn(HTMLInputElement.prototype, 'click')
  onTestFinished(() => opened.mockRestore())
  await page.getByRole('button', { name: 'Start', exact: true }).click()
  await page.getByRole('listitem').getByRole('button', { name: 'Choose the files again' }).click()
  await expect.poll(() => opened).toHaveBeenCalledOnce()
  expect(start).not.toHaveBeenCalled()
})

test('a job whose logo is still on its way is not started without it', async () => {
  const { start } = mountConversation(<ConversationPage />, {
    fields: threadWithBrief('READY', 'advanced'),
    media: { createUploads: () => new Promise(() => {}) },
  })
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  await button('Next').click()
  await button(/^Yes, I have something/).click()
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['mark'], 'logo.png', { type: 'image/png' }))
  page
    .getByText('Drop your files here or click')
    .element()
    .dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  await button('Next').click()
  await button('No, thanks').click()
  await expect.element(page.getByText(/^Uploading your video…/)).toBeVisible()
  await button('Start').click()
  await expect.element(page.getByText('Wait for your video to finish uploading')).toBeVisible()
  expect(start).not.toHaveBeenCalled()
})

function dropVideo(target: Element): void {
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['waves'], 'boat.mp4', { type: 'video/mp4' }))
  target.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
}

test('a file that is dropped beside the chat joins the next message', async () => {
  mountConversation(<ConversationPage />)
  await expect.element(page.getByRole('textbox', { name: 'Chat' })).toHaveFocus()
  dropVideo(document.body)
  await expect.element(page.getByRole('button', { name: 'Remove boat.mp4' })).toBeVisible()
})

test('a file that is dropped during an edit is answered as the plus button answers', async () => {
  mountConversation(<ConversationPage />, { fields: { activeRunId: 'run' } })
  await expect.element(page.getByRole('button', { name: 'Cancel edit' })).toBeVisible()
  dropVideo(page.getByRole('textbox', { name: 'Chat' }).element())
  await expect
    .element(page.getByText("You can't add files right now", { exact: false }))
    .toBeVisible()
})
