/*
 * Works through the queue of each GIF with one decode at a time, stores the bitmap in its frame
 * and wakes those who wait for it. queueGifFrame starts the chain and takeFrame carries it on:
 * settle the waiters, trim to the budget, start the next decode, then call the listener. A
 * decoding error marks the GIF as failed, which stops its queue and rejects its waiters.
 */
import { gifBudget, gifFrameBytes, gifUsage, isUsable, openGifs } from './decoded-picture.ts'
import type { DecodedGif, FrameTask, GifFrame } from './decoded-picture.ts'
import { keptGifFrames } from './pass-state.ts'

/** Decodes the frames of GIFs, one at a time each, and keeps them within the budget. */

let onFrameDecoded: (() => void) | undefined

/** For the pool, which goes on whenever a decoder is free again. */
export const whenGifFrameDecoded = (listener: () => void): void => {
  onFrameDecoded = listener
}

/** Drops the frames that were asked for longest ago and are neither drawn nor waited for. */
export const trimGifFrames = (): void => {
  let { bytes } = gifUsage()
  if (bytes <= gifBudget()) return
  const kept = keptGifFrames()
  const droppable: { frame: GifFrame; demand: number; size: number }[] = []
  for (const picture of openGifs) {
    const { lastDemand, waiters } = picture.gif
    picture.frames.forEach((frame, index) => {
      if (!frame.image || kept.get(picture)?.has(index) || waiters.has(index)) return
      droppable.push({ frame, demand: lastDemand[index] ?? 0, size: gifFrameBytes(picture) })
    })
  }
  droppable.sort((a, b) => a.demand - b.demand)
  for (const { frame, size } of droppable) {
    // Checked before each drop, so dropping stops as soon as the rest fits: of three frames of 40
    // MB under a budget of 100 MB, one goes and 80 MB stay.
    if (bytes <= gifBudget()) return
    frame.image?.close()
    frame.image = undefined
    bytes -= size
  }
}

const settleWaiters = (
  { gif }: DecodedGif,
  frame: number,
  settle: (task: FrameTask) => void,
): void => {
  const tasks = gif.waiters.get(frame) ?? []
  // Removed before settling, so each task is settled once and the frame no longer counts as waited
  // for when trimming.
  gif.waiters.delete(frame)
  for (const task of tasks) settle(task)
}

const failGif = (picture: DecodedGif, reason: unknown): void => {
  const { gif } = picture
  const error = reason instanceof Error ? reason : new Error(String(reason))
  gif.error = error
  for (const frame of gif.waiters.keys())
    settleWaiters(picture, frame, ({ reject }) => reject(error))
}

const decodeFrame = async ({ gif }: DecodedGif, frame: number): Promise<ImageBitmap> => {
  const { image } = await gif.decoder.decode({ frameIndex: frame })
  try {
    return await createImageBitmap(image, { premultiplyAlpha: 'premultiply' })
  } finally {
    // The decoder's own frame is released even if the copy fails.
    image.close()
  }
}

const takeFrame = (picture: DecodedGif, frame: number, image: ImageBitmap): void => {
  if (picture.gif.closed) {
    image.close()
    return
  }
  picture.frames[frame]!.image = image
  // Here, as trimming may close the image before those who wait for it see it.
  picture.width = image.width
  picture.height = image.height
  settleWaiters(picture, frame, ({ resolve }) => resolve(image))
  trimGifFrames()
  decodeNextGifFrame(picture)
  onFrameDecoded?.()
}

const decodeNextGifFrame = (picture: DecodedGif): void => {
  const { gif, frames } = picture
  if (gif.decoding || !isUsable(picture)) return
  for (const frame of gif.queue) {
    gif.queue.delete(frame)
    if (frames[frame]?.image) continue
    gif.decoding = true
    decodeFrame(picture, frame)
      .finally(() => {
        // Cleared before takeFrame runs, which could not start the next decode otherwise.
        gif.decoding = false
      })
      .then(
        (image) => takeFrame(picture, frame, image),
        (reason: unknown) => failGif(picture, reason),
      )
    return
  }
}

export const queueGifFrame = (picture: DecodedGif, frame: number, isNext = false): void => {
  const { gif } = picture
  // A set keeps the first place of a value, so a frame already queued moves up: 5 put before 3, 4,
  // 5 gives 5, 3, 4.
  if (isNext) gif.queue = new Set([frame, ...gif.queue])
  else gif.queue.add(frame)
  decodeNextGifFrame(picture)
}
