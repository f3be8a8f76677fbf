import { STATIC_BUCKET } from '../catalogue/static-library.ts'
import { NOMINAL_ADDRESSES } from '../server/addresses.ts'

export type MediaPlace = { kind: 'own' | 'static'; path: string } | { kind: 'foreign' }

/** Where a render may read a file. Only the user's own and static files are ever read. */
export function mediaPlaceOf(address: string, userId: string): MediaPlace {
  const path = storagePathOf(address)
  const [bucket, , owner] = path?.split('/') ?? []
  if (path && bucket === STATIC_BUCKET) return { kind: 'static', path }
  return path && owner === userId ? { kind: 'own', path } : { kind: 'foreign' }
}

function storagePathOf(address: string): string | undefined {
  if (address.startsWith('gs://')) return address.slice('gs://'.length)
  const url = URL.parse(address)
  // Programs that know no certificate are given addresses on the plain port.
  const isOurs = url?.origin === NOMINAL_ADDRESSES.storage || url?.hostname === '127.0.0.1'
  if (!url || !isOurs) return undefined
  try {
    return decodeURIComponent(url.pathname.slice(1))
  } catch {
    return undefined
  }
}
