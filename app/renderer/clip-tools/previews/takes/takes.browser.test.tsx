/*
 * Tests the take previews by mounting them in a browser and reading the styles of their elements.
 * Bars are polled, because they change only after decoding or an animation frame.
 */
import { expect, test } from 'vitest'

import type { Domain } from '../../../foundation/api/index.ts'
import { fixtures } from '../../../testing/media-fixtures.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import {
  CameraTakePreview,
  isVoiceOverSource,
  MicrophoneMeter,
  TakeWaveform,
  useTakeWaveform,
} from './index.ts'

/**
 * Joins hook and component, as a hook can only run inside a component. The URL doubles as the
 * cache key.
 */
function Waveform({ url }: { url: string }) {
  return <TakeWaveform peaks={useTakeWaveform(url, url)} />
}

test('a take shows its sound as bars and its camera in the camera’s shape', async () => {
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  const { container } = mountScreen(
    <>
      <Waveform url={url} />
      <CameraTakePreview url={url} />
    </>,
    {} as Domain,
  )
  const heights = () => [...container.querySelectorAll('span')].map((bar) => bar.style.height)
  // 8 is the height in percent of a silent bar, so anything above it comes from the sound. Until
  // the take is decoded there are no bars and the maximum is -Infinity.
  await expect.poll(() => Math.max(...heights().map(Number.parseFloat))).toBeGreaterThan(8)
  // The full height means that the default shape was limited by height and not by width.
  expect(container.querySelector('video')!.style.height).toBe('132px')
})

test('a voice-over is spoken alone or before the camera', () => {
  expect(['voice', 'camera', 'screen', null].filter(isVoiceOverSource)).toEqual(['voice', 'camera'])
})

test('the meter’s bars rise where the sound is', async () => {
  const context = new OfflineAudioContext(1, 1, 8000)
  // Stands in for a microphone: the lowest quarter of the bins is at full level and the rest at
  // zero. The meter covers the lower half, so its first bar is full and its last at the minimum of
  // 0.06.
  const analyser = Object.assign(context.createAnalyser(), {
    getByteFrequencyData: (levels: Uint8Array) => levels.fill(255, 0, levels.length / 4),
  })
  const { container } = mountScreen(<MicrophoneMeter analyser={analyser} />, {} as Domain)
  const scales = () => [...container.querySelectorAll('span')].map((bar) => bar.style.scale)
  // The browser shortens a scale of `1 1` to '1'.
  await expect.poll(() => [scales()[0], scales().at(-1)]).toEqual(['1', '1 0.06'])
})
