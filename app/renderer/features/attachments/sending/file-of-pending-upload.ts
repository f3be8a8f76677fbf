import type { DesktopApp } from '../../../foundation/desktop-app/index.ts'
import { createFileHasher, type PendingUploadRecord, readLibraryFile } from '../../uploads/index.ts'

async function isPending(file: File, records: readonly PendingUploadRecord[]): Promise<boolean> {
  if (!records.some(({ size }) => size === file.size)) return false
  const hasher = createFileHasher()
  const hash = await hasher.hash(file).finally(hasher.dispose)
  return records.some(({ contentHash }) => contentHash === hash)
}

/**
 * The bytes that an interrupted upload was sending: the picked file itself, or the light copy that
 * the library makes of it. Null when it is neither.
 */
export async function fileOfPendingUpload(
  picked: File,
  records: readonly PendingUploadRecord[],
  desktopApp: DesktopApp,
): Promise<File | null> {
  if (await isPending(picked, records)) return picked
  if (!desktopApp.isDesktopApp) return null
  const [media] = await desktopApp.media.register([picked])
  if (!media) return null
  const source = await desktopApp.media.uploadSource(media.hash)
  if (source.kind === 'failed') return null
  const bytes = source.kind === 'copy' ? source.copy : source.file
  const body = await readLibraryFile({ ...bytes, name: media.name }, picked.name)
  const name = records.find(({ size }) => size === body.size)?.name ?? picked.name
  const copy = new File([body], name, { type: body.type })
  return (await isPending(copy, records)) ? copy : null
}
