import { SEGMENT_LEVEL_IDS, WEBM_ELEMENT_IDS as ID } from './element-ids.ts'
import { isSized } from './element-reader.ts'
import type { Element, ElementReader, SizedElement } from './element-reader.ts'

/** Gives something to wait for only where it must: it is called for every block. */
export type TakeBlock = (element: SizedElement, clusterTime: number) => Promise<void> | undefined

/**
 * Hands on the elements for which there is a taker, by their id. Gives the offset after the last
 * element that belonged to the cluster.
 */
export const readCluster = async (
  reader: ElementReader,
  cluster: Element,
  limit: number,
  takers: ReadonlyMap<number, TakeBlock>,
): Promise<number> => {
  const end = Math.min(limit, cluster.end ?? limit)
  let at = cluster.data
  let time: number | undefined
  while (at < end) {
    const child = reader.elementInWindow(at) ?? (await reader.element(at))
    if (cluster.end === undefined && SEGMENT_LEVEL_IDS.has(child.id)) return at
    if (!isSized(child)) {
      throw new Error(`WebM cluster element ${child.id.toString(16)} at ${at} has no size`)
    }
    if (child.id === ID.timestamp) time = await reader.integer(child)
    // A recording or download that broke off ends inside a block, which nobody can read.
    const take = child.end > reader.size ? undefined : takers.get(child.id)
    if (take) {
      if (time === undefined) {
        throw new Error(`WebM cluster at ${cluster.offset} has a block before its timestamp`)
      }
      const taking = take(child, time)
      if (taking) await taking
    }
    at = child.end
  }
  return at
}
