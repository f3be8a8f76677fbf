import { useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  HOME_COMPOSER,
  type SharedAttachments,
  useSharedAttachments,
} from '../../features/attachments/index.ts'
import { AssistantUploadsProvider } from '../../features/conversations/index.ts'
import { createDomain, type Domain, type Session, type User } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { HomeComposer, useDesktopComposer } from './index.ts'

test('words written on while the chat is being made go on there, and leave the home composer', async () => {
  const created = Promise.withResolvers<object>()
  const create = vi.fn(() => created.promise)
  const domain = { ...createDomain(), getAssistantContext: () => ({ create }) }
  const seen = {} as { shared: SharedAttachments }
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
  const { router } = mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala', socialNetworks: {} } as User}
    >
      <AssistantUploadsProvider>
        <Composer />
      </AssistantUploadsProvider>
    </SessionProvider>,
    domain as unknown as Domain,
  )
  const box = page.getByRole('textbox', { name: 'What you want to do with your video' })
  await box.fill('Three clips')
  await userEvent.keyboard('{Enter}{Enter}')
  await userEvent.keyboard(', short ones')
  await expect.element(box).toHaveValue('Three clips, short ones')
  created.resolve({ conversationId: 'c', activeRunId: null })
  await expect.poll(() => router.state.location.pathname).toBe('/assistant/c')
  const { texts } = seen.shared
  expect([texts.of(HOME_COMPOSER), texts.of('c')]).toEqual(['', ', short ones'])
  await expect.element(box).toHaveValue('Three clips, short ones')
  expect(create).toHaveBeenCalledOnce()
})
