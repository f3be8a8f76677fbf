import type { ProjectRender } from '../../foundation/api/index.ts'

export type RenderFailureReason =
  | 'not-saved'
  /** The next try goes out without it. */
  | 'b-roll-missing'
  | 'media-unreadable'
  | 'upload-failed'
  | 'too-long'
  | 'unknown'

export type PlayableRender = ProjectRender & { videoUrl: string }

export type RenderView =
  | { kind: 'saving' | 'queued' | 'waiting-for-others' }
  /** Files of this computer are made ready for the service, and then sent there. */
  | { kind: 'reading-files' }
  | { kind: 'uploading'; progress: number }
  | { kind: 'rendering'; progress: number }
  | { kind: 'ready'; render: PlayableRender }
  | { kind: 'failed'; reason: RenderFailureReason }

export const RENDER_FAILURE_MESSAGES = {
  'not-saved': 'editor:export_form.render.failed_not_saved',
  'b-roll-missing': 'editor:export_form.render.failed_b_roll',
  'media-unreadable': 'editor:export_form.render.failed_media_unreadable',
  'upload-failed': 'editor:export_form.render.failed_upload',
  'too-long': 'editor:export_form.render.failed_too_long',
  unknown: 'editor:export_form.render.failed_unknown',
} as const

export const RENDER_WAIT_MESSAGES = {
  saving: 'editor:export_form.render.saving',
  'reading-files': 'editor:export_form.render.reading_files',
  uploading: 'editor:export_form.render.uploading',
  queued: 'editor:export_form.render.queued',
  'waiting-for-others': 'editor:export_form.render.waiting_for_others',
  rendering: 'editor:export_form.render.rendering',
} as const

export type RenderFacts = {
  revision: number | null
  requestError?: unknown
  render?: ProjectRender
}

export function renderViewOf({ revision, requestError, render }: RenderFacts): RenderView {
  if (revision === null) return { kind: 'saving' }
  if (requestError) return { kind: 'failed', reason: 'unknown' }
  if (!render || render.status === 'QUEUED') {
    return { kind: (render?.queuePosition ?? 0) > 0 ? 'waiting-for-others' : 'queued' }
  }
  const { status, videoUrl, error, progress } = render
  if (status === 'FAILED') return { kind: 'failed', reason: renderFailureReasonOf(error?.code) }
  if (status === 'READY' && videoUrl) return { kind: 'ready', render: { ...render, videoUrl } }
  return { kind: 'rendering', progress: Math.min(Math.max(progress ?? 0, 0), 1) }
}

function renderFailureReasonOf(code: string | undefined): RenderFailureReason {
  if (code === 'MEDIA_MISSING' || code === 'MEDIA_NOT_ALLOWED') return 'media-unreadable'
  return code === 'DOCUMENT_TOO_LONG' ? 'too-long' : 'unknown'
}
