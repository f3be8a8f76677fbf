/*
 * Checks that the signed-out notice stays available when the reload does not happen.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { Toaster } from '../design-system/index.ts'
import { mount } from '../testing/mount.tsx'
import { startAgainSignedOut } from './signed-out.ts'

test('a page that may not reload once its session has gone says so, and leads to the sign-in', async () => {
  mount(<Toaster />)
  const refused = vi.fn()
  startAgainSignedOut(refused)
  const signIn = page.getByRole('button', { name: 'Sign in' })
  await signIn.click()
  await expect.element(signIn).toBeVisible()
  // Once from the direct call and once from the button, which runs the whole function again with
  // the same reload.
  expect(refused).toHaveBeenCalledTimes(2)
})
