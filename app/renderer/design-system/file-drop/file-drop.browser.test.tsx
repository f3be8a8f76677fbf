/*
 * Runs the drop area, the provider and the pick button in a real browser, since they rest on file
 * inputs, drag events and click bubbling. Files are made in memory and compared by name. The
 * provider is tested through two picks in a row, the drop area through one mixed drop and one
 * click on a button inside it.
 */
import { describe, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  acceptToInputValue,
  FileDropArea,
  FileDropProvider,
  type FileDropProviderProps,
  FilePickButton,
} from '../index.ts'

const fileNamed = (name: string) => new File(['x'], name, { type: 'image/png' })
const namesOf = (files: readonly File[]) => files.map(({ name }) => name)

test('an accept map is written as a file input takes it', () => {
  expect(acceptToInputValue({ 'image/png': ['.png'], 'video/*': [] })).toBe(
    'image/png,.png,video/*',
  )
})

describe('files picked in turn', () => {
  // The second pick offers b, c and d when multiple is on. With maxFiles 3 there is room for two,
  // so d is left out. With maxFiles 1 there is none, yet the callback still runs and repeats the
  // unchanged list. With returnNewFilesOnly it gets all three, although none was stored.
  test.for<{ rules: FileDropProviderProps; reported: string[][] }>([
    { rules: {}, reported: [['a'], ['b']] },
    { rules: { multiple: true, maxFiles: 3 }, reported: [['a'], ['a', 'b', 'c']] },
    { rules: { multiple: true, maxFiles: 1 }, reported: [['a'], ['a']] },
    {
      rules: { multiple: true, maxFiles: 1, returnNewFilesOnly: true },
      reported: [['a'], ['b', 'c', 'd']],
    },
  ])('are collected by the rules $rules', async ({ rules, reported }) => {
    const report = vi.fn()
    const { container } = mount(
      <FileDropProvider {...rules} onFilesChange={(files) => report(namesOf(files))}>
        <FilePickButton>Choose</FilePickButton>
      </FileDropProvider>,
    )
    // The input is hidden and has no label, so it is looked up in the DOM instead of by role.
    const input = page.elementLocator(container.querySelector('input')!)
    await userEvent.upload(input, fileNamed('a'))
    const second = rules.multiple ? ['b', 'c', 'd'] : ['b']
    await userEvent.upload(input, second.map(fileNamed))
    await expect.poll(() => report.mock.calls.map(([names]) => names)).toEqual(reported)
  })
})

test('a drop area sorts what is dropped, and a button inside opens one file dialog', async () => {
  const [select, reject] = [vi.fn(), vi.fn()]
  const { container } = mount(
    <FileDropArea
      title="Déposez une image"
      accept={{ 'image/png': ['.png'] }}
      maxSize={10}
      multiple
      onFileSelect={(files) => select(namesOf(files))}
      onFileReject={(files) => reject(namesOf(files))}
    >
      <FilePickButton>Choose</FilePickButton>
    </FileDropArea>,
  )
  await expect.element(page.getByLabelText('Déposez une image')).toBeInTheDocument()
  const dropped = new DataTransfer()
  dropped.items.add(fileNamed('small.png'))
  // Eleven bytes, one over the maxSize of 10, so it fails by size while its type is right.
  dropped.items.add(new File(['x'.repeat(11)], 'large.png', { type: 'image/png' }))
  dropped.items.add(new File(['x'], 'text.txt', { type: 'text/plain' }))
  const button = page.getByRole('button', { name: 'Choose' }).element()
  // Sent to the button, the event has to bubble up to the drop zone around it.
  button.dispatchEvent(new DragEvent('drop', { dataTransfer: dropped, bubbles: true }))
  await expect.poll(() => select.mock.calls).toEqual([[['small.png']]])
  expect(reject.mock.calls).toEqual([[['large.png', 'text.txt']]])

  // Cancelling the click keeps the browser from opening a real file dialog, while the listener
  // still counts it.
  const opened = vi.fn((event: Event) => event.preventDefault())
  // There are two inputs, the area's and the button's; a click that reached both would be counted
  // twice.
  for (const input of container.querySelectorAll('input')) input.addEventListener('click', opened)
  await page.getByRole('button', { name: 'Choose' }).click()
  expect(opened).toHaveBeenCalledOnce()
})
