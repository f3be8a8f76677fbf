/*
 * Checks in a browser that the drop area, given the accepted upload types, takes the videos of
 * phones and cameras and turns a text file away.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { FileDropArea } from '../../design-system/index.ts'
import { mount } from '../../testing/mount.tsx'
import { acceptedUploadTypes } from './index.ts'

test('videos of phones and cameras are taken, whatever their ending', async () => {
  const [select, reject] = [vi.fn(), vi.fn()]
  mount(
    <FileDropArea
      title="Drop here"
      accept={acceptedUploadTypes}
      multiple
      onFileSelect={(files) => select(files.map(({ name }) => name))}
      onFileReject={(files) => reject(files.map(({ name }) => name))}
    />,
  )
  // The event carries real files, so the area judges them as it would a drop by hand.
  const dataTransfer = new DataTransfer()
  for (const [name, type] of [
    ['iphone.mov', 'video/quicktime'],
    ['old.3gp', 'video/3gpp'],
    ['clip.mp4', 'video/mp4'],
    ['notes.txt', 'text/plain'],
  ] as const) {
    dataTransfer.items.add(new File(['x'], name, { type }))
  }
  const area = page.getByText('Drop here').element()
  area.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
  // The nesting reads as one call with one argument, the list of names. Polling allows for an area
  // that handles the drop after the event has returned.
  await expect.poll(() => select.mock.calls).toEqual([[['iphone.mov', 'old.3gp', 'clip.mp4']]])
  expect(reject.mock.calls).toEqual([[['notes.txt']]])
})
