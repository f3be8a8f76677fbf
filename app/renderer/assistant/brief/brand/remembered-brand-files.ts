const STORAGE_KEY = 'kavrix.brand-files'
const MAX_REMEMBERED = 12

/** What the service doesn't keep of a brand's file. */
export type RememberedBrandFile = { name: string; thumbnailUrl: string | null }

function readAll(): Record<string, RememberedBrandFile | undefined> {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(STORAGE_KEY) ?? '')
    return typeof stored === 'object' && !Array.isArray(stored) ? { ...stored } : {}
  } catch {
    return {}
  }
}

export function storedBrandFileOf(mediaId: string): RememberedBrandFile | null {
  const file = readAll()[mediaId]
  return typeof file?.name === 'string' ? file : null
}

export function rememberBrandFile(mediaId: string, file: RememberedBrandFile): void {
  const entries = Object.entries({ ...readAll(), [mediaId]: file }).slice(-MAX_REMEMBERED)
  try {
    localStorage.setItem(STORAGE_KEY, JSON.stringify(Object.fromEntries(entries)))
  } catch {
    // The file is in the brand all the same.
  }
}
