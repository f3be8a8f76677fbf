import {
  DraftUploadFailedError,
  InvalidProjectDocumentError,
  ProjectBusyError,
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
} from '@kavrix/editor-document/drafts'

import { ApiError } from '../../api-error.ts'

/** The editor's drafts tell these apart by their class, so there is one of each. */
export {
  DraftUploadFailedError,
  InvalidProjectDocumentError,
  ProjectBusyError,
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
}

export class ProjectNotFoundError extends Error {
  override readonly name = 'ProjectNotFoundError'
  readonly projectId: string

  constructor(projectId: string, cause?: unknown) {
    super(`Project ${projectId} was not found`, { cause })
    this.projectId = projectId
  }
}

class ProjectRevisionNotFoundError extends Error {
  override readonly name = 'ProjectRevisionNotFoundError'
  readonly projectId: string
  readonly revision: number

  constructor(projectId: string, revision: number, cause?: unknown) {
    super(`Revision ${revision} of project ${projectId} was not found`, { cause })
    this.projectId = projectId
    this.revision = revision
  }
}

/** A document in storage that could not be read or written; the status is 0 without an answer. */
abstract class StorageDocumentError extends Error {
  readonly status: number

  constructor(description: string, status: number, cause?: unknown) {
    super(`${description} (${status})`, { cause })
    this.status = status
  }
}

export class ProjectDocumentUnreadableError extends StorageDocumentError {
  override readonly name = 'ProjectDocumentUnreadableError'

  constructor(status: number, cause?: unknown) {
    super('The project document could not be read', status, cause)
  }
}

export class RevisionUploadFailedError extends StorageDocumentError {
  override readonly name = 'RevisionUploadFailedError'

  constructor(status: number, cause?: unknown) {
    super('The revision document could not be uploaded', status, cause)
  }
}

export class DetectionsUnreadableError extends Error {
  override readonly name = 'DetectionsUnreadableError'

  constructor(mediaId: string, status: number, cause?: unknown) {
    super(`The detections of media ${mediaId} answered ${status}`, { cause })
  }
}

type FailureMapper = (failure: unknown) => never

/** For `catch`: what a 404 says of this project. */
export const unlessProjectExists =
  (projectId: string): FailureMapper =>
  (failure) => {
    throw statusOf(failure) === 404 ? new ProjectNotFoundError(projectId, failure) : failure
  }

export const unlessRevisionExists =
  (projectId: string, revision: number): FailureMapper =>
  (failure) => {
    throw statusOf(failure) === 404
      ? new ProjectRevisionNotFoundError(projectId, revision, failure)
      : failure
  }

/** For `catch`: why a change of this project was refused. */
export const unlessWritten =
  (projectId: string): FailureMapper =>
  (failure) => {
    const status = statusOf(failure)
    if (status === 404) throw new ProjectNotFoundError(projectId, failure)
    if (status === 422) throw new InvalidProjectDocumentError(projectId, failure)
    if (status !== 409) throw failure
    throw codeOf(failure).startsWith('ProjectBusy')
      ? new ProjectBusyError(projectId, failure)
      : new ProjectHeadMovedError(projectId, failure)
  }

export const unlessDraftWritten =
  (projectId: string, sessionId: string): FailureMapper =>
  (failure) => {
    const isDraftMissing =
      statusOf(failure) === 404 && codeOf(failure).startsWith('ProjectDraftNotFound')
    if (isDraftMissing) throw new ProjectDraftNotFoundError(projectId, sessionId, failure)
    return unlessWritten(projectId)(failure)
  }

const statusOf = (failure: unknown) => (failure instanceof ApiError ? failure.status : undefined)
const codeOf = (failure: unknown) => (failure instanceof ApiError ? failure.code : '')
