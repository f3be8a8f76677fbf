import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { createDomain, type Domain, type Session } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { HomePage } from './home-page.tsx'

test('a service that cannot be reached is named, however often it is asked meanwhile', async () => {
  const me = vi.fn(() => Promise.reject(new Error('The service is away')))
  const domain = { ...createDomain(), getUsersContext: () => ({ me }) } as unknown as Domain
  mountScreen(
    <SessionProvider initialSession={{ accessToken: 'token' } as Session} initialUser={null}>
      <HomePage />
    </SessionProvider>,
    domain,
  )
  await expect.element(page.getByText("We can't reach Kavrix right now")).toBeVisible()
  expect(me.mock.calls.length).toBeGreaterThan(1)
})
