/** How loud the whole output is where it is stopped, and where it comes back. */
export type OutputFade = {
  /** The output stops at a frame, after a fade that begins at another. */
  hold?: { holdFrame: number; fadeFrame: number }
  resumeFrame?: number
  /** How long it takes to fade out or in. */
  rampFrames: number
}

const gainAt = ({ hold, resumeFrame, rampFrames }: OutputFade, frame: number): number => {
  let gain = 1
  if (hold && frame >= hold.holdFrame) return 0
  if (hold && frame >= hold.fadeFrame) {
    gain = (hold.holdFrame - frame) / (hold.holdFrame - hold.fadeFrame)
  }
  if (resumeFrame === undefined || frame >= resumeFrame + rampFrames) return gain
  return frame < resumeFrame ? 0 : gain * ((frame - resumeFrame) / rampFrames)
}

export const fillGains = (gains: Float32Array, fade: OutputFade, blockStart: number): void => {
  for (let frame = 0; frame < gains.length; frame += 1) {
    gains[frame] = gainAt(fade, blockStart + frame)
  }
}
