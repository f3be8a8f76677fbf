import { QueryClient } from '@tanstack/react-query'
import { toast } from 'sonner'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { Toaster } from '../../design-system/index.ts'
import type { Domain } from '../../foundation/api/index.ts'
import { mount } from '../../testing/mount.tsx'
import { resumeDownloads, startDownload } from './download-job.ts'
import type { JobContext, RunJob } from './job.ts'

afterEach(() => void toast.dismiss())

const runWith =
  (sendUsedFiles: JobContext['sendUsedFiles']): RunJob =>
  (job) =>
    job({
      userId: 'koala',
      domain: {} as Domain,
      cache: new QueryClient(),
      downloadFile: async () => {},
      isDesktopApp: true,
      signal: new AbortController().signal,
      sendUsedFiles,
      mayUseCopies: async () => true,
    })

/** Failures may lie on top until the pointer is over them. */
async function cancel(): Promise<void> {
  const button = page.getByRole('button', { name: 'Cancel' })
  await expect.element(button).toBeInTheDocument()
  button.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
}

const ORDER = {
  projectId: 'clip',
  fileName: 'Walk.mp4',
  exportedProject: null,
  newestRevision: async () => 7,
}

test.each([
  ['the revision that was confirmed', 'upload-failed', [1, 1]],
  ['the newest one where the clip had to be mended', 'media-unreadable', [1, 7]],
] as const)('another try is for %s', async (_, failure, expected) => {
  mount(<Toaster duration={Infinity} />)
  const tried: number[] = []
  const run = runWith(async ({ revision }) => {
    tried.push(revision)
    return failure
  })
  let confirmed = 1
  startDownload(run, { ...ORDER, fps: 30, settingsLabel: '', revision: async () => confirmed++ })
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect.poll(() => tried).toEqual(expected)
})

test('downloads of one project share a toast, which shows the latest and stops them all', async () => {
  mount(<Toaster duration={Infinity} />)
  const uploads: Parameters<JobContext['sendUsedFiles']>[1][] = []
  const failures: (() => void)[] = []
  const run = runWith((_revision, options) => {
    uploads.push(options)
    return new Promise((resolve) => failures.push(() => resolve('media-unreadable')))
  })
  for (const fps of [30, 60, 60]) {
    startDownload(run, { ...ORDER, revision: 1, fps, settingsLabel: `${fps}fps` })
  }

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
  await cancel()
  await expect.element(bars).not.toBeInTheDocument()
  expect(uploads.map(({ signal }) => signal.aborted)).toEqual([true, false, false])
})

test('a download that its page did not finish goes on in the next one, for the same person', async () => {
  mount(<Toaster duration={Infinity} />)
  const kept = () =>
    Object.entries<string>(localStorage).filter(([key]) => key.includes('downloads:koala'))
  const tried: number[] = []
  const run = runWith(({ revision }, { signal }) => {
    tried.push(revision)
    return new Promise((_, reject) => signal.addEventListener('abort', reject))
  })
  startDownload(run, { ...ORDER, fps: 30, settingsLabel: '', revision: async () => 3 })
  await expect.poll(kept).toHaveLength(1)
  const left = kept()
  await cancel()
  await expect.poll(kept).toEqual([])

  left.forEach(([key, order]) => localStorage.setItem(key, order))
  const service = { domain: {} as Domain, cache: new QueryClient() }
  for (const userId of ['panda', 'koala', 'koala']) await resumeDownloads(run, userId, service)
  await expect.poll(() => tried).toEqual([3, 3])
  await cancel()
  await expect.poll(kept).toEqual([])
})
