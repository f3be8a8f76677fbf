import type { MediaShelf } from '../media/media-shelf.ts'
import { openOriginals } from './local-originals.ts'
import type { StoredRender } from './stored-render.ts'

type Surroundings = { media: Pick<MediaShelf, 'get' | 'allOf'>; userDataFolder?: string }

/** Whether an original that a render was made without is on this computer now. */
export async function isOutdated(
  { userId, status, copies }: StoredRender,
  { media, userDataFolder }: Surroundings,
): Promise<boolean> {
  if (status !== 'READY') return false
  const findOriginal = await openOriginals(userDataFolder)
  // Earlier versions made every render from copies, and noted none.
  const shown = copies?.map((mediaId) => media.get(mediaId)) ?? media.allOf(userId)
  const found = await Promise.all(shown.map((medium) => medium && findOriginal(medium.contentHash)))
  return found.some(Boolean)
}
