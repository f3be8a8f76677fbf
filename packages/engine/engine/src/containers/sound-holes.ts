/** Seconds by which a packet may outlast the others before it counts as followed by a hole. */
const SMALLEST_HOLE_SECONDS = 0.02

/**
 * Files only say when the next packet begins, so a packet before a hole seems to last through it.
 * Given its usual length, the hole can be heard as the silence that it is. Where packets differ in
 * length, `longestPacket` seconds are no hole.
 */
export const durationsWithoutHoles = (
  durations: ArrayLike<number>,
  unitsPerSecond: number,
  longestPacket = 0,
): ((duration: number) => number) => {
  const sorted = Float64Array.from(durations).sort()
  const usual = sorted[sorted.length >> 1] ?? 0
  const longest =
    Math.max(usual, longestPacket * unitsPerSecond) + SMALLEST_HOLE_SECONDS * unitsPerSecond
  return (duration) => (duration > longest ? usual : duration)
}
