/**
 * Holds decoded frames until their partner of the same timestamp has come, then gives both on
 * together. Times announced by `expectAlpha` make a colour frame wait; others pass alone. Frames
 * given on belong to the receiver, while those still held are closed here.
 */
type Closable = { timestamp: number; close(): void }

export type FramePairs<Frame extends Closable> = {
  /** To be called before the colour frame of this time can come. */
  expectAlpha(timestamp: number): void
  takeColour(frame: Frame): void
  takeAlpha(frame: Frame): void
  close(): void
}

/** Joins the pictures of two decoders by their times; a colour frame may have no partner. */
export const createFramePairs = <Frame extends Closable>(
  give: (colour: Frame, alpha?: Frame) => void,
): FramePairs<Frame> => {
  const expected = new Set<number>()
  const colours = new Map<number, Frame>()
  const alphas = new Map<number, Frame>()
  let isClosed = false

  const join = (timestamp: number): void => {
    const colour = colours.get(timestamp)
    const alpha = alphas.get(timestamp)
    // An alpha frame that comes first waits for its colour, and a colour frame waits only while
    // its time is expected.
    if (!colour || (!alpha && expected.has(timestamp))) return
    colours.delete(timestamp)
    alphas.delete(timestamp)
    expected.delete(timestamp)
    give(colour, alpha)
  }
  const takeInto =
    (frames: Map<number, Frame>) =>
    (frame: Frame): void => {
      if (isClosed) {
        frame.close()
        return
      }
      // A second frame of the same time replaces the first, which must be closed or its memory
      // stays taken.
      frames.get(frame.timestamp)?.close()
      frames.set(frame.timestamp, frame)
      join(frame.timestamp)
    }

  return {
    expectAlpha: (timestamp) => expected.add(timestamp),
    takeColour: takeInto(colours),
    takeAlpha: takeInto(alphas),
    close() {
      // Decoders may still deliver after this; the flag has such frames closed on arrival.
      isClosed = true
      for (const frame of [...colours.values(), ...alphas.values()]) frame.close()
      colours.clear()
      alphas.clear()
    },
  }
}
