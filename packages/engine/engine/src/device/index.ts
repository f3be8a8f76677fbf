export {
  describeDevice,
  getDeviceBudgets,
  isDecodeCapabilityRecorded,
  isSoftwareRenderer,
  recordDecodeCapability,
  reportMaxTextureSize,
  reportStorageQuota,
} from './device-budgets.ts'
export type { DeviceDescription } from './device-budgets.ts'
export { collectCacheUsage, registerCacheUsage, trackCacheUsage } from './cache-usage.ts'
export type { CacheUsage, MergedCacheUsage } from './cache-usage.ts'
