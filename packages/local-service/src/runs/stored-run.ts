import type { Brief } from './brief.ts'
import type { RunProgress } from './run-progress.ts'

export type StoredRun = {
  runId: string
  userId: string
  conversationId: string
  status: 'WAITING_MEDIA' | 'QUEUED' | 'RUNNING' | 'SUCCEEDED' | 'FAILED' | 'CANCELLED' | 'REFUSED'
  reason: string | null
  reasons: string[]
  brief: Brief
  collectionId: string | null
  projectIds: string[]
  progress: RunProgress
  waitingFor: 'UPLOAD' | 'IMPORT' | 'TRANSCODING' | null
  overriddenBy: string | null
  overridableChecks: string[]
  /** Checks that the user waved through. */
  overriddenChecks: string[]
  createdAt: string
  startedAt: string | null
  finishedAt: string | null
  updatedAt: string
}

const FINISHED: StoredRun['status'][] = ['SUCCEEDED', 'FAILED', 'CANCELLED', 'REFUSED']

export const isFinished = ({ status }: StoredRun): boolean => FINISHED.includes(status)
