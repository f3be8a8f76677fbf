import type { MediaKind, MediaSource } from '@kavrix/editor-document'

/** A medium to create that the saved library does not hold. */
export type AssetRequest = { id: string; kind: MediaKind; source: MediaSource; name?: string }

export type AddAsset = (request: AssetRequest) => void
