import { toast } from 'sonner'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain, Session, SocialConnection, User } from '../../foundation/api/index.ts'
import { type DesktopApp, DesktopAppContext } from '../../foundation/desktop-app/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ExportJobsProvider } from '../jobs/index.ts'
import { ExportDialog } from './export-dialog.tsx'

const CLIP = {
  id: 'clip',
  name: 'Walk',
  width: 1080,
  height: 1920,
  durationSeconds: 20,
  posterUrl: null,
  exportedProject: null,
}
const IMPORT_ONLY = { status: 'ACTIVE', canPublish: false, name: 'koala' } as SocialConnection

afterEach(() => void toast.dismiss())

/** In the desktop application, where the browser connects the accounts. */
function openChoice(found: User['socialNetworks']) {
  const desktopApp = {
    isDesktopApp: true,
    openWebPage: async () => {},
    googleAuthorization: { isAvailable: () => false },
  } as unknown as DesktopApp
  const domain = {
    config: { INSTAGRAM_CLIENT_ID: 'client' },
    getUserContext: () => ({ fetchMe: async () => ({ socialNetworks: found }) }),
    getPostSuggestionsContext: () => ({ suggest: async () => ({ status: 'NO_SPEECH' }) }),
    getSocialsContext: () => ({ isInstagramSwitchedOn: async () => true }),
  } as unknown as Domain
  const user = { id: 'u', socialNetworks: {} } as User
  mountScreen(
    <DesktopAppContext value={desktopApp}>
      <SessionProvider initialSession={{ accessToken: 'a' } as Session} initialUser={user}>
        <ExportJobsProvider>
          <ExportDialog project={CLIP} revision={1} intent="publish" open onOpenChange={() => {}} />
        </ExportJobsProvider>
      </SessionProvider>
    </DesktopAppContext>,
    domain,
  )
}

test('an account connected without the permission to publish says so', async () => {
  openChoice({ youtube: IMPORT_ONLY } as User['socialNetworks'])
  await page.getByRole('button', { name: /YouTube/ }).click()
  await expect.element(page.getByText('Waiting for your YouTube account…')).toBeVisible()
  window.dispatchEvent(new Event('focus'))
  await expect.element(page.getByText('Reconnect YouTube and allow uploads.')).toBeVisible()
})

test('who comes back without an Instagram account reads what it needs, and can begin again', async () => {
  openChoice({} as User['socialNetworks'])
  const connecting = page.getByText('Finish connecting in the Instagram window…').first()
  await page.getByRole('button', { name: /\(Reel\)/ }).click()
  await expect.element(connecting).toBeVisible()
  window.dispatchEvent(new Event('focus'))
  await expect.element(page.getByText('Instagram needs a professional account')).toBeVisible()
  await expect.element(connecting).not.toBeInTheDocument()
  await page.getByRole('button', { name: /\(Reel\)/ }).click()
  await expect.element(connecting).toBeVisible()
})
