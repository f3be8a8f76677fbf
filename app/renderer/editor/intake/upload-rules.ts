import type { MediaReference } from '@kavrix/editor-document'

export type UploadKind = 'video' | 'image' | 'gif' | 'audio'

/** Gives the id under which the document holds the media. */
export type ImportMedia = (reference: MediaReference) => Promise<string>

/** In bytes. */
export const uploadSizeLimit = 10 * 1024 ** 3

export const acceptedUploadTypes: Record<string, string[]> = {
  'image/*': ['.png', '.jpg', '.jpeg', '.webp', '.gif'],
  // Endings would leave out all others, such as those of phones.
  'video/*': [],
  'audio/*': ['.mp3', '.wav', '.ogg', '.m4a', '.aac'],
}

export function uploadKindOf(type: string): UploadKind {
  if (type === 'image/gif') return 'gif'
  const kind = (['video', 'image', 'audio'] as const).find((kind) => type.startsWith(`${kind}/`))
  if (!kind) throw new Error(`Unsupported media type: ${type || 'unknown'}`)
  return kind
}

export function checkUpload({ name, type, size }: File): void {
  uploadKindOf(type)
  if (size > uploadSizeLimit) throw new Error(`${name} is over the upload size limit`)
}
