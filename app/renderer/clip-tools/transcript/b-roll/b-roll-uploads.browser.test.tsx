import { useEffect } from 'react'
import { expect, test } from 'vitest'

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

test('a video that outlasts its sentence waits for its trim, and the job holds the out point', async () => {
  const brollUploads = createBrollUploadStore()
  let uploads!: Uploads
  mount(
    <ClipsStudioContext value={{ brollUploads } as ClipsStudio}>
      <Probe onRender={(latest) => void (uploads = latest)} />
    </ClipsStudioContext>,
  )
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  const file = new File([await (await fetch(url)).blob()], 'waves.mp4', { type: 'video/mp4' })

  await uploads.add(slotOf(3), file, null)
  await uploads.add(slotOf(1.25), file, null)
  await expect.poll(() => uploads.trimDialog).toMatchObject({ maxTrimDuration: 1.25 })
  const { scene, onSave } = uploads.trimDialog!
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
