export class SupersededIntentError extends Error {
  override readonly name = 'SupersededIntentError'

  constructor() {
    super('Playback intent was superseded by a newer command')
  }
}

export class PreviewDisposedError extends Error {
  override readonly name = 'PreviewDisposedError'

  constructor() {
    super('Native preview is disposed')
  }
}

/** The ways in which a command ends early without anything having gone wrong. */
export const isPreviewInterruption = (error: unknown): boolean =>
  error instanceof SupersededIntentError ||
  error instanceof PreviewDisposedError ||
  (error instanceof Error && error.name === 'AbortError')
