/*
 * Mounts the workspace shell with its sidebar around pages that replace one another, and checks
 * that the sidebar outlives them. One kind of page uses `AppPageLayout`, the other builds its own
 * `main` with the expand button. The tests move by keyboard and click, then check where the focus
 * is and whether the sidebar is present or inert.
 */
import { useLocation } from 'react-router'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Session, User } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { SidebarProvider } from '../sidebar-state/index.ts'
import { SidebarExpandButton, SidebarPeekOverlay } from '../sidebar/index.ts'
import { createHeldLibrary } from '../testing/held-library.ts'
import { AppPageLayout } from './app-page-layout.tsx'
import { WorkspaceShell } from './workspace-shell.tsx'

const session = { accessToken: 'token' } as Session
const user = { id: 'koala', username: 'Koala', email: 'koala@kavrix.test' } as User

function Pages() {
  const { pathname } = useLocation()
  if (pathname.startsWith('/collection')) {
    return (
      <main>
        <SidebarPeekOverlay />
        <SidebarExpandButton />
        <h1>{pathname}</h1>
      </main>
    )
  }
  // Keyed by path, so a change of path mounts a new layout; what stays in place has to be held by
  // the shell outside it.
  return (
    <AppPageLayout key={pathname}>
      <h1>{pathname}</h1>
    </AppPageLayout>
  )
}

/**
 * Locators look the element up again whenever they are used, so they can be shared before anything
 * is mounted.
 */
const trip = page.getByRole('link', { name: 'Trip' })
const pageNamed = (name: RegExp) => page.getByRole('heading', { name })

beforeEach(async () => {
  // Clears what an earlier test may have stored, before the providers mount.
  localStorage.clear()
  await page.viewport(1200, 800)
  mountScreen(
    <SessionProvider initialSession={session} initialUser={user}>
      <SidebarProvider>
        <WorkspaceShell>
          <Pages />
        </WorkspaceShell>
      </SidebarProvider>
    </SessionProvider>,
    createHeldLibrary({ '': ['Trip'] }).domain,
  )
  await expect.element(trip).toBeVisible()
})

test('the sidebar and the focus in it stay as one page follows another', async () => {
  const projects = page.getByRole('link', { name: 'Projects' })
  for (const [link, heading] of [
    [projects, /projects/],
    [trip, /collection/],
  ] as const) {
    ;(link.element() as HTMLElement).focus()
    await userEvent.keyboard('{Enter}')
    await expect.element(pageNamed(heading)).toBeVisible()
    // Had the sidebar been mounted anew with the page, the focused link would have been replaced
    // and the focus lost.
    await expect.element(link).toHaveFocus()
  }
  // The same page, once narrow, has no sidebar in it.
  await page.viewport(800, 800)
  await expect.element(page.getByRole('complementary')).not.toBeInTheDocument()
})

test('a folded sidebar is out of reach until its button brings it back, and the focus follows', async () => {
  // A folded sidebar stays in the document, so the test reads `inert` and not its presence.
  const isInert = () => document.querySelector('aside')?.inert
  await trip.click()
  await expect.element(pageNamed(/collection/)).toBeVisible()
  // In this keyboard syntax a doubled bracket stands for one literal `[`, which is the shortcut
  // pressed here.
  await userEvent.keyboard('[[')
  await expect.poll(isInert).toBe(true)
  await page.getByRole('button', { name: 'Expand sidebar' }).last().click()
  await expect.poll(isInert).toBe(false)
  await expect.element(page.getByRole('button', { name: 'Collapse sidebar' })).toHaveFocus()
  // Enter goes to the collapse button that has just received the focus, which folds the sidebar
  // again.
  await userEvent.keyboard('{Enter}')
  await expect.poll(isInert).toBe(true)
  await expect
    .element(page.getByRole('main').getByRole('button', { name: 'Expand sidebar' }))
    .toHaveFocus()
})
