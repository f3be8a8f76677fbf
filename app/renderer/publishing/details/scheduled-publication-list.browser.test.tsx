/*
 * Drives the phone list in a real browser through the texts and buttons a user meets. `openCard`
 * mounts the list with one post over a fake domain and expands its card, and the tests go on from
 * there. They cover a cancellation that is retried, a failed download and a post without its
 * account.
 */
import { toast } from 'sonner'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import {
  type Domain,
  type Publication,
  PublicationNotCancellableError,
} from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ScheduledPublicationList } from './index.ts'

/**
 * PENDING is what makes the cancel button appear. The cast allows the remaining fields to be left
 * out.
 */
const POST = {
  id: 'post',
  title: 'A walk',
  status: 'PENDING',
  platform: 'TIKTOK',
  scheduleAt: '2099-05-02T12:00:00.000Z',
} as Publication

// Toasts live in sonner's shared store, so one left over could satisfy the next test's text
// search.
afterEach(() => void toast.dismiss())

const button = (name: string | RegExp) => page.getByRole('button', { name })

/**
 * `detail` changes what the fetch returns, while the listed copy stays PENDING. The default video
 * address enables "Watch clip" but has nothing behind it, so an export fails.
 */
async function openCard(deletePublication?: () => Promise<void>, detail = {}) {
  await page.viewport(1000, 900)
  const getPublication = async () => ({ ...POST, videoUrl: 'blob:gone', ...detail })
  const domain = { getCalendarContext: () => ({ getPublication, deletePublication }) }
  mountScreen(
    <ScheduledPublicationList events={[POST]} isLoading={false} />,
    domain as unknown as Domain,
  )
  await button(/A walk/).click()
}

test('a cancellation that fails can be tried again, until the post has gone out', async () => {
  // The first call fails in a way worth retrying; later ones report that the post can no longer be
  // stopped.
  const deletePublication = vi
    .fn()
    .mockRejectedValueOnce(new Error('Offline'))
    .mockRejectedValue(new PublicationNotCancellableError('post'))
  await openCard(deletePublication)
  await button('Cancel schedule').click()
  await button('Delete').click()
  await expect.element(page.getByText("Couldn't remove the scheduled post")).toBeVisible()
  // Two direct clicks in a row land before React has drawn the button as busy, which a double
  // press can do too. An awaited locator click would not reproduce that.
  const confirm = button('Delete').element() as HTMLElement
  confirm.click()
  confirm.click()
  await expect.element(page.getByText('Already publishing')).toBeVisible()
  expect(page.getByText("Couldn't remove the scheduled post").query()).toBeNull()
  await expect.element(button('Delete')).not.toBeInTheDocument()
  // One call from the failed try and one from the double click, so the second press started
  // nothing.
  expect(deletePublication).toHaveBeenCalledTimes(2)
})

test('a download that fails leaves the viewer open', async () => {
  await openCard()
  await button('Watch clip').click()
  await button('Export').click()
  await expect
    .element(page.getByText("We couldn't download the video. Please try again."))
    .toBeVisible()
  // Enabled again means both that the viewer is still there and that the mutation has ended.
  await expect.element(button('Export')).toBeEnabled()
})

test('a post that failed without its account says which one to connect', async () => {
  const failedReason = 'SOCIAL_NETWORK_DISCONNECTED'
  // Nothing is cancelled here, so no delete function is passed. The message depends on the detail
  // alone.
  await openCard(undefined, { status: 'FAILED', accountName: 'Second shop', failedReason })
  await expect.element(page.getByText(/Connect that account from Settings/)).toBeVisible()
  await expect.element(page.getByText(/through Second shop/)).toBeVisible()
})
