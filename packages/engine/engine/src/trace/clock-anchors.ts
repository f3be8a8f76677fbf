/** Pairs of an audio context's frame and the page's clock, which tie the two timelines together. */
export type ClockAnchor = { contextFrame: number; perfNowMs: number }

const MOST_ANCHORS = 32

const anchors: ClockAnchor[] = []

export const addTraceClockAnchor = (anchor: ClockAnchor): void => {
  anchors.push(anchor)
  if (anchors.length > MOST_ANCHORS) anchors.shift()
}

const meanOf = (numbers: number[]): number =>
  numbers.reduce((sum, value) => sum + value, 0) / numbers.length

/** From a context frame to the page's clock, by the straight line nearest to all anchors. */
export const frameClock = (sampleRate: number): ((frame: number) => number) | undefined => {
  if (anchors.length === 0) return undefined
  const frame = meanOf(anchors.map(({ contextFrame }) => contextFrame))
  const time = meanOf(anchors.map(({ perfNowMs }) => perfNowMs))
  let products = 0
  let squares = 0
  for (const { contextFrame, perfNowMs } of anchors) {
    products += (contextFrame - frame) * (perfNowMs - time)
    squares += (contextFrame - frame) ** 2
  }
  const slope = squares === 0 ? 1000 / sampleRate : products / squares
  return (at) => time + (at - frame) * slope
}
