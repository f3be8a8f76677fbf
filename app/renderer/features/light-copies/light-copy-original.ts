/*
 * Finds out whether the original behind an uploaded copy is gone from this computer, and gives its
 * name. The hook gathers the hashes of the document and its clips, asks the local library about
 * them and keeps the answer in state; the search itself can also be called without React.
 */
import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { MediaReference } from '@kavrix/editor-document'
import { useEffect, useState } from 'react'

import type { MediaStorage } from '../../foundation/desktop-app/index.ts'

/** The name of the first original that the account has a lighter copy of and this computer lost. */
export async function findLightCopyOriginal(
  library: Pick<DesktopMediaBridge, 'originOfUploadCopy'>,
  hashes: readonly string[],
): Promise<string | undefined> {
  // The lookups run side by side, and each handles its own failure, so one refusal does not lose
  // the other answers.
  const origins = await Promise.all(
    hashes.map((hash) =>
      library.originOfUploadCopy(hash).catch((reason: unknown) => {
        console.warn(
          `[native editor media] upload-copy-origin-failed: ${hash} cannot be traced to an original`,
          reason,
        )
        return null
      }),
    ),
  )
  // Follows the order of the hashes, not of the answers. Unknown origins and those still on disk
  // are passed over.
  return origins.find((origin) => origin && !origin.isOnDisk)?.name
}

export const storedHashesOf = (media: readonly MediaReference[]): string[] =>
  media.flatMap(({ source }) => (source.type === 'media-storage' ? [source.contentHash] : []))

export function useLightCopyOriginalName(
  storage: MediaStorage,
  documentMedia: readonly MediaReference[],
  clipSourceHashes: readonly string[],
): string | undefined {
  const [name, setName] = useState<string>()
  const hashes = [...storedHashesOf(documentMedia), ...clipSourceHashes]
  // Joined into one string because the effect compares its dependencies by identity: a new array
  // on each render would start the lookups again.
  const hashList = [...new Set(hashes)].join('\n')
  const library = storage.kind === 'local' && hashList !== '' ? storage.library : undefined

  useEffect(() => {
    if (!library) return undefined
    // Cleared when the hashes change or the component goes, so a late answer cannot replace a
    // newer one.
    let isCurrent = true
    findLightCopyOriginal(library, hashList.split('\n')).then(
      (found) => isCurrent && setName(found),
      (error: unknown) =>
        console.error('The editor could not ask where the copies of its media came from', error),
    )
    return () => {
      isCurrent = false
    }
  }, [library, hashList])

  // The state may still hold a name from an earlier library; without a library it is not given
  // out.
  return library && name
}
