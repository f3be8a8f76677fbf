/*
 * Checks the row layout with plain numbers and the library panel in a real browser. The panel is
 * mounted over a test host whose library mixes ready, unready, uploading and failed videos, then
 * judged by its buttons, titles and text.
 */
import { mediaFromUrl } from '@kavrix/editor-document'
import { project, video } from '@kavrix/editor-document/testing'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../../testing/mount.tsx'
import type { LibraryMedia, ProjectLibrary } from '../../host/index.ts'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { justifiedRowsLayout } from '../grids/justified-rows-layout.ts'
import { LibraryMediaPanel } from './library-media-panel.tsx'

const listed = (name: string, isReady = true): LibraryMedia => ({
  mediaId: name,
  name,
  isReady,
  durationSeconds: 3661,
  reference: mediaFromUrl(`/${name}`, 'video', name),
})

test('rows end exactly at the width, and the rest keeps the target height', () => {
  // Two squares would be 146 high, above the target of 120, so a third joins and closes the row.
  // The fourth is left over.
  const squares = ['a', 'b', 'c', 'd'].map((id) => ({ id, aspectRatio: 1 }))
  const rows = justifiedRowsLayout(squares, 300, 8, 120)
  expect(rows.map((row) => row.map(({ width, height }) => `${width}x${height}`))).toEqual([
    ['95x95', '95x95', '94x95'],
    ['120x120'],
  ])
})

test('the panel lists each ready video once, and uploads with their state', async () => {
  const editor = createTestHost(project({ main: [video('a', 0, 2)] }))
  const library: ProjectLibrary = {
    media: [listed('film.mp4'), listed('talk.mp4'), listed('early.mp4', false)],
    uploads: [
      { id: 'u1', name: 'one.mp4', progress: 0.37456, status: 'uploading' },
      { id: 'u2', name: 'two.mp4', progress: 0, status: 'failed' },
    ],
    accept: {},
    upload: vi.fn(),
    retry: vi.fn(),
    cancel: vi.fn(),
  }
  const { container } = mount(
    <OverHost of={editor} services={{ documentProject: { library } }}>
      {(host) => <LibraryMediaPanel host={host} onClose={() => undefined} />}
    </OverHost>,
  )

  // Only the failed upload has this button, so the call must carry its id.
  await page.getByRole('button', { name: 'Retry' }).click()
  expect(library.retry).toHaveBeenCalledWith('u2')
  // Just the main button of a tile has a title; retry and delete buttons are passed over.
  const tiles = [...container.querySelectorAll<HTMLElement>('[role=tabpanel] button[title]')]
  // The first title is the document's own video, which displaces the library's film.mp4. The
  // unready one is missing.
  expect(tiles.map(({ title }) => title)).toEqual(['film', 'talk.mp4', 'one.mp4', 'two.mp4'])
  // The listed 3661 seconds and the fraction 0.37456, as the tiles format them.
  expect(container.textContent).toMatch(/01:01:01.*37\.46%/)
})
