/*
 * Runs the camera hook, the recorder helpers and the prompter in a real browser. The camera tests
 * mount a component that does nothing but hold the hook, and decide through the function they pass
 * in which stream or error each opening gets. The two recorder tests open a stream without the
 * hook, so they stop its tracks themselves.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  createStreamRecorder,
  type Facing,
  FloatingTeleprompter,
  pickRecorderMimeType,
  readBlobDuration,
  stopTracks,
  useCameraStream,
} from './index.ts'

const openSmallCamera = (audio = true) =>
  navigator.mediaDevices.getUserMedia({ video: { width: 160, height: 90 }, audio })

/**
 * Each render stores the hook's newest value, so tests must call camera() again after a change; a
 * value kept from before would show the old status. Updating to null unmounts the owner.
 */
function mountCamera(open: (facing: Facing) => Promise<MediaStream>) {
  let camera: ReturnType<typeof useCameraStream>
  const keep = (newest: typeof camera) => void (camera = newest)
  function Owner() {
    keep(useCameraStream(open))
    return null
  }
  const { update } = mount(<Owner />)
  return { camera: () => camera, leave: () => update(null) }
}

test('one camera stays on, and none once its owner has gone', async () => {
  const streams = await Promise.all([1, 2, 3].map(() => openSmallCamera()))
  const late = Promise.withResolvers<MediaStream>()
  // The answers are handed out in the order of the calls: two for the double start, and one for
  // the flip that the test holds back.
  const answers = [Promise.resolve(streams[0]!), Promise.resolve(streams[1]!), late.promise]
  const { camera, leave } = mountCamera(() => answers.shift()!)

  await Promise.all([camera().start(), camera().start()])
  await expect.poll(() => camera().status).toBe('ready')
  // The second start's stream was stopped as surplus. The third is still active because nobody has
  // received it yet.
  expect(streams.map(({ active }) => active)).toEqual([true, false, true])

  // The owner leaves while the flip still waits for its camera, so the stream arrives when nothing
  // is left to show it and must be stopped on arrival.
  const flipped = camera().flip()
  leave()
  late.resolve(streams[2]!)
  await flipped
  expect(streams.map(({ active }) => active)).toEqual([false, false, false])
})

// Only the front camera opens here, so the flip is refused and the hook has to end up facing the
// user again with a live stream.
test('a flip without a second camera opens the first again', async () => {
  const { camera } = mountCamera((facing) =>
    facing === 'user' ? openSmallCamera() : Promise.reject(new Error('no back camera')),
  )
  await camera().start()
  await camera().flip()
  await expect.poll(() => camera().stream?.active).toBe(true)
  expect(camera()).toMatchObject({ facing: 'user', status: 'ready' })
})

test.each([
  ['refused', 'NotAllowedError', 'denied'],
  ['missing', 'NotFoundError', 'unavailable'],
])('a camera that is %s says so', async (_, name, status) => {
  const { camera } = mountCamera(() => Promise.reject(new DOMException('', name)))
  await camera().start()
  await expect.poll(() => camera().status).toBe(status)
})

test('WebM comes before an MP4 of unknown codecs, and silence names no sound codec', async () => {
  const stream = await openSmallCamera()
  // Turns down each type that names avc3. With everything allowed the pick is MP4; with this it
  // moves on to WebM.
  const withoutAac = (type: string) => !type.includes('avc3')
  expect(pickRecorderMimeType(stream, () => true)).toBe('video/mp4;codecs=avc3,mp4a.40.2')
  expect(pickRecorderMimeType(stream, withoutAac)).toBe('video/webm;codecs=vp9,opus')
  const silent = new MediaStream(stream.getVideoTracks())
  expect(pickRecorderMimeType(silent, withoutAac)).toBe('video/webm;codecs=vp9')
  stopTracks(stream)
})

test('a recording made in slices tells its length; an unreadable one gives the fallback', async () => {
  const stream = await openSmallCamera()
  const recorder = createStreamRecorder(stream)
  const chunks: Blob[] = []
  recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data)
  // Asks for a chunk about every 100 milliseconds, so the recording is put together from several
  // pieces.
  recorder.start(100)
  await expect.poll(() => chunks.length).toBeGreaterThan(6)
  // The handler is set before stop is called, and the last chunk arrives before the stop event, so
  // the blob is complete afterwards.
  await new Promise((resolve) => {
    recorder.onstop = resolve
    recorder.stop()
  })
  stopTracks(stream)
  // The fallback of -1 could not pass this check, so the length must have been read from the
  // recording.
  expect(await readBlobDuration(new Blob(chunks), -1, 60_000)).toBeGreaterThan(0)
  expect(await readBlobDuration(new Blob(['no video']), 7)).toBe(7)
})

function Prompter() {
  const [text, setText] = useState('  ')
  const labels = {
    close: 'Close',
    placeholder: 'Script',
    speed: 'Speed',
    rewind: 'Back',
    forward: 'Forward',
    play: 'Play',
    pause: 'Pause',
    fontSmaller: 'Smaller',
    fontLarger: 'Larger',
  }
  return (
    <FloatingTeleprompter
      open
      onClose={() => {}}
      text={text}
      onTextChange={setText}
      labels={labels}
    />
  )
}

test('the prompter scrolls a script, not a blank, and yields to the hand', async () => {
  await page.viewport(800, 600)
  mount(<Prompter />)
  const button = (name: string) => page.getByRole('button', { name })
  const script = page.getByRole('textbox')
  const area = script.element()

  // The text is still blank, so this click must not start anything: Play is still shown once the
  // script is filled in.
  await button('Play').click()
  await script.fill('A line\n'.repeat(200))
  await expect.element(button('Play')).toBeVisible()

  // Filling in the text may have scrolled the area, so the step is measured from the top.
  area.scrollTop = 0
  button('Forward').element().focus()
  await userEvent.keyboard('{Enter}')
  expect(area.scrollTop).toBe(5)

  await button('Play').click()
  // The step forward left it at 5; passing 8 shows that it scrolls by itself.
  await expect.poll(() => area.scrollTop).toBeGreaterThan(8)
  area.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
  await expect.element(button('Play')).toBeVisible()

  // Four steps reach the largest font, where the button is disabled.
  for (let step = 0; step < 4; step++) await button('Larger').click()
  await expect.element(button('Larger')).toBeDisabled()
  expect(getComputedStyle(area)).toMatchObject({ fontSize: '32px', lineHeight: '43px' })
})
