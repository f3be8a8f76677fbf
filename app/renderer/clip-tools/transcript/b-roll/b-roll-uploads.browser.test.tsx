import { useEffect } from 'react'
import { expect, test } from 'vitest'

import {
  type DesktopApp,
  DesktopAppContext,
  WEB_PAGE_APP,
} from '../../../foundation/desktop-app/index.ts'
import { fixtures } from '../../../testing/media-fixtures.ts'
import { mount } from '../../../testing/mount.tsx'
import { createBrollUploadStore } from '../../b-roll-jobs/index.ts'
import { type ClipsStudio, ClipsStudioContext } from '../../studio/index.ts'
import { useBrollUploads } from './use-b-roll-uploads.ts'

type Uploads = ReturnType<typeof useBrollUploads>

function Probe({ onRender }: { onRender: (uploads: Uploads) => void }) {
  const uploads = useBrollUploads('project')
  useEffect(() => onRender(uploads))
  return null
}

const slotOf = (seconds: number) => ({
  sentence: { start: 5, end: 5 + seconds },
  span: { startSecs: 0, endSecs: seconds },
})

function mountUploads(desktopApp: DesktopApp = WEB_PAGE_APP) {
  const brollUploads = createBrollUploadStore()
  const seen = { brollUploads } as { brollUploads: typeof brollUploads; uploads: Uploads }
  mount(
    <DesktopAppContext value={desktopApp}>
      <ClipsStudioContext value={{ brollUploads } as ClipsStudio}>
        <Probe onRender={(uploads) => void Object.assign(seen, { uploads })} />
      </ClipsStudioContext>
    </DesktopAppContext>,
  )
  return seen
}

test('a video that cannot be played here is converted first, and counts as uploading meanwhile', async () => {
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  const converting = Promise.withResolvers<object[]>()
  const seen = mountUploads({
    isDesktopApp: true,
    media: { register: () => converting.promise },
  } as unknown as DesktopApp)
  const slot = slotOf(1.25)
  const added = seen.uploads.add(slot, new File(['?'], 'SEA.MOV'), null)
  await expect.poll(() => seen.uploads.progressIn(slot.sentence)).toEqual({ progress: null })
  converting.resolve([{ url, name: 'sea-3fa9c1.mp4', mimeType: 'video/mp4' }])
  await added
  await expect.poll(() => seen.uploads.trimDialog).toMatchObject({ sourceAspect: 16 / 9 })
  expect(seen.uploads.progressIn(slot.sentence)).toBeNull()
  seen.uploads.trimDialog!.onSave(0.5, 1)
  expect(seen.brollUploads.getJobs().map(({ file }) => file.file.name)).toEqual(['SEA.mp4'])
})

test('a video that outlasts its sentence waits for its trim, and the job holds the out point', async () => {
  const seen = mountUploads()
  const { brollUploads } = seen
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  const file = new File([await (await fetch(url)).blob()], 'waves.mp4', { type: 'video/mp4' })

  await seen.uploads.add(slotOf(3), file, null)
  await seen.uploads.add(slotOf(1.25), file, null)
  await expect.poll(() => seen.uploads.trimDialog).toMatchObject({ maxTrimDuration: 1.25 })
  const { scene, onSave } = seen.uploads.trimDialog!
  onSave(0.5, 1)
  expect(brollUploads.getJobs().map(({ video }) => video)).toEqual([
    { contentInSecs: 0, durationSecs: expect.closeTo(2, 0) },
    { contentInSecs: 0.5, durationSecs: 1.5 },
  ])
  await expect
    .poll(() =>
      fetch(scene.mediaUrl).then(
        () => 'held',
        () => 'released',
      ),
    )
    .toBe('released')
})
