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
  '.m4v': 'video/x-m4v',
  '.mov': 'video/quicktime',
  '.qt': 'video/quicktime',
  '.mkv': 'video/x-matroska',
  '.webm': 'video/webm',
  '.avi': 'video/x-msvideo',
  '.wmv': 'video/x-ms-wmv',
  '.asf': 'video/x-ms-asf',
  '.flv': 'video/x-flv',
  '.mpg': 'video/mpeg',
  '.mpeg': 'video/mpeg',
  '.m2v': 'video/mpeg',
  '.ts': 'video/mp2t',
  '.m2ts': 'video/mp2t',
  '.mts': 'video/mp2t',
  '.3gp': 'video/3gpp',
  '.3g2': 'video/3gpp2',
  '.mxf': 'application/mxf',
  '.ogv': 'video/ogg',
  '.vob': 'video/x-ms-vob',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.wav': 'audio/wav',
  '.aif': 'audio/aiff',
  '.aiff': 'audio/aiff',
  '.flac': 'audio/flac',
  '.ogg': 'audio/ogg',
  '.oga': 'audio/ogg',
  '.opus': 'audio/opus',
  '.weba': 'audio/webm',
  '.ac3': 'audio/ac3',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.avif': 'image/avif',
  '.bmp': 'image/bmp',
  '.svg': 'image/svg+xml',
  '.pdf': 'application/pdf',
}
const UNKNOWN_TYPE = 'application/octet-stream'

/** The type a file was announced with; its name decides when the browser knew none. */
export const contentTypeOf = (announced: string, fileName: string): string =>
  announced === UNKNOWN_TYPE
    ? (CONTENT_TYPES[extname(fileName).toLowerCase()] ?? UNKNOWN_TYPE)
    : announced

export function contentKindOf(contentType: string): ContentKind {
  if (contentType === 'image/gif') return 'GIF'
  if (contentType === 'application/mxf') return 'VIDEO'
  const kinds: Record<string, ContentKind> = { video: 'VIDEO', image: 'IMAGE', audio: 'AUDIO' }
  return kinds[contentType.split('/')[0]!] ?? 'DOCUMENT'
}

/** Kept as it came: no media tool may open it. */
export const isDocument = ({ contentType }: Pick<StoredMedia, 'contentType'>): boolean =>
  contentKindOf(contentType) === 'DOCUMENT' || contentType === 'image/svg+xml'

/** One part of a recording from the studio: no other file comes with its codecs in its type. */
export const isTake = ({ fileName, contentType }: StoredMedia): boolean =>
  /^take-\d+\./.test(fileName) && /;\s*codecs=/i.test(contentType)

/**
 * Documents name the file that was uploaded. Where it had to be converted, only the converted one
 * opens in the engine.
 */
export function playablePathOf(path: string, own: readonly StoredMedia[]): string {
  return own.find(({ source }) => source === path)?.playback ?? path
}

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
