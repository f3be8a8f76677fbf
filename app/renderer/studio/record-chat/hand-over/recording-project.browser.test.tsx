import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { AssistantUploadsProvider, UnsentMessages } from '../../../features/conversations/index.ts'
import { createUnsentWriter } from '../../../features/conversations/unsent/unsent-record.ts'
import {
  createDomain,
  type Domain,
  type Session,
  type User,
} from '../../../foundation/api/index.ts'
import {
  type DesktopApp,
  DesktopAppContext,
  WEB_PAGE_APP,
} from '../../../foundation/desktop-app/index.ts'
import { openIndexedRecords, resultOf } from '../../../foundation/indexed-records/index.ts'
import { SessionProvider } from '../../../foundation/session/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import type { FinishedRecording } from '../../capture/index.ts'
import { useRecordingProject } from './use-recording-project.ts'

const takeOf = (mimeType: string) => ({
  url: '',
  durationMs: 1000,
  mimeType,
  blob: new Blob([mimeType]),
})

const RECORDING = {
  segments: ['video/mp4', 'video/webm', 'video/webm'].map(takeOf),
} as unknown as FinishedRecording

function Hosted() {
  const { create, createFromChannelVideo, isSaving, hasFailed } = useRecordingProject(undefined)
  return (
    <>
      <button onClick={() => create(RECORDING, null)}>Finish</button>
      <button onClick={() => createFromChannelVideo({ id: 'v', title: 'Stream' })}>Pick</button>
      <output>{`${isSaving ? 'saving' : 'free'}, ${hasFailed ? 'failed' : 'fine'}`}</output>
    </>
  )
}

function Leavable() {
  const [isHere, setHere] = useState(true)
  return (
    <>
      {isHere && <Hosted />}
      <button onClick={() => setHere(false)}>Leave</button>
    </>
  )
}

function mountHosted(domain: Partial<Domain>, desktopApp: DesktopApp = WEB_PAGE_APP) {
  return mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala' } as User}
    >
      <DesktopAppContext value={desktopApp}>
        <AssistantUploadsProvider>
          <UnsentMessages />
          <Leavable />
        </AssistantUploadsProvider>
      </DesktopAppContext>
    </SessionProvider>,
    { ...createDomain(), ...domain },
  )
}

test('a channel video that cannot be imported gives the studio back, and can be picked again', async () => {
  const imports = [Promise.withResolvers<never>(), Promise.withResolvers<never>()]
  const answers = imports.map(({ promise }) => promise)
  const socials = { importVideo: () => answers.shift() }
  mountHosted({ getSocialsContext: () => socials } as unknown as Domain)
  const shown = page.getByRole('status').filter({ hasText: /fine|failed/ })
  const pick = page.getByRole('button', { name: 'Pick' })
  for (const { reject } of imports) {
    await pick.click()
    await expect.element(shown).toHaveTextContent('saving, fine')
    reject(new Error('Offline'))
    await expect.element(shown).toHaveTextContent('free, failed')
  }
})

const never = () => new Promise<never>(() => {})

const unsentAtHome = async () => {
  const records = await openIndexedRecords('kavrix-unsent-messages', 'by-user')('readonly')
  return (await resultOf<{ home?: object } | undefined>(records.get('koala')))?.home
}

beforeEach(() => createUnsentWriter()('koala', {}))

test('takes are on disk before they go anywhere, and lead back while their chat is not there yet', async () => {
  const saved: string[] = []
  const media = {
    mark: async () => [''],
    async saveRecording({ name }: File) {
      if (name === 'take-2.webm') throw new Error('The disk is full')
      saved.push(name)
      return { hash: name }
    },
  }
  const create = vi.fn(never)
  const savedBeforeSending: string[][] = []
  const createUploads = () => {
    savedBeforeSending.push([...saved])
    return never()
  }
  mountHosted(
    {
      getAssistantContext: () => ({ create }),
      getMediaContext: () => ({ createUploads }),
    } as unknown as Domain,
    { isDesktopApp: true, media } as unknown as DesktopApp,
  )
  await page.getByRole('button', { name: 'Finish' }).click()
  await expect.poll(unsentAtHome).toMatchObject({
    text: 'Edit my recording into a finished video and remove the bad takes.',
    attachments: [
      { title: 'take-3.webm', hash: 'take-3.webm' },
      { title: 'take-1.mp4', hash: 'take-1.mp4' },
    ],
  })
  await expect.poll(() => savedBeforeSending).toEqual([['take-1.mp4', 'take-3.webm']])
  expect(create).toHaveBeenCalledOnce()
})

/** Over a disk and a service that answer when they are told to. */
function mountSlowly() {
  const writing = Promise.withResolvers<void>()
  const saveRecording = vi.fn(async ({ name }: File) => {
    await writing.promise
    return { hash: name }
  })
  const creation = Promise.withResolvers<{ conversationId: string }>()
  const create = vi.fn(() => creation.promise)
  const media = { mark: async () => [''], locate: async () => null, saveRecording }
  const { router } = mountHosted(
    {
      getAssistantContext: () => ({ create }),
      getMediaContext: () => ({ createUploads: never }),
    } as unknown as Domain,
    { isDesktopApp: true, media } as unknown as DesktopApp,
  )
  return { writing, saveRecording, creation, create, router }
}

const press = (name: string) => page.getByRole('button', { name }).click()

test('takes that were left while they were being written go nowhere', async () => {
  const { writing, saveRecording, create } = mountSlowly()
  await press('Finish')
  await press('Leave')
  writing.resolve()
  await expect.poll(() => saveRecording.mock.calls).toHaveLength(RECORDING.segments.length)
  await new Promise((resolve) => setTimeout(resolve))
  expect(create).not.toHaveBeenCalled()
})

test('a chat that is ready when the studio has gone opens only when asked', async () => {
  const { writing, creation, create, router } = mountSlowly()
  writing.resolve()
  await press('Finish')
  await expect.poll(() => create.mock.calls).toHaveLength(1)
  await press('Leave')
  creation.resolve({ conversationId: 'new' })
  const open = page.getByRole('button', { name: 'Open the chat' })
  await expect.element(open).toBeVisible()
  expect(router.state.location.pathname).toBe('/')
  await open.click()
  await expect.poll(() => router.state.location.pathname).toBe('/assistant/new')
})

test('a chat that could not be made leaves nothing to ask about, though its takes were not written', async () => {
  const create = vi.fn(async () => Promise.reject(new Error('Offline')))
  mountHosted({
    getAssistantContext: () => ({ create }),
    getMediaContext: () => ({ createUploads: never }),
  } as unknown as Domain)
  const asksBeforeClosing = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }))
  await press('Finish')
  await expect.poll(() => create.mock.calls).toHaveLength(1)
  await expect.poll(asksBeforeClosing).toBe(false)
})

test('a chat that could not be made gives its takes to the home composer when the studio has gone', async () => {
  const { writing, creation, create } = mountSlowly()
  writing.resolve()
  await press('Finish')
  await expect.poll(() => create.mock.calls).toHaveLength(1)
  await press('Leave')
  creation.reject(new Error('Offline'))
  await expect.element(page.getByText("Your videos weren't added to the chat")).toBeVisible()
  await expect.poll(unsentAtHome).toMatchObject({
    text: 'Edit my recording into a finished video and remove the bad takes.',
    wasSent: false,
    attachments: [{ hash: 'take-3.webm' }, { hash: 'take-2.webm' }, { hash: 'take-1.mp4' }],
  })
})
