import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { Dialog, DialogContent, DialogPortal, DialogTitle } from '../../../design-system/index.ts'
import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { PlayerControls } from './player-controls.tsx'

function open({ hasDialog = false, canPlay = true } = {}) {
  const playback = {
    canPlay,
    isPlaying: false,
    currentTime: 570,
    duration: 600,
    togglePlay: vi.fn(),
    seek: vi.fn<(fraction: number) => void>(),
    toggleFullscreen: vi.fn(),
  }
  mountScreen(
    <>
      <PlayerControls playback={playback} />
      <input aria-label="Note" />
      <Dialog open={hasDialog}>
        <DialogPortal>
          <DialogContent>
            <DialogTitle>Trim</DialogTitle>
          </DialogContent>
        </DialogPortal>
      </Dialog>
    </>,
    {} as Domain,
  )
  return playback
}

test('Space toggles once, also on the focused button, and not while typing', async () => {
  const { togglePlay } = open()
  await page.getByRole('button', { name: 'Play' }).click()
  await userEvent.keyboard(' {Tab}{Control>} {/Control}')
  await page.getByRole('textbox').click()
  await userEvent.keyboard('a b')
  expect(togglePlay).toHaveBeenCalledTimes(2)
})

test('a button that would do nothing looks like it', async () => {
  open({ canPlay: false })
  await expect.element(page.getByRole('button', { name: 'Play' })).toBeDisabled()
})

test('no key acts behind a modal dialog', async () => {
  const { togglePlay } = open({ hasDialog: true })
  await expect.element(page.getByRole('dialog')).toBeVisible()
  document.body.dispatchEvent(new KeyboardEvent('keydown', { code: 'Space', bubbles: true }))
  expect(togglePlay).not.toHaveBeenCalled()
})

test('the bar seeks to a press and by keys, never past the end', async () => {
  const { seek } = open()
  await page.getByRole('slider').click()
  await userEvent.keyboard('{ArrowRight}{Shift>}{ArrowRight}{ArrowLeft}{/Shift}')
  const seconds = seek.mock.calls.map(([fraction]) => Math.round(fraction * 600))
  expect(seconds).toEqual([expect.closeTo(300, -1), 575, 600, 520])
})
