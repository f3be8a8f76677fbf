import { extname } from 'node:path'

import type { Script } from '../drawing/script.ts'
import type { Addresses } from '../server/addresses.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'

export type ContentKind = 'VIDEO' | 'IMAGE' | 'GIF' | 'AUDIO' | 'DOCUMENT'

export type Transcoding = {
  status: 'QUEUED' | 'COMPLETED' | 'FAILED'
  reason: string | null
  attempt: number
}

export type ImportProgress = {
  importId: string
  status: string
  percent: number
  code: string | null
}

export type StoredMedia = {
  mediaId: string
  userId: string
  status: 'PENDING_UPLOAD' | 'READY' | 'DELETED'
  name: string | null
  fileName: string
  contentType: string
  contentKind: ContentKind
  sizeBytes: number
  contentHash: string | null
  durationMs: number | null
  width: number | null
  height: number | null
  fps: number | null
  hasAudio: boolean | null
  /** Paths of objects in storage. */
  source: string
  playback: string | null
  poster: string | null
  waveform?: string
  transcoding: Transcoding | null
  kind: string | null
  import: ImportProgress | null
  handoffId: string | null
  projectIds: string[]
  /** Of a video that was drawn here. */
  script?: Script
  createdAt: string
}

const CONTENT_TYPES: Record<string, string> = {
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mkv': 'video/x-matroska',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/wav',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
}
const UNKNOWN_TYPE = 'application/octet-stream'

/** The type a file was announced with; its name decides when the browser knew none. */
export const contentTypeOf = (announced: string, fileName: string): string =>
  announced === UNKNOWN_TYPE
    ? (CONTENT_TYPES[extname(fileName).toLowerCase()] ?? UNKNOWN_TYPE)
    : announced

export function contentKindOf(contentType: string): ContentKind {
  if (contentType === 'image/gif') return 'GIF'
  const kinds: Record<string, ContentKind> = { video: 'VIDEO', image: 'IMAGE', audio: 'AUDIO' }
  return kinds[contentType.split('/')[0]!] ?? 'DOCUMENT'
}

/** One part of a recording from the studio. */
export const isTake = ({ fileName }: StoredMedia): boolean => /^take-\d+\./.test(fileName)

/** Promises the peaks of a video's sound, and answers their path. */
export function describeWaveform(
  { userId, mediaId, source }: StoredMedia,
  storage: Storage,
): string {
  const path = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/peaks.json`
  storage.describe(path, 'application/json', { peaksOf: source })
  return path
}

/** The media as the API answers it. */
export function mediaAnswerOf(media: StoredMedia, storage: Storage, addresses: Addresses) {
  const { userId: _owner, script: _script, source, playback, poster, waveform, ...shared } = media
  const signed = (path: string): string => storage.signedUrlOf(addresses, path).url
  const posterUrl = poster && signed(poster)
  return {
    ...shared,
    url: media.status === 'READY' ? storage.urlOf(addresses, source) : null,
    playback: playback && {
      url: signed(playback),
      posterUrl,
      waveformUrl: waveform && signed(waveform),
    },
    playable: playback !== null,
    posterUrl,
  }
}
