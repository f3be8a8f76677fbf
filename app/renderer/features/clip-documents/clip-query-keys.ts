import type { QueryKey } from '@tanstack/react-query'

import {
  agentRunQueryKey,
  conversationQueryKey,
  conversationsQueryKey,
  editorProjectQueryKey,
} from '../../foundation/live-events/index.ts'

export const clipQueryKeys = {
  project: editorProjectQueryKey,
  documents: (projectId: string): QueryKey => ['project-documents', projectId],
  document: (projectId: string, revision: number): QueryKey => [
    'project-documents',
    projectId,
    revision,
  ],
  draftSession: (projectId: string, revision: number): QueryKey => [
    'project-drafts',
    projectId,
    revision,
  ],
  unsavedDocument: (projectId: string): QueryKey => ['project-unsaved-document', projectId],
  revisions: (projectId: string): QueryKey => ['project-revisions', projectId],
  originalHook: (projectId: string): QueryKey => ['project-original-hook', projectId],
  detections: (projectId: string): QueryKey => ['project-detections', projectId],
  conversations: conversationsQueryKey,
  conversation: conversationQueryKey,
  run: agentRunQueryKey,
}

/** Under this session the clip tools keep their unsaved copies among the editor's local drafts. */
export const CLIP_TOOLS_SESSION_ID = 'clip-tools'
