/*
 * Mounts the notice together with the hook that looks for a missing original, against a fake
 * library. Every case includes a lookup that fails and an original that is still on disk, so the
 * text must come from the third hash or from the unknown source.
 */
import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { MediaReference } from '@kavrix/editor-document'
import { expect, onTestFinished, test, vi } from 'vitest'

import type { MediaStorage } from '../../foundation/desktop-app/index.ts'
import { mount } from '../../testing/mount.tsx'
import { LightCopyNotice } from './light-copy-notice.tsx'
import { useLightCopyOriginalName } from './light-copy-original.ts'

const DOCUMENT_MEDIA: MediaReference[] = ['refused', 'kept'].map((contentHash) => ({
  id: contentHash,
  kind: 'video',
  source: { type: 'media-storage', contentHash, url: `gs://media/${contentHash}` },
}))

function Notice({ storage, isSourceUnknown }: { storage: MediaStorage; isSourceUnknown: boolean }) {
  const missingOriginalName = useLightCopyOriginalName(storage, DOCUMENT_MEDIA, ['clip'])
  return <LightCopyNotice {...{ storage, missingOriginalName, isSourceUnknown }} />
}

test.each([
  ['Gone.mov', false, "We can't find “Gone.mov” on this computer"],
  [undefined, true, "We couldn't check whether you have the original"],
  [undefined, false, ''],
])('with the original %s missing, and others unknown: %s', async (name, isUnknown, text) => {
  const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  // 'refused' fails, 'kept' is on disk, and 'clip' is either missing from disk or, without a name,
  // has no known origin.
  const originOfUploadCopy = vi.fn<DesktopMediaBridge['originOfUploadCopy']>(async (hash) => {
    if (hash === 'refused') throw new Error('busy')
    if (hash === 'kept') return { hash, name: 'Kept.mov', isOnDisk: true }
    return name === undefined ? null : { hash, name, isOnDisk: false }
  })
  // The hook calls this one method, so the rest of the bridge is left out and cast away.
  const library = { originOfUploadCopy } as Partial<DesktopMediaBridge> as DesktopMediaBridge
  const { container } = mount(
    <Notice storage={{ kind: 'local', library }} isSourceUnknown={isUnknown} />,
  )
  // Waits for the warning about 'refused', so the case without text cannot pass before the lookups
  // have run.
  await expect.poll(() => logged.mock.calls.length).toBe(1)
  await expect.poll(() => container.textContent).toContain(text)
  // Every text contains the empty one, so the check above proves nothing for that case; this one
  // does.
  expect(container.textContent === '').toBe(text === '')
})
