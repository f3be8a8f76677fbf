import { probeVideoMetadata } from '../../features/uploads/index.ts'

type Picture = { file: File; width: number; height: number }

export type BrollVideoFile = Picture & { kind: 'video'; durationSecs: number }
export type BrollFile = (Picture & { kind: 'image' }) | BrollVideoFile

export const isBrollFileType = ({ type }: File): boolean => /^(image|video)\//.test(type)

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
