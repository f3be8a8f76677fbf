import { STATIC_BUCKET } from '../catalogue/static-library.ts'
import { playablePathOf, type StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import { NOMINAL_ADDRESSES } from '../server/addresses.ts'

export type MediaPlace = { kind: 'own' | 'static'; path: string } | { kind: 'foreign' }

/** What a document tells of a file: one that was on a computer when it was saved has no address. */
export type MediaSource = { url?: string; contentHash?: string }

export type MediaReader = { userId: string; media: Pick<MediaShelf, 'allOf'> }

/** Where a render may read a file. Only the user's own and static files are ever read. */
export function mediaPlaceOf({ url, contentHash }: MediaSource, reader: MediaReader): MediaPlace {
  const own = reader.media.allOf(reader.userId)
  const sent = own.find((media) => media.status === 'READY' && media.contentHash === contentHash)
  const place = url ? addressedPlaceOf(url, reader.userId) : sentPlaceOf(sent)
  return place.kind === 'own' ? { ...place, path: playablePathOf(place.path, own) } : place
}

const sentPlaceOf = (sent: StoredMedia | undefined): MediaPlace =>
  sent ? { kind: 'own', path: sent.source } : { kind: 'foreign' }

function addressedPlaceOf(address: string, userId: string): MediaPlace {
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
