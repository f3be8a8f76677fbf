import type { CacheResource } from './device-budgets.ts'

export type CacheUsage = {
  bytes: number
  /** 0 for things without a limit of their own. */
  budget: number
  entries?: number
  /** Picture sizes such as "640x360 320x180". */
  sizes?: string
}

export type MergedCacheUsage = CacheUsage & { cache: string; resource: CacheResource }

type Registration = { cache: string; resource: CacheResource; read: () => CacheUsage }

const named = new Map<string, Registration>()
const tracked = new Set<Registration>()

/** For caches that live as long as the page; a second registration of a name replaces the first. */
export const registerCacheUsage = (
  cache: string,
  resource: CacheResource,
  read: () => CacheUsage,
): void => {
  named.set(cache, { cache, resource, read })
}

/** For caches with several instances; the owner calls the result when it disposes the instance. */
export const trackCacheUsage = (
  cache: string,
  resource: CacheResource,
  read: () => CacheUsage,
): (() => void) => {
  const registration = { cache, resource, read }
  tracked.add(registration)
  return () => {
    tracked.delete(registration)
  }
}

const addUsage = (total: MergedCacheUsage, usage: CacheUsage): void => {
  total.bytes += usage.bytes
  total.budget += usage.budget
  if (usage.entries !== undefined) total.entries = (total.entries ?? 0) + usage.entries
  if (usage.sizes) total.sizes = total.sizes ? `${total.sizes} ${usage.sizes}` : usage.sizes
}

export const collectCacheUsage = (): MergedCacheUsage[] => {
  const merged = new Map<string, MergedCacheUsage>()
  for (const { cache, resource, read } of [...named.values(), ...tracked]) {
    const total = merged.get(cache) ?? { cache, resource, bytes: 0, budget: 0 }
    merged.set(cache, total)
    addUsage(total, read())
  }
  return [...merged.values()]
}
