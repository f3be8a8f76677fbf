import type { Project } from '../../foundation/api/index.ts'
import { createLive } from '../../foundation/live-value/index.ts'

/** A clip was saved elsewhere while it had unsaved changes here. */
export type VersionQuestion = {
  project: Project
  /** A download or a post waits for the answer. */
  isAwaited: boolean
  keepMine: () => void
  loadLatest: () => void
}

const { get, set, subscribe } = createLive<readonly VersionQuestion[]>([])

function replace(projectId: string, ...added: VersionQuestion[]): void {
  set([...get().filter(({ project }) => project.projectId !== projectId), ...added])
}

export const versionQuestions = {
  ask: (question: VersionQuestion) => replace(question.project.projectId, question),
  close: (projectId: string) => replace(projectId),
  get,
  subscribe,
}
