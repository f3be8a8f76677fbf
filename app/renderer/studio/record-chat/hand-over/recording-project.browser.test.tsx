import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { AssistantUploadsProvider, UnsentMessages } from '../../../features/conversations/index.ts'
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

function mountHosted(domain: Partial<Domain>, desktopApp: DesktopApp = WEB_PAGE_APP) {
  mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala' } as User}
    >
      <DesktopAppContext value={desktopApp}>
        <AssistantUploadsProvider>
          <UnsentMessages />
          <Hosted />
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
  const never = () => new Promise(() => {})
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
  const unsentAtHome = async () => {
    const records = await openIndexedRecords('kavrix-unsent-messages', 'by-user')('readonly')
    return (await resultOf<{ home?: object } | undefined>(records.get('koala')))?.home
  }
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
