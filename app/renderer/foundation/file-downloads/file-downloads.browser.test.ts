/*
 * Checks naming, saving, refusal, device detection and the type of shared files against real DOM
 * and blob URLs. Clicks on links are caught at the document and noted in `clicked`, which starts
 * empty for each test, so a test can see what would have been downloaded.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'

import { downloadToFile, fileNameFromUrl } from './index.ts'
import { fileForSharing } from './save-blob.ts'
import { isAppleTouchShareDevice } from './share-device.ts'

let clicked: { name: string; url: string }[]

function noteDownload(event: MouseEvent): void {
  const link = event.target
  if (!(link instanceof HTMLAnchorElement)) return
  // Keeps the browser from really downloading or navigating. The click reaches this listener
  // because the link is in the body while it is clicked.
  event.preventDefault()
  clicked.push({ name: link.download, url: link.href })
}

beforeEach(() => {
  clicked = []
  document.addEventListener('click', noteDownload)
})

afterEach(() => document.removeEventListener('click', noteDownload))

// In turn: the query is ignored and `%20` decoded, the last segment is empty, the percent sequence
// cannot be decoded, and the address cannot be parsed.
test.each([
  ['https://storage.example/a/my%20clip.mp4?signature=1', 'my clip.mp4'],
  ['https://storage.example/a/', 'video.mp4'],
  ['https://storage.example/%E0%A4%A', 'video.mp4'],
  ['http://[', 'video.mp4'],
])('the file at %s is called %s', (url, name) => {
  expect(fileNameFromUrl(url)).toBe(name)
})

test('a remote file is saved under its name, with its progress', async () => {
  const source = URL.createObjectURL(new Blob(['0123456789'], { type: 'video/mp4' }))
  const progress: unknown[] = []
  await downloadToFile(source, 'clip.mp4', { onProgress: (done) => progress.push(done) })
  expect(clicked).toEqual([{ name: 'clip.mp4', url: expect.stringMatching(/^blob:/) }])
  // The object URL can still be read here, since it is revoked only a minute after the save.
  const saved = await (await fetch(clicked[0]!.url)).text()
  expect(saved).toBe('0123456789')
  // Only the last report is compared, because the body may arrive in any number of pieces.
  expect(progress.at(-1)).toEqual({ loadedBytes: 10, totalBytes: 10 })
})

test('a refused download says why', async () => {
  const missing = new URL('/no-such-file.mp4', window.location.href).href
  await expect(downloadToFile(missing, 'clip.mp4')).rejects.toThrow(
    'Failed to download file "clip.mp4": 404 Not Found',
  )
  expect(clicked).toEqual([])
})

test('tablets that call themselves a Macintosh are known by their touch screen', () => {
  // Detection also requires a `share` function, so without this one both answers would be false.
  const share = async () => {}
  const macintosh = { userAgent: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', share }
  expect(isAppleTouchShareDevice({ ...macintosh, maxTouchPoints: 5 })).toBe(true)
  expect(isAppleTouchShareDevice({ ...macintosh, maxTouchPoints: 0 })).toBe(false)
})

test('a shared file gets the type that its name promises when its data has none', () => {
  const untyped = new Blob(['x'], { type: 'application/octet-stream' })
  // `application/octet-stream` is neither video nor image, so the lower-cased extension `mov`
  // decides. In the next case `image/webp` is already usable and wins over the name's `png`.
  expect(fileForSharing(untyped, 'Clip.MOV').type).toBe('video/quicktime')
  expect(fileForSharing(new Blob(['x'], { type: 'image/webp' }), 'a.png').type).toBe('image/webp')
})
