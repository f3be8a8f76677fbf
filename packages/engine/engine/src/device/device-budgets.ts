/** Byte limits of every cache, by what the page can learn about the machine. */

export type DeviceClass = 'laptop' | 'small' | 'mobile'
/**
 * Also the top-level keys of the budget table. The `gpu` limits follow `gpuClass`; `cpu` and
 * `disk` follow `class`.
 */
export type CacheResource = 'gpu' | 'cpu' | 'disk'

const MEBIBYTE = 1_048_576

/**
 * The position of a class here is the index into each row of the table, so reordering this list
 * means reordering every row.
 */
const COLUMNS: readonly DeviceClass[] = ['laptop', 'small', 'mobile']

/** In MiB, one column per device class in the order of `COLUMNS`. */
const TRACE_BUDGETS = {
  gpu: {
    videoFrames: [256, 128, 64],
    texturePool: [256, 128, 64],
    rasterCache: [32, 32, 16],
    stillTextures: [128, 64, 32],
    previewStills: [64, 32, 16],
    textFrame: [16, 12, 12],
  },
  cpu: {
    memoryBlocks: [64, 48, 32],
    rangeReads: [16, 16, 8],
    textLayouts: [64, 48, 32],
    lottiePlayers: [64, 32, 16],
    images: [512, 256, 128],
    gifFrames: [64, 32, 16],
    audioPcm: [32, 16, 8],
    videoIndexes: [32, 16, 8],
    traceBuffer: [16, 8, 4],
  },
  disk: {
    blockCache: [2048, 1024, 512],
    videoMetadata: [64, 64, 32],
  },
} as const

/**
 * The types come from the table's own keys: a row added there appears in `DeviceBudgets` without
 * another edit.
 */
type BudgetTable = typeof TRACE_BUDGETS
type BytesOf<Resource extends CacheResource> = Record<keyof BudgetTable[Resource], number>

export type DeviceBudgets = {
  device: {
    class: DeviceClass
    /**
     * Differs from `class` only when a laptop reports a small texture size; it is then `small`.
     */
    gpuClass: DeviceClass
    /**
     * Left out when the browser tells no usable memory size.
     */
    deviceMemoryGiB?: number
    mobile: boolean
    maxTextureSize?: number
    storageQuotaBytes?: number
  }
  gpu: BytesOf<'gpu'>
  cpu: BytesOf<'cpu'>
  disk: BytesOf<'disk'>
}

export type DecodeCapability = {
  codec: string
  width: number
  height: number
  decoder: 'unknown' | 'hardware' | 'software'
}

export type DeviceDescription = DeviceBudgets['device'] & {
  gpuRenderer?: string
  videoDecode: DecodeCapability[]
}

/** The part of the platform's navigator that tells machines apart. */
type MachineFacts = {
  /**
   * Typed as unknown because `computeBudgets` checks it before use; a browser may lack it.
   */
  deviceMemory?: unknown
  userAgent?: string
  userAgentData?: { mobile?: unknown }
  maxTouchPoints?: number
}

const MOBILE_USER_AGENT = /iPhone|iPad|iPod|Android|Mobile/

/**
 * The smallest size reported so far. It never grows again while the module lives.
 */
let maxTextureSize: number | undefined
let gpuRenderer: string | undefined
let storageQuotaBytes: number | undefined
/**
 * Cached result of `computeBudgets`. Whatever changes one of its inputs here must set it back to
 * undefined, or readers keep the old limits.
 */
let budgets: DeviceBudgets | undefined
const decodeCapabilities = new Map<string, DecodeCapability>()

/**
 * The `typeof` test keeps this from throwing where navigator does not exist; the empty facts then
 * lead to the laptop class.
 */
const machineFacts = (): MachineFacts =>
  typeof navigator === 'undefined' ? {} : (navigator as MachineFacts)

const isMobile = ({ userAgentData, userAgent = '', maxTouchPoints = 0 }: MachineFacts): boolean => {
  // An explicit answer wins over the user-agent text, even when it is false.
  if (typeof userAgentData?.mobile === 'boolean') return userAgentData.mobile
  // Tablets may present themselves as desktop computers; only the touch points tell.
  return (
    MOBILE_USER_AGENT.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1)
  )
}

/**
 * Being mobile outweighs any amount of memory. Otherwise 2 GiB gives `mobile`, 4 gives `small`,
 * and 8 or an unknown amount gives `laptop`.
 */
