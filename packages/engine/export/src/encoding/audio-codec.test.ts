/*
 * Checks the order in which `chooseAudioEncoder` falls back, with stubs in place of the platform
 * and the library.
 */
import { expect, test } from 'vitest'

import { type AudioCodec, chooseAudioEncoder } from './audio-codec.ts'

const choose = (platform: AudioCodec[], libraryLoads: boolean) =>
  chooseAudioEncoder({
    platformEncodes: async (codec) => platform.includes(codec),
    loadAacLibrary: () => (libraryLoads ? Promise.resolve() : Promise.reject(new Error('offline'))),
  })

test('Opus is the choice only where neither the platform nor the library gives AAC', async () => {
  expect(await choose(['aac', 'opus'], false)).toBe('aac')
  // The library's AAC wins even though the platform could encode Opus without it.
  expect(await choose(['opus'], true)).toBe('aac')
  expect(await choose(['opus'], false)).toBe('opus')
  await expect(choose([], false)).rejects.toThrow('does not support AAC or Opus export')
})
