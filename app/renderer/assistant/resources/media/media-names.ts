import type { ContentKind } from '../../../foundation/api/index.ts'

export type DisplayKind = 'image' | 'video' | 'audio'

export const fileTitleOf = (name: string): string => name.replace(/\.[a-z\d]{2,4}$/i, '') || name

function displayKindOfType(contentType: string | null | undefined): DisplayKind {
  if (contentType?.startsWith('image/')) return 'image'
  return contentType?.startsWith('audio/') ? 'audio' : 'video'
}

export const displayKindOfFile = (file: File): DisplayKind => displayKindOfType(file.type)

export function displayKindOf(
  contentKind: ContentKind | undefined,
  contentType: string | null | undefined,
): DisplayKind {
  if (contentKind === 'IMAGE' || contentKind === 'GIF') return 'image'
  if (contentKind === 'AUDIO') return 'audio'
  return contentKind === 'VIDEO' ? 'video' : displayKindOfType(contentType)
}
