/*
 * Lays the tap's batches end to end by their start frames into one stereo recording. Batches have
 * to be in time order, since the first and last fix its length; frames nobody captured stay zero
 * and are listed as gaps.
 */
import type { MasterTapReply } from '../worklet/messages.ts'

/** What was heard between two moments, with the places where nothing was captured. */
export type AudioCapture = {
  sampleRate: number
  /** Of the first captured frame, on the context's clock. */
  startFrame: number
  channels: [Float32Array, Float32Array]
  renderGaps: { atFrame: number; frames: number }[]
}

export type CaptureBatch = Extract<MasterTapReply, { type: 'capture-batch' }>

export const assembleCapture = (
  batches: readonly CaptureBatch[],
  sampleRate: number,
): AudioCapture => {
  const [first] = batches
  const last = batches.at(-1)
  if (!first || !last) throw new Error('The master audio capture recorded no frames')
  const { startFrame } = first
  const frames = last.startFrame + last.frameCount - startFrame
  const left = new Float32Array(frames)
  const right = new Float32Array(frames)
  const renderGaps: AudioCapture['renderGaps'] = []
  let end = startFrame
  for (const batch of batches) {
    // A batch of 128 frames at 1000 ends at 1128; if the next starts at 1256, a gap of 128 frames
    // at 1128 is noted.
    const gap = batch.startFrame - end
    if (gap > 0) renderGaps.push({ atFrame: end, frames: gap })
    end = batch.startFrame + batch.frameCount
    // A mono batch fills both sides.
    const [leftSamples, rightSamples = leftSamples] = batch.channels
    if (leftSamples) left.set(new Float32Array(leftSamples), batch.startFrame - startFrame)
    if (rightSamples) right.set(new Float32Array(rightSamples), batch.startFrame - startFrame)
  }
  return { sampleRate, startFrame, channels: [left, right], renderGaps }
}
