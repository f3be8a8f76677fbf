import type { AudioPacketFacts } from './sample-tables.ts'

/** Seconds by which a packet may outlast the others before it counts as followed by a hole. */
const SMALLEST_HOLE_SECONDS = 0.02

/**
 * Files only say when the next packet begins, so a packet before a hole seems to last through it.
 * Given its usual length, the hole can be heard as the silence that it is.
 */
export const endPacketsAtHoles = (
  packets: readonly AudioPacketFacts[],
  unitsPerSecond: number,
): AudioPacketFacts[] => {
  const durations = Float64Array.from(packets, ({ duration }) => duration).toSorted()
  const usual = durations[durations.length >> 1] ?? 0
  const longest = usual + SMALLEST_HOLE_SECONDS * unitsPerSecond
  if ((durations.at(-1) ?? 0) <= longest) return [...packets]
  return packets.map((packet) =>
    packet.duration > longest ? { ...packet, duration: usual } : packet,
  )
}
