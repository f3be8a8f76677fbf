import { storedRecord } from '../../../foundation/stored-values/index.ts'

const storedFiles = storedRecord('kavrix.brand-files')
const MAX_REMEMBERED = 12

/** What the service doesn't keep of a brand's file. */
export type RememberedBrandFile = { name: string; thumbnailUrl: string | null }

export function storedBrandFileOf(mediaId: string): RememberedBrandFile | null {
  const file = storedFiles.read()[mediaId] as RememberedBrandFile | null | undefined
  return typeof file?.name === 'string' ? file : null
}

export function rememberBrandFile(mediaId: string, file: RememberedBrandFile): void {
  const entries = Object.entries({ ...storedFiles.read(), [mediaId]: file }).slice(-MAX_REMEMBERED)
  storedFiles.write(Object.fromEntries(entries))
}
