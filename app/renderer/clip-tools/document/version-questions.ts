import type { Project } from '../../foundation/api/index.ts'

/** A clip was saved elsewhere while it had unsaved changes here. */
export type VersionQuestion = { project: Project; keepMine: () => void; loadLatest: () => void }

let questions: readonly VersionQuestion[] = []
const listeners = new Set<() => void>()

function replace(projectId: string, ...added: VersionQuestion[]): void {
  questions = [...questions.filter(({ project }) => project.projectId !== projectId), ...added]
  for (const listener of listeners) listener()
}

export const versionQuestions = {
  ask: (question: VersionQuestion) => replace(question.project.projectId, question),
  close: (projectId: string) => replace(projectId),
  getAll: () => questions,
  subscribe(listener: () => void): () => void {
    listeners.add(listener)
    return () => listeners.delete(listener)
  },
}
