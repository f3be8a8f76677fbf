import type { MediaReference } from '@kavrix/editor-document'

import { STATIC_BUCKET } from '../catalogue/static-library.ts'
import { NOMINAL_ADDRESSES } from '../server/addresses.ts'

export type MediaPlace =
  | { kind: 'own' | 'static'; path: string }
  /** The document itself holds the bytes, as it does for animations of older projects. */
  | { kind: 'inline'; url: string }
  | { kind: 'foreign' | 'never-uploaded' }

/** Where a render may read a medium. Only the user's own and static files are ever read. */
export function mediaPlaceOf({ source }: MediaReference, userId: string): MediaPlace {
  if (source.type === 'local' || !source.url) return { kind: 'never-uploaded' }
  if (source.url.startsWith('data:')) return { kind: 'inline', url: source.url }
  const path = storagePathOf(source.url)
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
