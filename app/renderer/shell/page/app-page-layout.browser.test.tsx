import { useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Session, User } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { SidebarProvider } from '../sidebar-state/index.ts'
import { createHeldLibrary } from '../testing/held-library.ts'
import { mountInFrame } from '../testing/mount-in-frame.tsx'
import { AppPageLayout } from './app-page-layout.tsx'
import { WorkspaceShell } from './workspace-shell.tsx'

const session = { accessToken: 'token' } as Session
const user = { id: 'koala', username: 'Koala', email: 'koala@kavrix.test' } as User

function Pages() {
  const { pathname } = useLocation()
  return (
    <AppPageLayout key={pathname}>
      <h1>{pathname}</h1>
    </AppPageLayout>
  )
}

test('the sidebar and the focus in it stay as one page follows another', async () => {
  await page.viewport(1200, 800)
  mountInFrame(
    <SessionProvider initialSession={session} initialUser={user}>
      <SidebarProvider>
        <WorkspaceShell>
          <Pages />
        </WorkspaceShell>
      </SidebarProvider>
    </SessionProvider>,
    createHeldLibrary({ '': ['Trip'] }).domain,
  )
  const trip = page.getByRole('link', { name: 'Trip' })
  await expect.element(trip).toBeVisible()
  ;(trip.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('heading', { name: /collection\/Trip/ })).toBeVisible()
  await expect.element(trip).toHaveFocus()

  await page.viewport(800, 800)
  await expect.element(page.getByRole('complementary')).not.toBeInTheDocument()
})
