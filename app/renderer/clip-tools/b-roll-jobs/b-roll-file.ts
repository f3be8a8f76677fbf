import { storedFileName } from '../../features/attachments/index.ts'
import {
  isVisualMediaFile,
  probeVideoMetadata,
  readLibraryFile,
} from '../../features/uploads/index.ts'
import type { DesktopApp } from '../../foundation/desktop-app/index.ts'

type Picture = { file: File; width: number; height: number }

export type BrollVideoFile = Picture & { kind: 'video'; durationSecs: number }
export type BrollFile = (Picture & { kind: 'image' }) | BrollVideoFile

export const isBrollFileType = (file: File): boolean =>
  /^(image|video)\//.test(file.type) || isVisualMediaFile(file)

/** The desktop library converts what cannot be played here, such as a phone's HEVC. */
export async function playableFileOf(picked: File, desktopApp: DesktopApp): Promise<File> {
  if (!desktopApp.isDesktopApp || picked.type.startsWith('image/')) return picked
  const [media] = await desktopApp.media.register([picked])
  if (!media) return picked
  if (media.name !== picked.name) return readLibraryFile(media, storedFileName(picked.name, media))
  // The platform knows no type for a name like IMG_0042.MOV.
  return new File([picked], picked.name, { type: media.mimeType })
}

export async function probeBrollFile(file: File): Promise<BrollFile> {
  if (file.type.startsWith('video/')) return probeBrollVideo(file)
  const bitmap = await createImageBitmap(file)
  const { width, height } = bitmap
  bitmap.close()
  return { kind: 'image', file, width, height }
}

async function probeBrollVideo(file: File): Promise<BrollVideoFile> {
  const { width, height, durationSecs } = await probeVideoMetadata(file)
  if (!width || !height || !durationSecs) {
    throw new Error(`B-roll video ${file.name} has no readable duration or size`)
  }
  return { kind: 'video', file, width, height, durationSecs }
}
