import { MediaKind } from '@kavrix/editor-document'

/** A library entry's `type` is a MIME type or the name of a kind, in any case. */
export function mediaKindOfType(type: unknown): MediaKind | undefined {
  if (typeof type !== 'string') return undefined
  const name = type.toLowerCase()
  if (name === 'image/gif') return 'gif'
  const family = (['video', 'audio', 'image'] as const).find((kind) => name.startsWith(`${kind}/`))
  return family ?? MediaKind.safeParse(name).data
}
