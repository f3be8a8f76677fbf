import { QueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { Toaster } from '../../design-system/index.ts'
import type { Domain } from '../../foundation/api/index.ts'
import { mount } from '../../testing/mount.tsx'
import { startDownload } from './download-job.ts'
import type { JobContext, RunJob } from './export-jobs.tsx'

test('downloads of one project share a toast, which shows the latest and stops them all', async () => {
  mount(<Toaster duration={Infinity} />)
  const uploads: Parameters<JobContext['sendUsedFiles']>[1][] = []
  const failures: (() => void)[] = []
  const context: JobContext = {
    domain: {} as Domain,
    cache: new QueryClient(),
    downloadFile: () => {},
    isDesktopApp: true,
    signal: new AbortController().signal,
    sendUsedFiles: (_revision, options) => {
      uploads.push(options)
      return new Promise((resolve) => failures.push(() => resolve('media-unreadable')))
    },
  }
  const run: RunJob = (_note, job) => job(context)
  const order = { projectId: 'clip', revision: 1, fileName: 'Walk.mp4', exportedProject: null }
  for (const fps of [30, 60, 60]) startDownload(run, { ...order, fps, settingsLabel: `${fps}fps` })

  const bars = page.getByRole('progressbar', { name: 'Walk.mp4' })
  await expect
    .element(page.getByText("We'll start your video in a moment · 60fps", { exact: true }))
    .toBeVisible()
  uploads[0]!.onProgress(0.1)
  uploads[2]!.onProgress(0.5)
  uploads[0]!.onProgress(0.2)
  await expect.element(bars).toHaveAttribute('aria-valuenow', '50')
  await expect.element(page.getByText(/60fps$/)).toBeVisible()

  failures[2]!()
  await expect.element(page.getByText("Couldn't download your video")).toBeVisible()
  failures[1]!()
  await expect.element(bars).toHaveAttribute('aria-valuenow', '20')
  // The failures lie on top until the pointer is over them.
  page
    .getByRole('button', { name: 'Cancel' })
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await expect.element(bars).not.toBeInTheDocument()
  expect(uploads.map(({ signal }) => signal.aborted)).toEqual([true, false, false])
})
