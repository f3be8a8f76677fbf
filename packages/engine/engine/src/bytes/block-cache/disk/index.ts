/** The blocks that are kept on disk, in files that a worker owns. */

export { createDiskTier } from './disk-tier.ts'
export type { DiskTier } from './disk-tier.ts'
