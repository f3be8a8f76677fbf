import { useMemo } from 'react'

import { type UploadItem, useMediaUploads } from '../../../features/uploads/index.ts'
import { type MediaRecord, mediaSourcePathOf } from '../../../foundation/api/index.ts'
import type { LibraryMedia, LibraryUpload, ProjectLibrary } from '../../host/index.ts'

const ACCEPT = { 'video/*': ['.mp4', '.mov', '.m4v', '.mkv', '.webm', '.avi'] }

export function useEditorMediaLibrary(
  userId: string | null,
  conversationMedia: Record<string, MediaRecord> | undefined,
): ProjectLibrary {
  const { items, enqueue, retry, cancel } = useMediaUploads()
  return useMemo(
    () => ({
      media: userId ? libraryMediaOf(userId, Object.values(conversationMedia ?? {}), items) : [],
      uploads: items.flatMap((item) => uploadRowOf(item) ?? []),
      accept: ACCEPT,
      upload: (files) => void enqueue(files),
      retry,
      cancel,
    }),
    [userId, conversationMedia, items, enqueue, retry, cancel],
  )
}

function libraryMediaOf(
  userId: string,
  records: readonly MediaRecord[],
  uploads: readonly UploadItem[],
): LibraryMedia[] {
  const listed = new Map<string, LibraryMedia>()
  function list(mediaId: string, name: string, isReady: boolean, durationMs: number | null): void {
    if (listed.has(mediaId)) return
    const source = { type: 'url', url: mediaSourcePathOf(userId, mediaId) } as const
    listed.set(mediaId, {
      mediaId,
      name,
      isReady,
      durationSeconds: durationMs === null ? null : durationMs / 1_000,
      reference: { id: `media-${mediaId}`, kind: 'video', name, source },
    })
  }
  for (const { mediaId, fileName, contentType, playable, durationMs } of records) {
    const isVideo = !contentType || contentType.startsWith('video/')
    if (isVideo) list(mediaId, fileName || mediaId, playable, durationMs)
  }
  for (const { mediaId, file, state } of uploads) {
    if (mediaId && state.status === 'ready') list(mediaId, file.name, true, null)
  }
  return [...listed.values()]
}

function uploadRowOf({ id, file: { name }, state }: UploadItem): LibraryUpload | undefined {
  switch (state.status) {
    case 'ready':
      return undefined
    case 'uploaded':
    case 'processing':
      return { id, name, progress: 1, status: 'processing' }
    case 'failed':
      return { id, name, progress: 0, status: 'failed' }
    case 'uploading':
      return { id, name, progress: state.progress, status: 'uploading' }
    default:
      return { id, name, progress: 0, status: 'uploading' }
  }
}
