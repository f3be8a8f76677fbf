import { onTestFinished } from 'vitest'

import type { CaptureDevices } from '../recorder/index.ts'

/** A live picture whose left and right halves have these colours. */
export function paintedStream(left: string | (() => string), right = left): MediaStream {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 })
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  const painting = setInterval(() => {
    for (const [half, colour] of [left, right].entries()) {
      context.fillStyle = typeof colour === 'string' ? colour : colour()
      context.fillRect(half * 160, 0, 160, 180)
    }
  }, 100)
  onTestFinished(() => clearInterval(painting))
  return canvas.captureStream()
}

/** A small green screen, and a camera that is red on the left and blue on the right. */
export function paintedDevices(opened: MediaStream[] = []): CaptureDevices {
  const keep = (stream: MediaStream) => opened[opened.push(stream) - 1]!
  return {
    shareScreen: async () => keep(paintedStream('rgb(0 200 0)')),
    async getUserMedia(wish) {
      const stream = wish?.video ? paintedStream('#f00', '#00f') : new MediaStream()
      if (wish?.audio) {
        const microphone = await navigator.mediaDevices.getUserMedia({ audio: true })
        stream.addTrack(microphone.getTracks()[0]!)
      }
      return keep(stream)
    },
  }
}