const classOf = (memoryGiB: number | undefined, mobile: boolean): DeviceClass => {
  if (mobile || (memoryGiB !== undefined && memoryGiB <= 2)) return 'mobile'
  return memoryGiB !== undefined && memoryGiB <= 4 ? 'small' : 'laptop'
}

const bytesOf = <Resource extends CacheResource>(
  resource: Resource,
  deviceClass: DeviceClass,
): BytesOf<Resource> => {
  // For `small` the column is 1, so `videoFrames` becomes 128 * 1,048,576 = 134,217,728 bytes.
  const column = COLUMNS.indexOf(deviceClass)
  const entries = Object.entries(TRACE_BUDGETS[resource]).map(
    ([key, row]: [string, readonly number[]]) => [key, row[column]! * MEBIBYTE],
  )
  return Object.fromEntries(entries) as BytesOf<Resource>
}

const computeBudgets = (): DeviceBudgets => {
  const facts = machineFacts()
  // Zero, negative numbers and NaN count as unknown; a 0 let through would put the machine in the
  // mobile class.
  const memory =
    typeof facts.deviceMemory === 'number' && facts.deviceMemory > 0
      ? facts.deviceMemory
      : undefined
  const mobile = isMobile(facts)
  const deviceClass = classOf(memory, mobile)
  const hasSmallTextures = maxTextureSize !== undefined && maxTextureSize < 8192
  // Only a laptop is moved down. A mobile device keeps its class, since `small` would raise its
  // limits.
  const gpuClass = deviceClass === 'laptop' && hasSmallTextures ? 'small' : deviceClass
  const disk = bytesOf('disk', deviceClass)
  if (storageQuotaBytes !== undefined) {
    // Changes the object `bytesOf` has just built, not the shared table. A quota of 1 GiB leaves
    // the block cache 256 MiB; `videoMetadata` keeps its table value.
    disk.blockCache = Math.min(disk.blockCache, Math.floor(storageQuotaBytes / 4))
  }
  return {
    device: {
      class: deviceClass,
      gpuClass,
      ...(memory !== undefined && { deviceMemoryGiB: memory }),
      mobile,
      ...(maxTextureSize !== undefined && { maxTextureSize }),
      ...(storageQuotaBytes !== undefined && { storageQuotaBytes }),
    },
    gpu: bytesOf('gpu', gpuClass),
    cpu: bytesOf('cpu', deviceClass),
    disk,
  }
}

/** Read it at each trim: a smaller texture size or a new storage quota corrects it later. */
export const getDeviceBudgets = (): DeviceBudgets => (budgets ??= computeBudgets())

export const reportMaxTextureSize = (report: {
  maxTextureSize: number
  renderer?: string
}): void => {
  // Stored before the early return, so the name is kept even when the size brings nothing new.
  if (report.renderer !== undefined) gpuRenderer = report.renderer
  if (maxTextureSize !== undefined && report.maxTextureSize >= maxTextureSize) return
  maxTextureSize = report.maxTextureSize
  // The next read builds a new object; one fetched earlier keeps its old limits.
  budgets = undefined
}

const SOFTWARE_RENDERERS = /swiftshader|llvmpipe|softpipe|software|basic render/i

/** Whether WebGL runs on the processor; known once a compositor has reported its renderer. */
export const isSoftwareRenderer = (): boolean => SOFTWARE_RENDERERS.test(gpuRenderer ?? '')

export const reportStorageQuota = (bytes: number): void => {
  // Written as a negation so that NaN is turned away too. Unlike the texture size, a quota may go
  // up as well as down.
  if (!(bytes > 0) || bytes === storageQuotaBytes) return
  storageQuotaBytes = bytes
  budgets = undefined
}

/**
 * Codec `vp9` at 1920 by 1080 gives `vp9 1920x1080`. The decoder is no part of the key, so a later
 * finding for the same picture replaces the earlier one.
 */
const capabilityKey = ({ codec, width, height }: Omit<DecodeCapability, 'decoder'>): string =>
  `${codec} ${width}x${height}`

export const recordDecodeCapability = (capability: DecodeCapability): void => {
  decodeCapabilities.set(capabilityKey(capability), capability)
}

export const isDecodeCapabilityRecorded = (picture: Omit<DecodeCapability, 'decoder'>): boolean =>
  decodeCapabilities.has(capabilityKey(picture))

/**
 * Built anew at each call from the cached budgets and whatever has been reported by then.
 */
export const describeDevice = (): DeviceDescription => ({
  ...getDeviceBudgets().device,
  ...(gpuRenderer !== undefined && { gpuRenderer }),
  videoDecode: [...decodeCapabilities.values()],
})
