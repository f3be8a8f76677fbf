/*
 * Drives the log-out hooks through a small signed-in component whose two possible losses are
 * chosen by the test. `show` mounts it with a session and a mocked `remove`, so a test can tell
 * whether the session was really ended. The tests then click through the question, or past it when
 * nothing is registered, and look for the signed-out text. Toasts are checked separately because
 * logging out also clears the closable ones.
 */
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { dismissToast, showToast } from '../design-system/index.ts'
import { createDomain, type Domain, type Session, type User } from '../foundation/api/index.ts'
import { SessionProvider, useSession } from '../foundation/session/index.ts'
import { mountScreen } from '../testing/mount-screen.tsx'
import { type LogOutLoss, useLogOut, useLogOutLoss } from './log-out.tsx'

const CHAT = {
  title: 'Leave this chat?',
  description: 'It is not saved.',
  leaveLabel: 'Leave',
  stayLabel: 'Stay here',
}
const POST = {
  title: 'Log out now?',
  description: 'A post is being prepared.',
  leaveLabel: 'Log out anyway',
  stayLabel: 'Stay',
}

/**
 * Names are matched exactly because some labels contain others: `Log out` is also part of `Log out
 * anyway`.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })

function Account({ chat, post }: { chat: LogOutLoss | false; post: LogOutLoss | false }) {
  const { isAuthenticated } = useSession()
  const { logOut, logOutQuestion } = useLogOut()
  const [isPosting, setPosting] = useState(true)
  // Registered before the page's loss on purpose of order: the question still takes its title from
  // `page`, since the hook sorts by source and not by registration.
  useLogOutLoss('jobs', isPosting && post)
  useLogOutLoss('page', chat)
  if (!isAuthenticated) return <p>Signed out</p>
  return (
    <>
      <button onClick={logOut}>Log out</button>
      <button onClick={() => setPosting(false)}>Finish the post</button>
      {logOutQuestion}
    </>
  )
}

function show(chat: LogOutLoss | false, post: LogOutLoss | false) {
  const remove = vi.fn(async () => {})
  // Replaces just the session context, so ending the session calls the mock instead of a service.
  const domain = { ...createDomain(), getSessionContext: () => ({ remove }) } as unknown as Domain
  mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala' } as User}
    >
      <Account chat={chat} post={post} />
    </SessionProvider>,
    domain,
  )
  return remove
}

test('one question names all that logging out would end, and staying ends nothing', async () => {
  const remove = show(CHAT, POST)
  await button('Log out').click()
  const question = page.getByRole('dialog', { name: CHAT.title })
  await expect.element(question.getByText(CHAT.description)).toBeVisible()
  await expect.element(question.getByText(POST.description)).toBeVisible()
  await button('Stay here').click()
  await expect.element(question).not.toBeInTheDocument()
  expect(remove).not.toHaveBeenCalled()

  // Asking a second time shows that staying kept both the session and the registered losses.
  await button('Log out').click()
  await button('Leave').click()
  await expect.element(page.getByText('Signed out')).toBeVisible()
  expect(remove).toHaveBeenCalledOnce()
})

// The post counts as a loss until `Finish the post` turns `isPosting` off; the effect's cleanup
// then removes its entry, and `logOut` finds an empty set.
test('with nothing to lose, or not any more, logging out acts at once', async () => {
  show(false, POST)
  await button('Finish the post').click()
  await button('Log out').click()
  await expect.element(page.getByText('Signed out')).toBeVisible()
})

test('notices for the person who logs out go with them, the offer of an update stays', async () => {
  show(false, false)
  showToast({ title: 'Your new chat is ready' })
  // Logging out leaves this toast standing, so the test has to dismiss it itself when it finishes.
  const offer = showToast({ title: 'An update is ready' }, { dismissible: false })
  onTestFinished(() => dismissToast(offer))
  await expect.element(page.getByText('An update is ready')).toBeVisible()
  await button('Log out').click()
  await expect.element(page.getByText('Your new chat is ready')).not.toBeInTheDocument()
  await expect.element(page.getByText('An update is ready')).toBeVisible()
})
