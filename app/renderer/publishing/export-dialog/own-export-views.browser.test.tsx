import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { DownloadStartedView, ExportProcessingView } from './index.ts'

const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>'

test.each([
  [PICTURE, 1],
  ['https://service.test/thumbnail', 0],
  ['no address', 0],
  ['data:image/png,broken', 0],
])('an export in progress with the picture %s shows %i', async (thumbnail, count) => {
  const onCancel = vi.fn()
  const { container } = mount(<ExportProcessingView progress={40} {...{ thumbnail, onCancel }} />)
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(onCancel).toHaveBeenCalledOnce()
  await expect.element(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '40')
  await expect.poll(() => container.querySelectorAll('img').length).toBe(count)
})

test('a started download names its file and offers another export', async () => {
  const [onDone, onExportAgain] = [vi.fn(), vi.fn()]
  mount(<DownloadStartedView fileName="Walk.mp4" {...{ onDone, onExportAgain }} />)
  await expect.element(page.getByText('Walk.mp4 is downloading in your browser.')).toBeVisible()
  await page.getByRole('button', { name: 'Export again' }).click()
  expect([onDone.mock.calls.length, onExportAgain.mock.calls.length]).toEqual([0, 1])
})
