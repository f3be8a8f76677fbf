import { readBuildEnv } from '../../configuration/index.ts'

export type StorageNames = {
  /** The host under which the storage service keeps every bucket, with its port if it has one. */
  host: string
  /** The static catalogue's bucket, whose addresses are public. */
  catalogBucket: string
}

const GS_PREFIX = 'gs://'
const SIGNATURE_PARAMETERS = ['X-Goog-Signature', 'Signature']
/** Originals and their transcodings lie under the user's id and then the medium's. */
const MEDIA_PATH = /^gs:\/\/[^/]+\/(?:media|transcoded)\/[^/]+\/([^/]+)\/./

/** The path "gs://<bucket>/<key>" behind an unsigned address of cloud storage. */
export function toGsUrl(address: string, names: StorageNames = storageNames()): string | undefined {
  if (address.startsWith(GS_PREFIX)) return address
  const url = URL.parse(address)
  const isSigned = SIGNATURE_PARAMETERS.some((name) => url?.searchParams.has(name))
  if (url?.protocol !== 'https:' || isSigned) return undefined
  const [bucket = '', key = ''] = bucketAndKeyOf(url, names.host)
  const decodedKey = decodedOrEmpty(key)
  if (bucket === '' || bucket === names.catalogBucket || decodedKey === '') return undefined
  return `${GS_PREFIX}${bucket}/${decodedKey}`
}

/** The same for addresses of stored media only. */
export function mediaGsUrlOf(address: string, names?: StorageNames): string | undefined {
  const path = toGsUrl(address, names)
  return path !== undefined && MEDIA_PATH.test(path) ? path : undefined
}

export function mediaIdOfStoragePath(path: string): string | undefined {
  return MEDIA_PATH.exec(path)?.[1]
}

/** Where the service keeps a medium as it was uploaded. */
export function mediaSourcePathOf(userId: string, mediaId: string): string {
  const bucket = readBuildEnv('VITE_MEDIA_BUCKET') ?? 'kavrix-media'
  return `${GS_PREFIX}${bucket}/media/${userId}/${mediaId}/source`
}

function storageNames(): StorageNames {
  return {
    host: readBuildEnv('VITE_STORAGE_HOST') ?? 'storage.localhost:47600',
    catalogBucket: readBuildEnv('VITE_CATALOG_BUCKET') ?? 'kavrix-static',
  }
}

function bucketAndKeyOf({ host, pathname }: URL, storageHost: string): string[] {
  const path = pathname.slice(1)
  if (host === storageHost) {
    const [bucket = '', ...key] = path.split('/')
    return [bucket, key.join('/')]
  }
  const suffix = `.${storageHost}`
  return host.endsWith(suffix) ? [host.slice(0, -suffix.length), path] : []
}

function decodedOrEmpty(key: string): string {
  try {
    return decodeURIComponent(key)
  } catch {
    return ''
  }
}
