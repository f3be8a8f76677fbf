/*
 * Runs the clip trim dialog in a real browser on a generated video of 8 seconds. Each test opens
 * it with the range from 2 to 4 seconds and a maximum of 3, then works it by keyboard, window size
 * or pointer events. Results are checked through the save and close handlers and the page itself.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { fixtures } from '../../../testing/media-fixtures.ts'
import { mount } from '../../../testing/mount.tsx'
import { StudioClipTrimModal } from './studio-clip-trim-modal.tsx'

/**
 * Exact, so that a longer name containing the word does not match.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })

/**
 * Resolves once Trim is there and disabled, as requireChanges demands while the range is
 * untouched.
 */
async function openDialog() {
  const video = await (await fetch(await fixtures.videoFixture({ seconds: 8 }))).blob()
  const scene = {
    mediaUrl: URL.createObjectURL(video),
    trimStart: 2,
    duration: 2,
    mediaDuration: 8,
  }
  const handlers = { onSave: vi.fn(), onClose: vi.fn() }
  mount(
    <StudioClipTrimModal
      scene={scene}
      maxTrimDuration={3}
      maxDurationNote="No longer"
      requireChanges
      {...handlers}
    />,
  )
  await expect.element(button('Trim')).toBeDisabled()
  return handlers
}

// Escape drops the typed 1, so the start stays at 2. An end of 7 would make 5 seconds, so it is
// held to 2 + 3 = 5.
test('typed times keep to the maximum, the range plays to its end and is saved once', async () => {
  await page.viewport(1024, 680)
  const { onSave, onClose } = await openDialog()
  await expect.poll(() => document.querySelector('[data-trim-bar] canvas')).not.toBeNull()
  await button('Start 00:00:02').click()
  await userEvent.keyboard('1{Escape}')
  await button('End 00:00:04').click()
  await userEvent.keyboard('7{Enter}')
  await expect.element(page.getByText('No longer')).toBeVisible()
  expect(onClose).not.toHaveBeenCalled()

  // Space plays the range even with the focus on Reset. The preview stops at 5, and the save below
  // still has a length of 3, so nothing was reset.
  button('Reset').element().focus()
  await userEvent.keyboard(' ')
  await expect
    .poll(() => document.querySelector('video'))
    .toMatchObject({ paused: true, currentTime: 5 })
  await button('Trim').click()
  await expect.poll(() => onClose).toHaveBeenCalledOnce()
  expect(onSave).toHaveBeenCalledExactlyOnceWith(2, 3, expect.stringMatching(/^data:image/))
})

test('the preview is the same one in a wide window and in a narrow one', async () => {
  await page.viewport(1024, 680)
  await openDialog()
  const [preview, dialog] = [document.querySelector('video'), page.getByRole('dialog').element()]
  expect(preview).not.toBeNull()
  await page.viewport(800, 680)
  await expect.poll(() => page.getByRole('dialog').element().clientWidth).toBe(800)
  // Compared by identity: a dialog or video mounted anew would fail, even if it looked the same.
  expect(page.getByRole('dialog').element()).toBe(dialog)
  expect(dialog.querySelector('video')).toBe(preview)
})

test('a handle follows the pointer even when no frame comes before its release', async () => {
  await page.viewport(400, 600)
  const { onSave } = await openDialog()
  const { left, width } = document.querySelector('[data-trim-bar]')!.getBoundingClientRect()
  // The fraction is a position along the bar, from 0 at its left edge to 1 at its right.
  const pointer = (type: string, fraction: number) =>
    new PointerEvent(type, { bubbles: true, isPrimary: true, clientX: left + width * fraction })
  const handle = document.querySelector('[data-trim-handle=left]')!
  // The bar shows the seconds 1 to 5.
  for (const event of [
    pointer('pointerdown', 0.25),
    pointer('pointermove', 0.5),
    pointer('pointerup', 0.5),
  ]) {
    // All three events go out in one synchronous run, so no animation frame can come between them.
    handle.dispatchEvent(event)
  }
  // Across 4 visible seconds, 0.25 is second 2 and 0.5 is second 3. The start moves to 3 and the
  // end stays at 4, which leaves a length of 1.
  await button('Trim').click()
  await expect
    .poll(() => onSave)
    .toHaveBeenCalledWith(expect.closeTo(3), expect.closeTo(1), expect.any(String))
})
