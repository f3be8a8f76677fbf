import { useEffect, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  HOME_COMPOSER,
  type SharedAttachments,
  useSharedAttachments,
} from '../../features/attachments/index.ts'
import { AssistantUploadsProvider } from '../../features/conversations/index.ts'
import {
  ApiError,
  createDomain,
  type Domain,
  type Session,
  SocialImportError,
  type User,
} from '../../foundation/api/index.ts'
import {
  type DesktopApp,
  DesktopAppContext,
  WEB_PAGE_APP,
} from '../../foundation/desktop-app/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { HomeComposer, useDesktopComposer } from './index.ts'

const box = page.getByRole('textbox', { name: 'What you want to do with your video' })

function mountComposer(contexts: object, desktopApp = WEB_PAGE_APP) {
  const seen = {} as { shared: SharedAttachments; leave: () => void }
  function Composer() {
    const shared = useSharedAttachments()!
    useEffect(() => void Object.assign(seen, { shared }))
    return (
      <HomeComposer
        composer={useDesktopComposer(shared)}
        creatorType={undefined}
        onRecord={() => {}}
      />
    )
  }
  function Screen() {
    const [isLeft, setLeft] = useState(false)
    useEffect(() => void Object.assign(seen, { leave: () => setLeft(true) }), [])
    return !isLeft && <Composer />
  }
  const { router } = mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala', socialNetworks: {} } as User}
    >
      <DesktopAppContext value={desktopApp}>
        <AssistantUploadsProvider>
          <Screen />
        </AssistantUploadsProvider>
      </DesktopAppContext>
    </SessionProvider>,
    { ...createDomain(), ...contexts } as Domain,
  )
  return { router, seen }
}

test('words written on while the chat is being made go on there, and leave the home composer', async () => {
  const created = Promise.withResolvers<object>()
  const create = vi.fn(() => created.promise)
  const { router, seen } = mountComposer({ getAssistantContext: () => ({ create }) })
  await box.fill('Three clips')
  await userEvent.keyboard('{Enter}{Enter}')
  await userEvent.keyboard(', short ones')
  await expect.element(box).toHaveValue('Three clips, short ones')
  const send = page.getByRole('button', { name: 'Send' })
  await expect.element(send).toHaveAttribute('aria-busy', 'true')
  created.resolve({ conversationId: 'c', activeRunId: null })
  await expect.poll(() => router.state.location.pathname).toBe('/assistant/c')
  const { texts } = seen.shared
  expect([texts.of(HOME_COMPOSER), texts.of('c')]).toEqual(['', ', short ones'])
  await expect.element(box).toHaveValue('Three clips, short ones')
  expect(create).toHaveBeenCalledOnce()
})

test('a film that is dropped before the page of the new chat is there waits in that chat', async () => {
  const media = { mark: () => new Promise(() => {}) }
  const desktopApp = { isDesktopApp: true, media } as unknown as DesktopApp
  const create = async () => ({ conversationId: 'c', activeRunId: null })
  const { router, seen } = mountComposer({ getAssistantContext: () => ({ create }) }, desktopApp)
  await box.fill('Hello')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => router.state.location.pathname).toBe('/assistant/c')
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File([], 'late.mp4', { type: 'video/mp4' }))
  document.body.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
  await expect.poll(() => seen.shared.stagedOf('c')).toMatchObject([{ title: 'late.mp4' }])
})

test('a pasted link that the service did not get stands there until it is asked for again', async () => {
  const started = { importId: 'i', mediaId: 'stream', status: 'IMPORTED' }
  const importFromUrl = vi
    .fn(async (_url: string) => started)
    .mockRejectedValueOnce(new SocialImportError(new ApiError({ status: 0, code: 'network' })))
  const desktopApp = { isDesktopApp: true } as DesktopApp
  const { seen } = mountComposer({ getSocialsContext: () => ({ importFromUrl }) }, desktopApp)
  await box.fill('Mix https://www.twitch.tv/videos/2400000011')
  const chip = page.getByRole('group', { name: 'Twitch video' })
  await expect.element(chip.getByRole('alert')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Send' })).toBeDisabled()
  await chip.getByRole('button', { name: 'Try again' }).click()
  await expect.element(chip).not.toBeInTheDocument()
  const { importedVideos, importingLinks } = seen.shared
  expect(importedVideos.of(HOME_COMPOSER)).toEqual([{ mediaId: 'stream', name: null }])
  expect(importingLinks.of(HOME_COMPOSER)).toEqual([])
  expect(importFromUrl.mock.calls.map(([url]) => url)).toEqual(
    Array(2).fill('https://www.twitch.tv/videos/2400000011'),
  )
})

test('a link that is refused after its screen has gone is still told of', async () => {
  const refused = Promise.withResolvers<object>()
  const desktopApp = { isDesktopApp: true } as DesktopApp
  const { seen } = mountComposer(
    { getSocialsContext: () => ({ importFromUrl: () => refused.promise }) },
    desktopApp,
  )
  await box.fill('Mix https://www.twitch.tv/videos/2400000011')
  await expect.element(page.getByRole('group', { name: 'Twitch video' })).toBeVisible()
  seen.leave()
  await expect.element(box).not.toBeInTheDocument()
  refused.reject(new SocialImportError(new ApiError({ status: 422, code: 'TOO_LONG' })))
  await expect.element(page.getByText('This video is too long to import')).toBeVisible()
})

test('the offer to edit a video that is too short for clips goes with the composer it writes into', async () => {
  const video = await fetch(await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 }))
  const { seen } = mountComposer({})
  await box.fill('Make clips from my video')
  const picked = new DataTransfer()
  picked.items.add(new File([await video.blob()], 'talk.mp4', { type: 'video/mp4' }))
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!
  input.files = picked.files
  input.dispatchEvent(new Event('change', { bubbles: true }))
  const offer = page.getByRole('button', { name: 'Edit the video' })
  await expect.element(offer).toBeVisible()
  seen.leave()
  await expect.element(offer).not.toBeInTheDocument()
})
