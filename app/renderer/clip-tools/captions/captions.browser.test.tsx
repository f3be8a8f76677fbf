/*
 * Mounts the captions tool in a browser on made-up spoken clips and works it through its visible
 * controls. The checks read the page on one side and the edited document on the other, so a switch
 * or a style has to arrive in both. The styles come from a stubbed service, which a test can
 * replace to make requests fail. The last test skips the screen and checks the edit behind the
 * switch directly.
 */
import {
  type CaptionOverride,
  type EditorDocument,
  setClipCaptioned,
} from '@kavrix/editor-document'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { captionsVisible } from '../../editor/captions/settings/index.ts'
import type { MediaRecord } from '../../foundation/api/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mountClipTool } from '../testing/mount-clip-tool.tsx'
import { speechOf, spokenClip } from '../testing/spoken-clip.ts'
import { setCaptionsShown } from './caption-edits.ts'
import { CaptionsToolScreen } from './index.ts'

/**
 * The sentence starts at 0 s, so a clip of [0, 2] contains it and one of [1.5, 3] does not.
 */
const SPEECH = speechOf({ 0: 'Hello there.' })
/**
 * The font size is 60 + id, so an applied style can be recognised in the document: style 7 gives
 * 67.
 */
const STYLES = [1, 2, 3, 4, 5, 6, 7].map((id) => ({
  id,
  name: `Style ${id}`,
  previewUrl: 'data:,',
  data: { baseStyle: { fontFamily: 'Arimo', fontSize: 60 + id, fill: '#ffffff' } },
}))

function openCaptions(
  document: EditorDocument,
  source: MediaRecord | null = null,
  getPublicCaptionStyles = async () => ({ elements: STYLES }),
) {
  const captions = { getPublicCaptionStyles }
  return mountClipTool((id) => <CaptionsToolScreen projectId={id} />, document, {
    studio: { source },
    services: { getCaptionsContext: () => captions },
  })
}

test('a style from the full list is applied and stays listed; hidden captions take no style', async () => {
  const { shown } = openCaptions(spokenClip(SPEECH, [0, 2]))
  await page.getByRole('button', { name: 'See all' }).click()
  await page.getByRole('button', { name: 'Style 7' }).click()
  await page.getByRole('button', { name: 'See less' }).click()
  await expect.element(page.getByRole('button', { pressed: true })).toHaveTextContent('Style 7')
  // Style 5 is gone, which proves that the list did fold; the later Style 7 stays only because it
  // is the selected one.
  await expect.element(page.getByText('Style 5')).not.toBeInTheDocument()
  expect(shown().project.captions).toMatchObject({ presetId: '7', style: { fontSize: 67 } })

  await page.getByRole('switch', { name: 'Show captions' }).click()
  await expect.poll(() => page.getByText('Style 7').element().closest('[inert]')).not.toBeNull()
  expect(captionsVisible(shown().project)).toBe(false)
})

test('styles come after a lost request, and when the connection is back', async () => {
  const read = vi.fn(async () => ({ elements: STYLES }))
  // Two rejections are queued ahead of the default answer, so the third read is the first that can
  // succeed.
  for (let lost = 0; lost < 2; lost++) read.mockRejectedValueOnce(new Error('Offline'))
  openCaptions(spokenClip(SPEECH, [0, 2]), null, read)
  await expect.poll(() => read.mock.calls.length).toBe(2)
  // The pair of events is sent again on each poll, as one sent too early may find nothing waiting
  // for it. The count below shows that the repeats cause no fourth read.
  await expect
    .poll(() => {
      window.dispatchEvent(new Event('offline'))
      window.dispatchEvent(new Event('online'))
      return page.getByRole('button', { name: 'Style 1' }).query()
    })
    .not.toBeNull()
  expect(read).toHaveBeenCalledTimes(3)
})

test('the tiles show the source once previews are on', async () => {
  // The flag is kept in localStorage and would outlive this test, so it is removed whether the
  // test passes or fails.
  onTestFinished(() => localStorage.removeItem('collection-thumbnail-previews'))
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  openCaptions(spokenClip(SPEECH, [0, 2]), { playback: { url } } as MediaRecord)
  await page.getByRole('switch', { name: 'Preview in thumbnails' }).click()
  // Reads the alpha of a single pixel. A canvas starts out transparent, at 0, so 255 means that
  // something opaque has been drawn there.
  const opacity = () =>
    document.querySelector('canvas')?.getContext('2d')!.getImageData(135, 240, 1, 1).data[3]
  await expect.poll(opacity).toBe(255)
})

test('a clip whose words all lie outside it says so', async () => {
  openCaptions(spokenClip(SPEECH, [1.5, 3]))
  await expect.element(page.getByText(/^Nobody speaks in this clip/)).toBeVisible()
})

test.each<[CaptionOverride, boolean]>([
  [{ hidden: false }, false],
  [{ hidden: true }, true],
])('the switch holds over a clip marked %o', (captioned, isShown) => {
  const clip = spokenClip(SPEECH, [0, 2])
  // The mark on the clip is the opposite of what the switch then asks for, so the test fails if
  // the mark wins.
  const marked = { ...clip, project: setClipCaptioned(clip.project, 'shot', captioned) }
  expect(captionsVisible(setCaptionsShown(marked, isShown).project)).toBe(isShown)
})
