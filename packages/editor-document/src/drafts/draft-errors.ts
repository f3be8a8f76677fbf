/** The project has a newer revision than the one the edit began from. */
export class ProjectHeadMovedError extends Error {
  /**
   * Takes the place of the inherited name 'Error', so that the printed error names its class.
   */
  override readonly name = 'ProjectHeadMovedError'
  readonly projectId: string

  constructor(projectId: string, cause?: unknown) {
    super(`Project ${projectId} has a newer revision than the one being saved`, { cause })
    this.projectId = projectId
  }
}

/**
 * Saving is refused for now. draftBlockOf turns this into 'busy', also when it is the cause of a
 * SaveNotAppliedError.
 */
export class ProjectBusyError extends Error {
  override readonly name = 'ProjectBusyError'
  readonly projectId: string

  constructor(projectId: string, cause?: unknown) {
    super(`Project ${projectId} is being changed by the assistant`, { cause })
    this.projectId = projectId
  }
}

/**
 * Carries the session id as well, since it is that draft which is missing and not the project.
 */
export class ProjectDraftNotFoundError extends Error {
  override readonly name = 'ProjectDraftNotFoundError'
  readonly projectId: string
  readonly sessionId: string

  constructor(projectId: string, sessionId: string, cause?: unknown) {
    super(`Draft ${sessionId} of project ${projectId} was not found`, { cause })
    this.projectId = projectId
    this.sessionId = sessionId
  }
}

/**
 * draftBlockOf knows no block for this one and gives undefined.
 */
export class InvalidProjectDocumentError extends Error {
  override readonly name = 'InvalidProjectDocumentError'
  readonly projectId: string

  constructor(projectId: string, cause?: unknown) {
    super(`The API refused the document saved for project ${projectId}`, { cause })
    this.projectId = projectId
  }
}

/**
 * The uploader looks at the status: 403 makes it ask for a new upload target, another one is
 * logged when it is the first failure in a row.
 */
export class DraftUploadFailedError extends Error {
  override readonly name = 'DraftUploadFailedError'
  /** 0 when no answer came. */
  readonly status: number

  constructor(status: number, cause?: unknown) {
    super(`The draft document could not be uploaded (${status})`, { cause })
    this.status = status
  }
}

/** The status of the drafts tells why, so nothing else has to. */
export class SaveNotAppliedError extends Error {
  override readonly name = 'SaveNotAppliedError'

  /**
   * The cause matters here: draftBlockOf looks into it for 'busy' or 'conflict'.
   */
  constructor(cause?: unknown) {
    super('The save was not applied and the person was already told why', { cause })
  }
}
