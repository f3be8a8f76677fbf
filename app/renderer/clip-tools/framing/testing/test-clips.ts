import {
  editorDocumentFormat,
  type EditorDocument,
  readEditorDocument,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { project, seconds, video } from '@kavrix/editor-document/testing'

export const FULL_SCREEN = {
  transform: { x: 540, y: 960, width: 1080, height: 1920 },
  crop: { left: 0.25, top: 0, right: 0.43359375, bottom: 0 },
}

/** A full-screen clip of the source from `from`, in seconds. */
export function shot(
  id: string,
  start: number,
  length: number,
  from: number,
  fields: Partial<VideoClip> = {},
): VideoClip {
  return video(id, start, length, { contentInTicks: seconds(from), ...FULL_SCREEN, ...fields })
}

export function clipDocumentOf(
  rows: Record<string, TimelineItem[]>,
  { width = 1080, height = 1920, fps = 30 } = {},
): EditorDocument {
  const { timeline } = project(rows)
  return readEditorDocument({
    format: editorDocumentFormat,
    version: 1,
    project: {
      display: { width, height, backgroundColor: '#000000' },
      timeline: { ...timeline, fps },
    },
    media: ['film', 'outro'].map((id) => ({
      id,
      kind: 'video',
      source: { type: 'url', url: `https://media.test/${id}.mp4` },
    })),
  })
}

export function clipNamed(document: EditorDocument, id: string): VideoClip {
  const clips = document.project.timeline.layers.flatMap((row) => row.clips)
  return clips.find((clip) => clip.id === id) as VideoClip
}
