import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'

import { readSavedClip, type SavedClip } from '../clip-documents/project-queries.ts'
import { findLightCopyOriginal, storedHashesOf } from './light-copy-original.ts'

/** The name of a film behind a saved revision that is not on this computer, if there is one. */
export async function findMissingOriginal(
  clip: SavedClip,
  library: Pick<DesktopMediaBridge, 'originOfUploadCopy'>,
): Promise<string | undefined> {
  const document = await readSavedClip(clip)
  return document && findLightCopyOriginal(library, [...new Set(storedHashesOf(document.media))])
}
