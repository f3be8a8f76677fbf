/*
 * Turns a conversation's projects into the result shape that the collection views share.
 */
import {
  type CollectionResult,
  orientationFromSize,
} from '../../features/collection-results/index.ts'
import type { Conversation, Project } from '../../foundation/api/index.ts'

/** The conversation's projects, in the order in which its messages first name them. */
export function conversationProjectsOf({ messages = [], projects = {} }: Conversation): Project[] {
  const named = messages
    .flatMap(({ parts }) => parts)
    .flatMap((part) => (part.type === 'projects' ? part.projectIds : []))
  // A Map finds only the conversation's own ids, not names inherited from Object.
  const known = new Map(Object.entries(projects))
  // The set keeps first positions: c, gone, a, c followed by a, b, c gives c, gone, a, b, and the
  // unknown "gone" then drops out.
  return [...new Set([...named, ...known.keys()])].flatMap((id) => known.get(id) ?? [])
}

export function conversationResultOf(project: Project): CollectionResult {
  const { projectId, durationMs } = project
  // Without a usable orientation the project counts as horizontal, which also settles its kind.
  const orientation = orientationFromSize(project.width, project.height) ?? 'horizontal'
  return {
    id: projectId,
    projectId,
    editorProjectId: projectId,
    kind: `edited-${orientation}`,
    orientation,
    title: project.title,
    thumbnailUrl: project.posterUrl,
    durationSeconds: durationMs === null ? null : durationMs / 1000,
    status: 'ready',
    videoUrl: null,
    range: null,
    sourceRange: null,
    score: null,
    progress: null,
    tag: null,
    isCustom: false,
    hasQualityAnalysis: false,
  }
}
