import type { DesktopMediaFile } from '@kavrix/desktop-bridge'

import type { DesktopApp } from '../../../foundation/desktop-app/index.ts'
import { fileFromHandle } from './file-handles.ts'
import { readLibraryFile } from './library-file.ts'

/** As the record of an interrupted upload names it. */
type SentFile = { handle: FileSystemFileHandle | null; contentHash: string; name: string }

/** The desktop library has the very bytes that were being sent: recordings, for one. */
async function inLibrary(
  { contentHash }: SentFile,
  desktopApp: DesktopApp,
): Promise<DesktopMediaFile | null> {
  if (!desktopApp.isDesktopApp) return null
  const media = await desktopApp.media.locate(contentHash)
  return media?.hash === contentHash ? media : null
}

export async function isRecordAtHand(sent: SentFile, desktopApp: DesktopApp): Promise<boolean> {
  return sent.handle !== null || (await inLibrary(sent, desktopApp).catch(() => null)) !== null
}

/** Null when the file was moved or deleted meanwhile, or may not be read. */
export async function fileOfRecord(sent: SentFile, desktopApp: DesktopApp): Promise<File | null> {
  const file = await fileFromHandle(sent.handle).catch(() => null)
  return file ?? (await readFromLibrary(sent, desktopApp).catch(() => null))
}

async function readFromLibrary(sent: SentFile, desktopApp: DesktopApp): Promise<File | null> {
  const media = await inLibrary(sent, desktopApp)
  return media && readLibraryFile(media, sent.name)
}
