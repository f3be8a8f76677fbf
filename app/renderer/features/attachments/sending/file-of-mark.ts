import type { DesktopApp } from '../../../foundation/desktop-app/index.ts'
import { readLibraryFile } from '../../uploads/index.ts'
import { storedFileName } from '../local-attachment.ts'

/** The file of this computer that an earlier page had; fails when it is gone. */
export async function fileOfMark(
  mark: string,
  fileName: string,
  desktopApp: DesktopApp,
): Promise<File> {
  const [media] = desktopApp.isDesktopApp ? await desktopApp.media.registerMarked([mark]) : []
  if (!media) throw new Error('The desktop library did not take the file')
  return readLibraryFile(media, storedFileName(fileName, media))
}
