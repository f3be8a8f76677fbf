import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { AssistantUploadsProvider } from '../../../features/conversations/index.ts'
import {
  createDomain,
  type Domain,
  type Session,
  type User,
} from '../../../foundation/api/index.ts'
import { SessionProvider } from '../../../foundation/session/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { useRecordingProject } from './use-recording-project.ts'

function Hosted() {
  const { createFromChannelVideo, isSaving, hasFailed } = useRecordingProject(undefined)
  return (
    <>
      <button onClick={() => createFromChannelVideo({ id: 'v', title: 'Stream' })}>Pick</button>
      <output>{`${isSaving ? 'saving' : 'free'}, ${hasFailed ? 'failed' : 'fine'}`}</output>
    </>
  )
}

test('a channel video that cannot be imported gives the studio back, and can be picked again', async () => {
  const imports = [Promise.withResolvers<never>(), Promise.withResolvers<never>()]
  const answers = imports.map(({ promise }) => promise)
  const socials = { importVideo: () => answers.shift() }
  const domain = { ...createDomain(), getSocialsContext: () => socials } as unknown as Domain
  mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala' } as User}
    >
      <AssistantUploadsProvider>
        <Hosted />
      </AssistantUploadsProvider>
    </SessionProvider>,
    domain,
  )
  const shown = page.getByRole('status').filter({ hasText: /fine|failed/ })
  const pick = page.getByRole('button', { name: 'Pick' })
  for (const { reject } of imports) {
    await pick.click()
    await expect.element(shown).toHaveTextContent('saving, fine')
    reject(new Error('Offline'))
    await expect.element(shown).toHaveTextContent('free, failed')
  }
})
