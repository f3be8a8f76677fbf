/*
 * Drives the assets panel in a real browser against a fake stock search and a test editor that
 * starts with one video. The tests cover failures that stay within their row or page, imports that
 * must not overlap, and the full catalogue of frame shapes.
 */
import { project, video } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import {
  ApiError,
  type Domain,
  type StockAsset,
  StockError,
  type StockPage,
  type StockSearch,
} from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import type { MediaIntake } from '../../intake/index.ts'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { AssetsPanel } from './assets-panel.tsx'
import { frameShapeCatalog } from './frame-shapes.ts'

const PICTURE = { kind: 'image', assetId: 'picture', width: 160, height: 90 } as OpenedMedia

const refusal = (code: string) => new StockError(new ApiError({ status: 429, code }))

/**
 * The title doubles as the id, so assets of different queries or pages never share one. A video's
 * 65,900 ms has to appear as 1:05, with the rest of the second dropped.
 */
const assetOf = (type: StockAsset['type'], title: string): StockAsset => ({
  id: title,
  provider: 'PEXELS',
  type,
  title,
  previewUrl: 'data:,',
  url: 'data:,',
  width: null,
  height: null,
  durationMs: type === 'VIDEO' ? 65_900 : null,
  author: null,
  pageUrl: null,
})

/**
 * Each search has exactly two pages, 0 and 1, and the title carries both query and page: "nature
 * 1" can only come from the second page.
 */
const answerOf = ({ type, query, page: number }: StockSearch): StockPage => ({
  assets: [assetOf(type, `${query} ${number}`)],
  nextPage: number === 0 ? 1 : null,
})

/**
 * Every lookup of opened media finds the same picture, whatever id is asked for, so an imported
 * asset counts as opened at once.
 */
function open(answer: typeof answerOf, uploads?: Partial<MediaIntake>) {
  const opened = { get: () => PICTURE } as unknown as Map<string, OpenedMedia>
  const editor = createTestHost(project({ main: [video('a', 0, 2)] }), { uploads, opened })
  const search = vi.fn(async (asked: StockSearch) => answer(asked))
  mountScreen(
    <OverHost of={editor}>{(host) => <AssetsPanel host={host} onClose={() => {}} />}</OverHost>,
    { getStockContext: () => ({ search }) } as unknown as Domain,
  )
  return { editor, search }
}

const section = (name: string) => page.getByRole('region', { name })
const button = (name: string) => page.getByRole('button', { name, exact: true })

test('a refused row and a refused page each fail alone, and the page is asked for again', async () => {
  let isRefusing = true
  const { search } = open((asked) => {
    // GIFs are refused throughout, other types only from their second page on and only while
    // isRefusing holds.
    if (asked.type !== 'GIF' && (asked.page === 0 || !isRefusing)) return answerOf(asked)
    throw refusal('TooManyStockRequestsException')
  })
  await expect.element(section('GIFs').getByText(/Too many searches/)).toBeVisible()
  await expect.element(section('Videos').getByText('1:05')).toBeVisible()

  await section('Images').getByRole('button', { name: 'See all' }).click()
  await expect.element(button('Try again')).toBeVisible()
  isRefusing = false
  await button('Try again').click()
  await expect.element(button('nature 1')).toBeInTheDocument()
  // The limit tells the two callers apart: the full list of images asks for 60, the rows for
  // fewer.
  const browsed = search.mock.calls.filter(([{ limit }]) => limit === 60)
  // The first page, the refused second page and its retry. A second 0 would mean that the retry
  // had started over.
  expect(browsed.map(([asked]) => asked.page)).toEqual([0, 1, 1])

  // The spaces are trimmed before the search, and the two letters that follow are too short for
  // one, so the default query returns.
  await page.getByRole('textbox', { name: 'Search' }).fill(' sea ')
  await expect.element(button('sea 0')).toBeInTheDocument()
  await page.getByRole('textbox', { name: 'Search' }).fill('se')
  await expect.element(button('nature 0')).toBeInTheDocument()
})

test('a tile imports once at a time, and is free again after a failure', async () => {
  const first = Promise.withResolvers<string>()
  // The first import hangs on a promise the test controls; later ones resolve to the opened
  // picture.
  const importStock = vi.fn(async () => 'picture').mockReturnValueOnce(first.promise)
  const { editor } = open(answerOf, { importStock })
  const tile = section('Images').getByTitle('nature 0')
  await tile.dblClick()
  expect(importStock).toHaveBeenCalledOnce()

  first.reject(refusal('StockAssetTooLargeException'))
  await expect.element(page.getByText(/too large to add/)).toBeInTheDocument()
  // Only the original video is there, and the failure went to the panel's own message, not to the
  // editor's list.
  expect([editor.items().length, editor.failures]).toEqual([1, []])
  await tile.click()
  await expect.poll(() => editor.items().map(({ kind }) => kind)).toEqual(['video', 'image'])
})

test('every shape of the catalogue becomes a clip that the document takes', async () => {
  const { editor } = open(answerOf)
  await section('Frames').getByRole('button', { name: 'See all' }).click()
  await expect.element(section('Numbers')).toBeInTheDocument()
  // 33 drawn shapes, 26 letters and 10 digits.
  expect(frameShapeCatalog.flatMap(({ shapes }) => shapes)).toHaveLength(69)
  for (const shape of document.querySelectorAll<HTMLElement>('section button')) shape.click()
  // 69 shapes and the video from the start. Counting failures too lets the poll end even when a
  // shape is refused, and the next line then shows which.
  await expect.poll(() => editor.items().length + editor.failures.length).toBe(70)
  expect(editor.failures).toEqual([])
  expect(editor.items().filter((item) => 'mask' in item)).toHaveLength(67)
})
