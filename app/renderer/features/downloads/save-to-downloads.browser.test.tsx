/*
 * Runs the save of a hosted file in a browser against a fake export target, and checks both the
 * toasts and the order of calls on that target. The log of those calls shows whether a file was
 * kept or removed.
 */
import { toast } from 'sonner'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'

import { Toaster } from '../../design-system/index.ts'
import { mount } from '../../testing/mount.tsx'
import { type HostedFile, saveHostedFileToDownloads } from './save-to-downloads.ts'

function download(url: string, write: () => Promise<void>) {
  mount(<Toaster duration={Infinity} />)
  // Toasts live in a store outside the mounted component, so without this the endless ones would
  // still be there in the next test.
  onTestFinished(() => toast.getToasts().forEach(({ id }) => toast.dismiss(id)))
  const log: string[] = []
  const target = {
    write,
    // The path differs from the requested Walk.mp4, which lets a test tell whether the toast shows
    // the name the file really got.
    close: async () => (log.push('closed'), { path: '/Downloads/Walk (1).mp4' }),
    abort: async () => void log.push('removed'),
  }
  const exportFiles = {
    createInDownloads: async () => (log.push('created'), { kind: 'created', target }),
  } as unknown as HostedFile['exportFiles']
  return saveHostedFileToDownloads({ url, fileName: 'Walk.mp4', exportFiles }).then(() => log)
}

const largeFile = () => URL.createObjectURL(new Blob([new Uint8Array(20_000_000)]))

test('a saved file is named as it lies in Downloads', async () => {
  expect(await download(largeFile(), async () => {})).toEqual(['created', 'closed'])
  await expect.element(page.getByText('Walk (1).mp4')).toBeVisible()
})

test('a download that is cancelled leaves no file and no complaint', async () => {
  const slowDisk = Promise.withResolvers<void>()
  const isWriting = Promise.withResolvers<void>()
  // Reports that writing has begun and then hangs, so the click on Cancel falls in the middle of a
  // write.
  const done = download(largeFile(), () => (isWriting.resolve(), slowDisk.promise))
  await isWriting.promise
  await page.getByRole('button', { name: 'Cancel' }).click()
  // The save loop waits for this write, and so notices the cancelled request only after it
  // settles.
  slowDisk.resolve()
  expect(await done).toEqual(['created', 'removed'])
  expect(page.getByText("Couldn't download your video").query()).toBeNull()
})

test('a write that fails removes the file and says so', async () => {
  expect(await download(largeFile(), () => Promise.reject(new Error('disk full')))).toEqual([
    'created',
    'removed',
  ])
  await expect.element(page.getByText("Couldn't download your video")).toBeVisible()
})
