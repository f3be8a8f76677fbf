import type { MediaReference } from '@kavrix/editor-document'
import type { MediaResolution } from '@kavrix/engine'
import { readMediaSeconds, readMediaSize } from '@kavrix/engine/session'
import type { SavedProjectLoaders } from '@kavrix/project-import'

/** What a render refuses to read: everything but the user's own and static files. */
export const NOT_ALLOWED = 'media-not-allowed'

export async function findMedium({ id, source }: MediaReference): Promise<MediaResolution> {
  const address = source.type === 'local' ? undefined : source.url
  // The document itself holds the bytes, as it does for animations of older projects.
  if (address?.startsWith('data:')) return { url: address }
  const response = await fetch('media', { method: 'POST', body: JSON.stringify(source) })
  const { url } = (await response.json()) as { url: string | null }
  if (url !== null) return { url: new URL(url, location.href).href }
  if (!address) return { missing: `${id} was never uploaded`, code: 'unresolved-media' }
  return { missing: `${id} is not in the user's storage`, code: NOT_ALLOWED }
}

async function urlOf(url: string): Promise<string> {
  const found = await findMedium({ id: url, kind: 'video', source: { type: 'url', url } })
  if (found.missing !== undefined) throw new Error(found.missing)
  return found.url
}

/** For a project of the older editor, which only points to some of what it shows. */
export const loaders: SavedProjectLoaders = {
  json: async (url) => (await fetch(await urlOf(url))).json(),
  mediaInfo: async (url, kind) => readMediaSize(await urlOf(url), kind),
  mediaDuration: async (reference) => readMediaSeconds(reference, await findMedium(reference)),
}
