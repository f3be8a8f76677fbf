/*
 * Checks toasts in a real browser: their actions, updates in place, dismissal, the way of the
 * focus and their place on the page. Each test mounts a Toaster with an endless duration, so that
 * no toast leaves by its own timer while it is looked at. Sonner keeps its toasts outside React,
 * so the tests take theirs away again, in the body or through onTestFinished.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogOverlay,
  DialogPortal,
} from '../dialog/dialog.tsx'
import { dismissToast, showProgressToast, showToast, Toaster } from './toasts.tsx'

test('an action runs and takes its toast away, even when it shows another', async () => {
  mount(<Toaster duration={Infinity} />)
  // Returns the new toast's id, which the mock keeps among its results for the clean-up below.
  const undo = vi.fn(() => showToast({ title: 'Restored' }))
  showToast({ title: 'Deleted', action: { label: 'Undo', onClick: undo } }, { duration: Infinity })
  await page.getByRole('button', { name: 'Undo' }).click()
  expect(undo).toHaveBeenCalledOnce()
  await expect.element(page.getByText('Deleted')).not.toBeInTheDocument()
  await expect.element(page.getByText('Restored')).toBeVisible()
  dismissToast(undo.mock.results[0]!.value as string)
  await expect.element(page.getByText('Restored')).not.toBeInTheDocument()
})

test('a progress toast is updated in place until its task is over', async () => {
  mount(<Toaster duration={Infinity} />)
  const bar = page.getByRole('progressbar')
  const cancel = vi.fn()
  showProgressToast({ id: 'export', title: 'Exporting' })
  await expect.element(bar).not.toHaveAttribute('aria-valuenow')
  // Values out of range are held to 0 and 100: 140 is announced as 100 and -5 as 0.
  for (const [progress, shown] of [
    [140, '100'],
    [-5, '0'],
  ]) {
    showProgressToast({ id: 'export', title: 'Exporting', progress: Number(progress) })
    await expect.element(bar).toHaveAttribute('aria-valuenow', String(shown))
  }
  // A finished toast can be closed, and still stays until then because the endless host overrides
  // its 5000 ms.
  showProgressToast({ id: 'export', title: 'Exported', status: 'success', onCancel: cancel })
  await expect.element(page.getByText('Exported')).toBeVisible()
  await expect.element(bar).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'Close' }).click()
  expect(cancel).toHaveBeenCalledOnce()
  await expect.element(page.getByText('Exported')).not.toBeInTheDocument()
  dismissToast('export')
})

test('a toast dismissed before the host has added it goes all the same', async () => {
  mount(<Toaster duration={Infinity} />)
  // Only setTimeout is faked: the frames awaited below stay real, while the timers of the host and
  // of dismissToast are held until runAllTimers.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  showProgressToast({ id: 'wait', title: 'In a moment' })
  showProgressToast({ id: 'again', title: 'First try' })
  dismissToast('wait')
  dismissToast('again')
  // Replaces the toast that dismissToast remembered under this id. Its timer then finds another
  // object and leaves it alone, whereas 'wait' is still the same one and is dismissed.
  showProgressToast({ id: 'again', title: 'Second try' })
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
  vi.runAllTimers()
  vi.useRealTimers()
  await expect.element(page.getByText('In a moment')).not.toBeInTheDocument()
  await expect.element(page.getByText('Second try')).toBeVisible()
  dismissToast('again')
  await expect.element(page.getByText('Second try')).not.toBeInTheDocument()
})

test('Tab goes past the toasts, and only a toast that holds the focus gives it back', async () => {
  mount(
    <>
      <button type="button">Before</button>
      <Toaster duration={Infinity} />
      <button type="button">After</button>
    </>,
  )
  const before = page.getByRole('button', { name: 'Before' })
  const after = page.getByRole('button', { name: 'After' })
  const cancel = page.getByRole('button', { name: 'Cancel' })
  // The focus starts on Before, which letFocusPass records as the origin when the first Tab enters
  // the toast's frame; the second Tab reaches Cancel.
  const show = async (status: 'active' | 'success') => {
    showProgressToast({ id: 'upload', title: 'Upload', cancelLabel: 'Cancel', status })
    await expect.element(cancel).toBeVisible()
    await before.click()
    await userEvent.keyboard('{Tab}')
    await expect.element(page.getByRole('status')).toHaveStyle({ outlineStyle: 'solid' })
    await userEvent.keyboard('{Tab}')
    await expect.element(cancel).toHaveFocus()
  }
  // An active toast is shown with dismissible false and a finished one with true; the focus must
  // behave alike for both.
  for (const status of ['active', 'success'] as const) {
    await show(status)
    await userEvent.keyboard('{Tab}')
    await expect.element(after).toHaveFocus()
    // The focus is on After by now, so returnFocus finds it outside the toast and must not move
    // it.
    dismissToast('upload')
    await expect.element(cancel).not.toBeInTheDocument()
    await expect.element(after).toHaveFocus()

    await show(status)
    // Enter removes the toast while its button has the focus, which then goes back to the recorded
    // origin, Before.
    await userEvent.keyboard('{Enter}')
    await expect.element(cancel).not.toBeInTheDocument()
    await expect.element(before).toHaveFocus()
  }
})

test('from a toast the keyboard returns to the open dialog, not to the page behind', async () => {
  mount(
    <>
      <Toaster duration={Infinity} />
      <button type="button">Behind</button>
      <Dialog open>
        <DialogPortal>
          <DialogContent>
            <button type="button">Inside</button>
          </DialogContent>
        </DialogPortal>
      </Dialog>
    </>,
  )
  const inside = page.getByRole('button', { name: 'Inside' })
  await expect.element(inside).toHaveFocus()
  const id = showToast({ title: 'Saved' })
  onTestFinished(() => dismissToast(id))
  await expect.element(page.getByText('Saved')).toBeVisible()
  // Alt+T is sonner's default shortcut into the list of toasts. Inside is recorded as the origin
  // on the way in, so the next Tab, which would go to the page, is sent back to it by
  // returnToDialog.
  await userEvent.keyboard('{Alt>}t{/Alt}{Tab}')
  await expect.element(inside).not.toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(inside).toHaveFocus()
})

test('a player keeps clear of the notices below it, whose room goes with them', async () => {
  await page.viewport(1000, 600)
  // The column runs from 240 to 560 px. Its spacer is 24 px plus the room reported for toasts: a
  // front toast 60 px high with one behind it gives 60 + 14 = 74, so the button would end at 600 -
  // 98 = 502.
  mount(
    <>
      <main className="toasts-within fixed inset-y-0 left-60 flex w-80 flex-col">
        <button type="button" className="flex-1">
          Play
        </button>
        <div className="h-[calc(var(--toast-room,0px)+1.5rem)]" />
      </main>
      <Toaster duration={Infinity} />
    </>,
  )
  const player = page.getByRole('button', { name: 'Play' })
  const heightOfPlayer = () => player.element().getBoundingClientRect().bottom
  const ids = ['Saved', 'Rendered'].map((title) => showToast({ title }))
  const frames = () => page.getByRole('listitem').elements()
  await expect.poll(() => frames().length).toBe(2)
  await expect
    .poll(() => Math.min(...frames().map((one) => one.getBoundingClientRect().top)))
    .toBeGreaterThanOrEqual(heightOfPlayer())
  for (const { left, right } of frames().map((one) => one.getBoundingClientRect()))
    expect([left > 240, right < 560]).toEqual([true, true])
  ids.forEach(dismissToast)
  await expect.poll(heightOfPlayer).toBe(600 - 24)
})

test('a low notice at the top takes no room from a high one at the bottom', async () => {
  await page.viewport(1000, 600)
  mount(<Toaster duration={Infinity} />)
  const description = 'A long report. '.repeat(20)
  const ids = [
    showToast({ title: 'Rendering', description }),
    showToast({ title: 'Deleted' }, { position: 'top-center' }),
  ]
  onTestFinished(() => ids.forEach(dismissToast))
  await expect.element(page.getByText('Deleted')).toBeVisible()
  const height = page.getByText('Rendering').element().closest('li')!.offsetHeight
  const room = () => document.documentElement.style.getPropertyValue('--toast-room')
  // One toast at the bottom adds no peeks, so the room is exactly its height; the short one at the
  // top does not count.
  await expect.poll(room).toBe(`${height}px`)
})

// In a window 600 px high these bars lie at -120 px and 720 px, both out of sight.
test.each(['-20vh', '120vh'])('a notice above a bar at %s stays in the window', async (top) => {
  await page.viewport(1000, 600)
  mount(
    <>
      <div className="toasts-above fixed" style={{ top }} />
      <Toaster duration={Infinity} />
    </>,
  )
  const id = showToast({ title: 'Saved' })
  onTestFinished(() => dismissToast(id))
  const notice = page.getByText('Saved')
  await expect.element(notice).toBeVisible()
  // The list itself stands still while its notices slide in.
  const { offsetHeight, parentElement } = notice.element().closest('li')!
  const bottom = () => parentElement!.getBoundingClientRect().bottom
  // The bottom edge has to lie lower than the notice is high, or its top would be cut off by the
  // window.
  await expect.poll(bottom).toBeGreaterThan(offsetHeight)
  expect(bottom()).toBeLessThan(600)
})

test('beside and below the picture of the editor a notice covers nothing', async () => {
  await page.viewport(1000, 600)
  // The picture is 240 px high and 968 px wide, which leaves a strip of 32 px beside it.
  mount(
    <>
      <main className="toasts-within fixed top-0 left-0 h-60 w-[calc(100vw-2rem)]" />
      <Toaster duration={Infinity} />
    </>,
  )
  const description = 'A long path. '.repeat(20)
  const ids = [showToast({ title: 'Exported', description }), showToast({ title: 'Saved' })]
  onTestFinished(() => ids.forEach(dismissToast))
  const picture = page.getByRole('main').element().getBoundingClientRect()
  const edge = () => page.getByText('Saved').element().closest('li')!.getBoundingClientRect()
  await expect.element(page.getByText('Saved')).toBeVisible()
  await expect.poll(() => edge().bottom).toBeLessThan(picture.bottom)
  expect(edge().right).toBeLessThan(picture.right)
  // Probes 4 px under the picture for a toast's list item, which would catch clicks there even
  // where it is invisible.
  const below = document.elementFromPoint(edge().left + 20, picture.bottom + 4)
  expect(below?.closest('li')).toBeFalsy()
})

test('a notice stands above a bar of actions, and beside the buttons of a wide dialog over it', async () => {
  await page.viewport(1440, 600)
  const place = () => page.getByText('Saved').element().closest('li')!.getBoundingClientRect()
  const Page = ({ isAsking }: { isAsking: boolean }) => (
    <>
      <Toaster duration={Infinity} />
      <footer className="toasts-above fixed inset-x-0 bottom-0 h-40" />
      <Dialog open={isAsking}>
        <DialogPortal>
          <DialogOverlay />
          <DialogContent size="lg" className="h-140">
            <DialogFooter className="toasts-left mt-auto">
              <button type="button">Trim</button>
            </DialogFooter>
          </DialogContent>
        </DialogPortal>
      </Dialog>
    </>
  )
  const { update } = mount(<Page isAsking={false} />)
  const id = showToast({ title: 'Saved' })
  onTestFinished(() => dismissToast(id))
  await expect.element(page.getByText('Saved')).toBeVisible()
  await expect.poll(() => place().bottom).toBeLessThan(600 - 160)
  expect(place().left).toBeGreaterThan(500)

  update(<Page isAsking />)
  await expect.poll(() => place().left).toBeLessThan(100)
  const trim = page.getByRole('button', { name: 'Trim' }).element().getBoundingClientRect()
  expect(place().right).toBeLessThan(trim.left)
  // Its bottom edge is now below the bar's top at 440 px, since the dialog's footer decides its
  // place instead.
  expect(place().bottom).toBeGreaterThan(600 - 160)

  update(<Page isAsking={false} />)
  await expect.poll(() => place().bottom).toBeLessThan(600 - 160)
})
