export type FrameSize = { width: number; height: number }

/** The size as shown: a quarter turn swaps the stored sides. */
export const displayedFrameSize = ({
  width,
  height,
  rotationDegrees,
}: FrameSize & { rotationDegrees: number }): FrameSize =>
  Math.abs(rotationDegrees) % 180 === 90 ? { width: height, height: width } : { width, height }
