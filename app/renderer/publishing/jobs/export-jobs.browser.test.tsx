import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { createDomain, type Domain, type Session, type User } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { useLogOut } from '../../shell/log-out.tsx'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ExportJobsProvider, useRunExportJob } from './index.ts'

const button = (name: string) => page.getByRole('button', { name, exact: true })

test('logging out asks first while a post is being prepared, and no longer than that', async () => {
  const remove = vi.fn(async () => {})
  const post = Promise.withResolvers<void>()
  const signals: AbortSignal[] = []
  function Screen() {
    const run = useRunExportJob()
    const { logOut, logOutQuestion } = useLogOut()
    const [isPublished, setPublished] = useState(false)
    const publish = () =>
      run(({ signal }) => {
        signals.push(signal)
        return post.promise
      }).then(() => setPublished(true))
    return (
      <>
        <button onClick={() => void publish()}>Publish</button>
        <button onClick={logOut}>Log out</button>
        {isPublished && <p>Published</p>}
        {logOutQuestion}
      </>
    )
  }
  const domain = { ...createDomain(), getSessionContext: () => ({ remove }) } as unknown as Domain
  mountScreen(
    <SessionProvider
      initialSession={{ accessToken: 'token' } as Session}
      initialUser={{ id: 'koala' } as User}
    >
      <ExportJobsProvider>
        <Screen />
      </ExportJobsProvider>
    </SessionProvider>,
    domain,
  )
  await button('Publish').click()
  await button('Log out').click()
  await button('Stay logged in').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(signals.map(({ aborted }) => aborted)).toEqual([false])
  expect(remove).not.toHaveBeenCalled()

  post.resolve()
  await expect.element(page.getByText('Published')).toBeVisible()
  await button('Log out').click()
  await expect.poll(() => remove.mock.calls.length).toBe(1)
})
