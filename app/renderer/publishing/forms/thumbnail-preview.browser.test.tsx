import { toast } from 'sonner'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ThumbnailPreview } from './thumbnail-preview.tsx'

const POSTER = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>'
const MEDIA = { mediaId: 'picture', playable: true }

// Clears the toasts so that none is left over for a later test.
afterEach(() => void toast.dismiss())

test('only a small picture that has arrived replaces the thumbnail', async () => {
  // The first call answers with a picture already uploaded, so it becomes ready without a
  // transfer; later calls return no entry, which makes the upload fail.
  const createUploads = vi
    .fn()
    .mockResolvedValueOnce([{ alreadyUploaded: true, media: MEDIA }])
    .mockResolvedValue([])
  const domain = { getMediaContext: () => ({ createUploads, get: async () => MEDIA }) }
  const onMediaChange = vi.fn()
  const { container } = mountScreen(
    <ThumbnailPreview projectId="clip" posterUrl={POSTER} onMediaChange={onMediaChange} />,
    domain as unknown as Domain,
  )
  await expect.element(page.getByRole('button', { name: 'Replace' })).toBeInTheDocument()
  const pick = (type: string, size: number) =>
    userEvent.upload(
      container.querySelector('input')!,
      new File([new Uint8Array(size)], type.replace('/', '.'), { type }),
    )
  const shownPicture = () => container.querySelector('img')!.getAttribute('src')

  await pick('image/gif', 10)
  await expect.element(page.getByText('Choose a JPG or PNG image.')).toBeVisible()
  // One byte over the limit of 2,097,152.
  await pick('image/png', 2_097_153)
  await expect.element(page.getByText('Choose an image of 2 MB or less.')).toBeVisible()
  // Both files were refused before the service was asked for anything.
  expect(createUploads).not.toHaveBeenCalled()

  await pick('image/png', 10)
  await expect.poll(() => onMediaChange.mock.lastCall).toEqual(['picture'])
  expect(shownPicture()).toMatch(/^blob:/)

  await pick('image/png', 20)
  await expect.element(page.getByText('Thumbnail update failed')).toBeVisible()
  // After the failure the poster is back and the id reported earlier is withdrawn with undefined.
  expect([shownPicture(), onMediaChange.mock.lastCall]).toEqual([POSTER, [undefined]])
})
