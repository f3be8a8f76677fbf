import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { TooltipProvider } from '../../design-system/index.ts'
import { areLeaveConditionsMet } from '../../shell/leave-conditions.ts'
import { mount } from '../../testing/mount.tsx'
import { RecordOverlayDialog, type RecordOverlayDialogProps } from './index.ts'
import { paintedDevices } from './testing/painted-devices.ts'

const button = (name: string) => page.getByRole('button', { name, exact: true })

const renderTrimModal: RecordOverlayDialogProps['renderTrimModal'] = ({ onSave, onClose }) => (
  <button
    type="button"
    onClick={() => {
      onSave(0.1, 0.5, 'picture')
      onClose()
    }}
  >
    Trim
  </button>
)

test('the recorder survives a narrow window, Escape and a change of page, and its trim travels with the file', async () => {
  await page.viewport(1024, 400)
  const handlers = {
    onClose: vi.fn(),
    onRecordingFile: vi.fn(),
    onDiscardAndExit: vi.fn(),
    onTrack: vi.fn(),
  }
  mount(
    <TooltipProvider>
      <RecordOverlayDialog
        open
        prompterText=""
        onPrompterTextChange={() => {}}
        renderTrimModal={renderTrimModal}
        devices={paintedDevices()}
        {...handlers}
      />
    </TooltipProvider>,
  )
  await button('Camera').click()
  await page.viewport(420, 380)
  await button('Start recording').click()
  await expect.element(button('Rewind')).toBeDisabled()
  await expect.poll(() => page.getByRole('timer').element().textContent).toMatch(/^(?!00:00)/)
  await button('Pause').click()

  await userEvent.keyboard('{Escape}')
  await button('Keep recording').click()
  await expect.element(button('Keep recording')).not.toBeInTheDocument()
  const mayChangePage = areLeaveConditionsMet()
  await button('Keep recording').click()
  expect(await mayChangePage).toBe(false)
  await button('Rewind').click()
  await button('Trim').click()
  await expect.element(button('Delete')).toBeDisabled()
  await button('Done').click()

  await expect.poll(() => handlers.onClose).toHaveBeenCalledOnce()
  expect(handlers.onRecordingFile).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ name: expect.stringMatching(/^recording-\d+\.(webm|mp4)$/) }),
    { trimStart: 0.1, duration: 0.5, thumbnailUrl: 'picture' },
    'webcam',
  )
  expect(handlers.onTrack.mock.calls).toMatchObject([
    [
      {
        eventName: 'media_added',
        payload: { source_duration_ms: 1000, source_orientation: 'horizontal' },
      },
    ],
  ])
  expect(handlers.onDiscardAndExit).not.toHaveBeenCalled()
})
